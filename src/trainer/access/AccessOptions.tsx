/*
 * Draws one checkbox per access option over a flat list of scopes. It keeps no state: ticks are
 * computed from the selection, and a press hands the next selection up.
 */
import { View } from 'react-native';
import { Checkbox } from '@/ui/Checkbox';
import { coachingAccessOptions, isGranted, toggleOption } from './coachingAccessOptions';

interface AccessOptionsProps {
  /** Names of scopes. */
  selected: readonly string[];
  /**
   * Gets the whole new list, not the difference.
   */
  onChange: (scopes: string[]) => void;
  disabled?: boolean;
}

export function AccessOptions({ selected, onChange, disabled }: AccessOptionsProps) {
  return (
    <View role="group" aria-label="Доступ тренеру">
      {coachingAccessOptions.map((option) => (
        <Checkbox
          key={option.label}
          label={option.label}
          hint={option.explanation}
          checked={isGranted(option, selected)}
          onChange={() => onChange(toggleOption(option, selected))}
          disabled={disabled}
        />
      ))}
    </View>
  );
}
