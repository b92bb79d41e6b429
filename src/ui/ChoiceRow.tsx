/*
 * Draws one option of a choice as a `ListRow`, with its figures as a child line under the name.
 * Large text switches those figures from the `small` to the `meta` variant.
 */
import { FigureLine } from './FigureLine';
import type { IconName } from './Icon';
import { ListRow } from './ListRow';
import { useLargeText } from './useLargeText';

interface ChoiceRowProps {
  name: string;
  figures: string;
  icon: IconName;
  /**
   * Handed on even when false: `ListRow` takes any defined `selected` for a choice, so the row is
   * a radio without a chevron. When true, a check replaces `icon`.
   */
  isChosen: boolean;
  disabled?: boolean;
  onPress: () => void;
}

export function ChoiceRow({ name, figures, icon, isChosen, disabled, onPress }: ChoiceRowProps) {
  const largeText = useLargeText();
  return (
    <ListRow
      title={name}
      icon={isChosen ? 'check' : icon}
      selected={isChosen}
      disabled={disabled}
      onPress={onPress}
    >
      <FigureLine variant={largeText ? 'meta' : 'small'}>{figures}</FigureLine>
    </ListRow>
  );
}
