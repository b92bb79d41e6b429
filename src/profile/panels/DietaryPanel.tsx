/*
 * Lets the member exclude foods by switches, some backed by a yes/no flag and others by a word in
 * the `allergies` list. Switch positions are read from `restrictions`, and each change goes out
 * through `onEdit` as a partial form, so a switch moves only once the parent passes the new values
 * back. Only the folding is kept here.
 */
import { useState } from 'react';
import { View } from 'react-native';
import { Button } from '@/ui/Button';
import { Card } from '@/ui/Card';
import { Divider } from '@/ui/Divider';
import { SwitchRow } from './SwitchRow';
import { DIETARY_SWITCHES } from '../form/choices';
import type { FormChanges, Restrictions } from '../form/profileForm';
import { Badge } from '../screen/Badge';
import { restrictionCount, restrictionSummary } from '../screen/summary';
import { FoldHeader, StepHeader } from './SectionHeader';

interface DietaryPanelProps {
  restrictions: Restrictions;
  onEdit: (changes: FormChanges) => void;
  onReset: () => void;
}

export function DietaryPanel({ restrictions, onEdit, onReset }: DietaryPanelProps) {
  const [open, setOpen] = useState(true);
  const { allergies } = restrictions;
  const count = restrictionCount(restrictions);
  const summary = restrictionSummary(count);

  // Removes the word before adding it, so switching on twice can't store it twice. With ["a",
  // "b"], switching "a" on gives ["b", "a"]; `profileFormFingerprint` ignores that order.
  function switchAllergy(word: string, on: boolean) {
    const others = allergies.filter((other) => other !== word);
    onEdit({ allergies: on ? [...others, word] : others });
  }

  // The step header only opens the list, while the fold header can also close it. The reset button
  // goes away with the list.
  return (
    <>
      <StepHeader title="Исключения" text="Что нельзя добавлять в рацион" onPress={() => setOpen(true)} />
      <Card variant="rail">
        <FoldHeader
          title="Каталог продуктов"
          text={count ? summary : 'Без фильтров'}
          badge={<Badge text={summary} />}
          open={open}
          onToggle={setOpen}
        />
        {open && (
          <View>
            <Divider />
            {DIETARY_SWITCHES.map((item) => (
              <SwitchRow
                key={item.label}
                label={item.label}
                value={'flag' in item ? restrictions[item.flag] : allergies.includes(item.allergy)}
                onChange={(on) =>
                  'flag' in item ? onEdit({ [item.flag]: on }) : switchAllergy(item.allergy, on)
                }
              />
            ))}
          </View>
        )}
      </Card>
      {open && <Button variant="quiet" label="Сбросить все ограничения" onPress={() => onReset()} />}
    </>
  );
}
