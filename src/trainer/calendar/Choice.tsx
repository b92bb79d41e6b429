/*
 * Draws a selectable row whose chosen state shows both as a tick before the name and as the row's
 * selected flag.
 */
import { ListRow } from '@/ui/ListRow';

interface ChoiceProps {
  name: string;
  isChosen: boolean;
  disabled: boolean;
  onPress: () => void;
}

/** One ward or workout of several. */
export const Choice = ({ name, isChosen, disabled, onPress }: ChoiceProps) => (
  <ListRow title={isChosen ? `✓ ${name}` : name} selected={isChosen} disabled={disabled} onPress={onPress} />
);
