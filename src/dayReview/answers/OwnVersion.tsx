/*
 * Draws one radio group in which the member picks what shaped the day, with an option for being
 * unsure. The choice is held by the caller: a tap sends the option's id up, and the mark moves
 * once that id comes back as the chosen one.
 */
import { StyleSheet, View } from 'react-native';
import { AppText } from '@/ui/AppText';
import { Tappable } from '@/ui/Tappable';
import { lines, radius, selectedLook, space, surfaces } from '@/ui/theme';
import { SELF_HYPOTHESIS_CHOICES, type SelfHypothesis } from './eveningForm';

interface OwnVersionProps {
  /**
   * Null leaves every option unchecked, which differs from picking 'unsure', an answer of its own.
   */
  chosen: SelfHypothesis | null;
  onPick: (choice: SelfHypothesis) => void;
}

/** Asks the member before the service says what it thinks. */
export function OwnVersion({ chosen, onPick }: OwnVersionProps) {
  // For each option the same comparison of ids sets the spoken state, the look and the text tone,
  // so they can't disagree. The selected look stands last in the style list and so wins over the
  // plain one wherever both set a property.
  return (
    <View style={styles.question}>
      <View>
        <AppText variant="subheading" role="heading" aria-level={2}>
          Твоя версия дня
        </AppText>
        <AppText tone="soft">Что повлияло сильнее? Можно выбрать «Пока не уверен».</AppText>
      </View>
      <View role="radiogroup" aria-label="Твоя версия дня" style={styles.choices}>
        {SELF_HYPOTHESIS_CHOICES.map(({ id, label }) => (
          <Tappable
            key={id}
            role="radio"
            aria-checked={id === chosen}
            onPress={() => onPick(id)}
            style={[styles.choice, id === chosen && selectedLook]}
            pressedStyle={styles.pressed}
          >
            <AppText tone={id === chosen ? 'accent' : 'text'}>{label}</AppText>
          </Tappable>
        ))}
      </View>
    </View>
  );
}

const styles = StyleSheet.create({
  question: { gap: space.md },
  choices: { gap: space.sm },
  choice: {
    paddingHorizontal: space.lg,
    paddingVertical: space.sm,
    borderWidth: 1,
    borderRadius: radius.control,
    borderColor: lines.soft,
    backgroundColor: surfaces.control,
  },
  pressed: { backgroundColor: surfaces.selected },
});
