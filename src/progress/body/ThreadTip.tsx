import { useState } from 'react';
import { Pressable, StyleSheet, View } from 'react-native';
import { Appear } from '@/ui/Appear';
import { AppText } from '@/ui/AppText';
import { Icon } from '@/ui/Icon';
import { Tappable } from '@/ui/Tappable';
import { lines, radius, space } from '@/ui/theme';
import { useLargeText } from '@/ui/useLargeText';

/** For whoever has no tape measure at home. */
export function ThreadTip() {
  const [isOpen, setOpen] = useState(false);
  const largeText = useLargeText();
  const toggle = () => setOpen(!isOpen);
  return (
    <View style={styles.tip}>
      <Tappable
        aria-label="Как сделать замеры без сантиметровой ленты"
        aria-expanded={isOpen}
        style={styles.handle}
        onPress={toggle}
      >
        {!largeText && <Icon name="ruler" tone="accent" />}
        <View style={styles.words}>
          <AppText variant="smallStrong">Нет сантиметровой ленты?</AppText>
          <AppText variant="meta" tone="muted">
            Подойдут нитка и линейка
          </AppText>
        </View>
        <Icon name={isOpen ? 'chevron-up' : 'chevron-down'} tone="muted" />
      </Tappable>
      {isOpen && (
        <Appear>
          <Pressable accessible={false} tabIndex={-1} style={styles.panel} onPress={toggle}>
            <AppText variant="small" tone="soft">
              Оберни нитку вокруг нужной части тела без натяжения и отметь место, где концы сошлись.
            </AppText>
            <AppText variant="small" tone="soft">
              Затем распрями нитку и приложи отмеченный отрезок к линейке. Сколько сантиметров получилось —
              такой обхват и вводи в поле.
            </AppText>
            <AppText variant="meta" tone="muted">
              Это обхват, а не диаметр. Используй одну и ту же технику при каждом замере.
            </AppText>
          </Pressable>
        </Appear>
      )}
    </View>
  );
}

const styles = StyleSheet.create({
  tip: { borderRadius: radius.control, borderWidth: 1, borderColor: lines.soft },
  handle: { flexDirection: 'row', alignItems: 'center', gap: space.md, padding: space.md },
  words: { flex: 1 },
  panel: { gap: space.sm, paddingHorizontal: space.md, paddingBottom: space.md },
});
