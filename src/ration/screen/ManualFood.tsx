import type { ReactNode } from 'react';
import { Body } from '@/ui/Body';
import { FoodFields } from '@/ui/FoodFields';
import { useFieldChain } from '@/ui/useFieldChain';
import { useWhenOnlyOverlay } from '@/ui/useIsCovered';
import { type AddForm, type FormReading, TYPED_FIELDS, type TypedField } from '../builder/addForm';
import type { RationActions } from '../builder/createRationBuilder';

interface ManualFoodProps {
  form: AddForm;
  reading: FormReading;
  actions: RationActions;
  children: ReactNode;
}

export function ManualFood({ form, reading: { preset, grams }, actions, children }: ManualFoodProps) {
  const chain = useFieldChain<TypedField>(TYPED_FIELDS, actions.submitFood);
  const field = (name: TypedField) => ({
    ...chain(name),
    value: form[name],
    onChangeText: (text: string) => actions.setField(name, text),
  });
  // An edit opens while the item's menu is still fading, which would undo an `autoFocus`.
  useWhenOnlyOverlay(() => form.editedItem && chain.focus('amount'));
  const isCounted = preset.mode === 'piece';

  return (
    <Body bottomInset={0}>
      <FoodFields
        name={{ label: 'Название продукта', autoFocus: !form.editedItem, ...field('name') }}
        amount={{
          label: isCounted ? 'введи шт' : 'введи г',
          placeholder: isCounted ? '2' : '150',
          ...field('amount'),
        }}
        hint={
          isCounted
            ? `${preset.hint} · в расчёт пойдёт ${grams > 0 ? `${grams} г` : '—'}`
            : 'Вписывай КБЖУ из расчёта на 100 г.'
        }
        macro={field}
      />
      {children}
    </Body>
  );
}
