import { useDeferredValue } from 'react';
import { Image, StyleSheet, View } from 'react-native';
import { AppText } from '@/ui/AppText';
import { Icon } from '@/ui/Icon';
import { Tappable } from '@/ui/Tappable';
import { useTextScale } from '@/ui/textScale';
import { radius, space, surfaces, withOpacity } from '@/ui/theme';
import { vmPremiumTheme } from '@/ui/vmPremiumTheme';
import { addWater, resetWater } from '../todayWater';
import { waterDropSourceForRatio } from './waterDrop';

const GLASS_ML = 250;
const DROP_SIDE = 72;
/** The picture is square, the drop in it is not. */
const DROP_SLIMNESS = 0.84;

const addGlass = () => void addWater(GLASS_ML);
const removeGlass = () => void addWater(-GLASS_ML);

export function WaterCard({ ml, targetMl, saving }: { ml: number; targetMl: number; saving: boolean }) {
  // The new total comes first; locking four buttons costs more than drawing it. A press in between does nothing.
  const locked = useDeferredValue(saving);
  const side = DROP_SIDE * useTextScale();
  const picture = { width: side, height: side };
  return (
    <View style={styles.card}>
      <Tappable
        aria-label="Сбросить воду до 0"
        disabled={locked}
        style={styles.reset}
        onPress={() => void resetWater()}
      >
        <Icon name="restore" size={14} tone="muted" />
        <AppText variant="meta" tone="muted">
          0
        </AppText>
      </Tappable>
      <View style={styles.stepper}>
        <WaterButton text="-250" label="-250 мл воды" disabled={locked} onPress={removeGlass} />
        <Tappable
          aria-label={`Вода: ${ml} из ${targetMl} мл. Добавить ${GLASS_ML} мл`}
          aria-live="polite"
          disabled={locked}
          onPress={addGlass}
          style={[styles.drop, { width: side * DROP_SLIMNESS, height: side, paddingTop: side / 4 }]}
        >
          <Image
            source={waterDropSourceForRatio(targetMl > 0 ? ml / targetMl : 0)}
            fadeDuration={0}
            style={[styles.picture, picture]}
          />
          <AppText style={styles.total}>{ml}</AppText>
          <AppText style={styles.target}>/{targetMl}</AppText>
        </Tappable>
        <WaterButton text="+250" label="+250 мл воды" main disabled={locked} onPress={addGlass} />
      </View>
    </View>
  );
}

interface WaterButtonProps {
  text: string;
  label: string;
  main?: boolean;
  disabled: boolean;
  onPress: () => void;
}

function WaterButton({ text, label, main, ...press }: WaterButtonProps) {
  return (
    <Tappable aria-label={label} style={styles.button} {...press}>
      <View style={[styles.key, main && styles.mainKey]}>
        <AppText variant="smallStrong" tone={main ? 'text' : 'soft'}>
          {text}
        </AppText>
      </View>
    </Tappable>
  );
}

const { colors, nutrient } = vmPremiumTheme;

const styles = StyleSheet.create({
  card: {
    flexGrow: 1,
    flexDirection: 'row',
    // Short of room, the reset goes under the stepper.
    flexWrap: 'wrap-reverse',
    alignItems: 'center',
    alignContent: 'center',
    paddingHorizontal: space.xs,
    paddingVertical: space.xs + 1,
    borderRadius: radius.control,
    borderWidth: 1,
    borderColor: withOpacity(colors.champagne, 0.145),
    backgroundColor: withOpacity(colors.silver, 0.03),
  },
  drop: { alignItems: 'center' },
  picture: { position: 'absolute', top: 0 },
  total: { fontSize: 16, lineHeight: 18, fontWeight: '800', fontVariant: ['tabular-nums'] },
  target: { fontSize: 10, lineHeight: 12, fontWeight: '500' },
  reset: { flexDirection: 'row', alignItems: 'center', gap: space.xxs },
  stepper: { flexGrow: 1, flexDirection: 'row', alignItems: 'center' },
  button: { flexGrow: 1, paddingHorizontal: space.xxs },
  key: {
    alignItems: 'center',
    paddingVertical: space.md,
    borderRadius: space.md,
    backgroundColor: surfaces.control,
  },
  mainKey: { backgroundColor: withOpacity(nutrient.water, 0.3) },
});
