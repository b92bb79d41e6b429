/*
 * Lists the member's own foods, with search, editing and deletion. Foods come from the shared list
 * store, while the query and the id being deleted come from the kitchen. The form sheet sits
 * beside the frame and opens when the form store says so, whether by the button for a new food or
 * from a row.
 */
import { useDeferredValue } from 'react';
import { matching } from '@/lib/searchText';
import { Button } from '@/ui/Button';
import { EmptyState } from '@/ui/EmptyState';
import { FigureLine } from '@/ui/FigureLine';
import { foodIconName } from '@/ui/FoodIcon';
import { ListRow } from '@/ui/ListRow';
import { useLargeText } from '@/ui/useLargeText';
import { useStore } from '../useStore';
import type { Kitchen } from './createKitchen';
import { FoodFormSheet } from './FoodFormSheet';
import { entriesOf, kitchenLists, type OwnFood } from './kitchenLists';
import { LibraryFrame, ListHeading } from './LibraryFrame';
import { fmt, unitLabel } from './libraryText';
import { OwnActions } from './OwnActions';

export function FoodsTab({ kitchen }: { kitchen: Kitchen }) {
  const { query, deletingFoodId } = useStore(kitchen);
  const foods = useStore(kitchenLists.foods);
  const all = entriesOf(foods);
  // The deferred query lets the search field redraw first; the rows may lag behind it for a moment
  // while typing.
  const found = matching(all, useDeferredValue(query), ({ title, brand, barcode }) => [
    title,
    brand,
    barcode,
  ]);
  const rows = found.map((food) => (
    <FoodRow key={food.id} food={food} kitchen={kitchen} isDeleting={deletingFoodId === food.id} />
  ));
  // Goes in as a row of its own, hence the key: the heading is there in any case, so the frame's
  // rows are not empty even without foods.
  const nothing = (
    <EmptyState
      key="empty"
      icon="food-apple-outline"
      title="Пока пусто"
      text="Добавь продукт здесь или сохрани его из формы добавления еды."
    />
  );

  // The heading counts the whole list, not the matches: with 2 of 10 foods found it still says 10.
  return (
    <>
      <LibraryFrame
        kitchen={kitchen}
        sources={[foods]}
        loadingText="Загружаю..."
        about="Эти продукты не участвуют в автопланере. Они нужны, чтобы быстро добавлять свою еду вручную."
        searchPlaceholder="Поиск по моим продуктам"
        rows={[
          <ListHeading key="list" title="Список" count={all.length} />,
          ...(rows.length > 0 ? rows : [nothing]),
        ]}
        action={<Button icon="plus" label="Новый продукт" onPress={kitchen.foodForm.startNew} />}
      />
      <FoodFormSheet form={kitchen.foodForm} />
    </>
  );
}

function FoodRow({ food, kitchen, isDeleting }: { food: OwnFood; kitchen: Kitchen; isDeleting: boolean }) {
  const { title, brand, amount, unit, per100 } = food;
  // Pressing the row and pressing its pencil do the same.
  const edit = () => kitchen.foodForm.startEdit(food);
  // These are per 100, whatever the usual portion is.
  const figures = `Б ${fmt(per100.protein)} · Ж ${fmt(per100.fat)} · У ${fmt(per100.carbs)}`;
  // They wrap as one, where a line can hold them.
  const macros = useLargeText() ? figures : figures.replaceAll(' ', '\u00a0');
  // Pieces are reckoned by weight, so only millilitres change the unit after 100. The line with
  // the usual portion is left out when the amount is null or zero.
  return (
    <ListRow
      icon={foodIconName(title)}
      title={title}
      subtitle={brand}
      onPress={edit}
      actions={
        <OwnActions
          title={title}
          isDeleting={isDeleting}
          onEdit={edit}
          onDelete={() => kitchen.confirmDelete(food)}
        />
      }
    >
      <FigureLine
        variant="meta"
        tone="soft"
      >{`100 ${unit === 'ml' ? 'мл' : 'г'}: ${fmt(per100.kcal)} ккал · ${macros}`}</FigureLine>
      {!!amount && (
        <FigureLine variant="meta">{`Обычная порция: ${fmt(amount)} ${unitLabel(unit)}`}</FigureLine>
      )}
    </ListRow>
  );
}
