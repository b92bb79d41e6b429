/*
 * Draws one selectable row with a name and its figures. Choosing it swaps the given icon for a
 * green check, and large text moves the figures to the "meta" variant.
 */
import type { IconName } from '@/ui/Icon';
import { ListRow } from '@/ui/ListRow';
import { useLargeText } from '@/ui/useLargeText';
import { FigureLine } from '../FigureLine';

interface ChoiceRowProps {
  name: string;
  figures: string;
  icon: IconName;
  isChosen: boolean;
  onPress: () => void;
}

export function ChoiceRow({ name, figures, icon, isChosen, onPress }: ChoiceRowProps) {
  const largeText = useLargeText();
  return (
    <ListRow
      title={name}
      icon={isChosen ? 'check' : icon}
      iconTone={isChosen ? 'success' : 'accent'}
      selected={isChosen}
      onPress={onPress}
    >
      <FigureLine variant={largeText ? 'meta' : 'small'}>{figures}</FigureLine>
    </ListRow>
  );
}
