/*
 * Shows a framed list of titles that unfold their texts. The title of the open entry is the only
 * state, so opening one folds the one that was open before, and pressing the open one folds it
 * again.
 */
import { useState } from 'react';
import { StyleSheet, View } from 'react-native';
import { AppText } from '@/ui/AppText';
import { Icon } from '@/ui/Icon';
import { Tappable } from '@/ui/Tappable';
import { lines, radius, space } from '@/ui/theme';

interface FoldedTextsProps {
  texts: { title: string; text: string }[];
}

/** Long texts under their titles, of which one at a time is open. */
export function FoldedTexts({ texts }: FoldedTextsProps) {
  const [open, setOpen] = useState('');
  return (
    <View style={styles.frame}>
      {texts.map(({ title, text }, at) => {
        // The title serves as identity here and as the React key, so titles must be unique within
        // the list: two equal ones would unfold together.
        const isOpen = title === open;
        return (
          <View key={title} style={at > 0 && styles.next}>
            <Tappable
              aria-expanded={isOpen}
              onPress={() => setOpen(isOpen ? '' : title)}
              style={styles.title}
            >
              <AppText variant="smallStrong" tone="soft" style={styles.words}>
                {title}
              </AppText>
              <Icon name={isOpen ? 'chevron-up' : 'chevron-down'} tone="muted" />
            </Tappable>
            {isOpen && (
              <AppText selectable variant="small" tone="soft" style={styles.text}>
                {text}
              </AppText>
            )}
          </View>
        );
      })}
    </View>
  );
}

/**
 * The frame draws the outer border, and next adds a dividing line above each entry but the first,
 * which would otherwise get a double line at the top.
 */
const styles = StyleSheet.create({
  frame: { borderRadius: radius.control, borderWidth: 1, borderColor: lines.soft },
  next: { borderTopWidth: 1, borderTopColor: lines.soft },
  title: { flexDirection: 'row', alignItems: 'center', gap: space.sm, paddingHorizontal: space.md },
  words: { flex: 1 },
  text: { paddingHorizontal: space.md, paddingBottom: space.md, lineHeight: 22 },
});
