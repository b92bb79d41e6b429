/*
 * Lets the user pick a food from search results or describe one of their own, then hands it with
 * its grams to the parent. The typed query drives the result list, and one card below serves both
 * the catalogue choice and the own-food form. The food to add is worked out on every render from
 * those two, so nothing has to be kept in step by hand. A successful add clears the search and the
 * choice, while a refused one leaves everything as typed.
 */
import { useState } from 'react';
import { View } from 'react-native';
import { formatNumber } from '@/lib/numbers';
import type { Macros } from '@/lib/nutrition/per100';
import { AppText } from '@/ui/AppText';
import { Card } from '@/ui/Card';
import { FigureLine } from '@/ui/FigureLine';
import { ListRow } from '@/ui/ListRow';
import { SearchField } from '@/ui/SearchField';
import { useFieldChain } from '@/ui/useFieldChain';
import type { CatalogFood } from '../clients/createNutritionEditorClient';
import { EditorAction } from '../kit/EditorAction';
import { EditorInput } from '../kit/EditorInput';
import { EditorRow } from '../kit/EditorRow';
import { macroLine } from './macroLine';
import { type OwnFoodForm, type PickedFood, readGrams, readOwnFood } from './pickedFood';
import { useFoodSearch } from './useFoodSearch';

/**
 * Caps the query, which also becomes the starting name of an own food.
 */
const QUERY_LENGTH = 100;
/**
 * The names are keys of both Macros and OwnFoodForm, so one table drives the inputs and the
 * portion line. The label stands over an input, the shorter sign goes before a figure in the
 * portion line.
 */
const MACROS = [
  { name: 'kcal', label: 'Ккал', sign: 'Ккал' },
  { name: 'protein', label: 'Белки', sign: 'Б' },
  { name: 'fat', label: 'Жиры', sign: 'Ж' },
  { name: 'carbs', label: 'Углеводы', sign: 'У' },
] as const;
/**
 * Same order as the inputs on screen: the name, the four figures, then the amount.
 */
const FIELDS = ['name', ...MACROS.map(({ name }) => name), 'amount'] as const;

interface FoodPickerProps {
  disabled: boolean;
  /**
   * False blocks only the adding, so searching and filling in the form still work. The disabled
   * flag locks the fields as well.
   */
  canAdd?: boolean;
  /** True once the food has been added. */
  onAdd: (food: PickedFood, grams: number, isOwn: boolean) => Promise<boolean>;
}

/** Finds a food in the catalogue, or takes one of the member's own, and asks how much of it. */
export function NativeFoodPicker({ disabled, canAdd = true, onAdd }: FoodPickerProps) {
  const [query, setQuery] = useState('');
  // Stays set when its figures are opened for editing; the own form simply takes precedence over
  // it from then on.
  const [selected, setSelected] = useState<CatalogFood | null>(null);
  const [own, setOwn] = useState<OwnFoodForm | null>(null);
  // Kept as text so that a half-typed number survives. It is not reset after an add, so the next
  // food starts with the last amount.
  const [amount, setAmount] = useState('100');
  const { foods, status } = useFoodSearch(query);
  // An own form that is open but incomplete gives null here and does not fall back to the
  // catalogue food underneath. That is why the result list below checks own as well as food:
  // otherwise it would reappear while the form is being filled in.
  const food = own ? readOwnFood(own) : selected;
  const grams = readGrams(amount);

  // A new query drops both the chosen food and the own form, since either belonged to the previous
  // search.
  function search(text: string) {
    setQuery(text);
    setSelected(null);
    setOwn(null);
  }

  async function add() {
    // Repeats the conditions that disable the button, because the field chain calls this function
    // too and does not go through the button.
    if (!food || grams === null || !canAdd || disabled) return;
    // Any food from the own form counts as own, including one that began as a catalogue entry. The
    // reset waits for true, so after false the user can try again without retyping.
    if (await onAdd(food, grams, own !== null)) search('');
  }

  const field = useFieldChain(FIELDS, () => void add());

  return (
    <>
      <SearchField
        label="Найти еду"
        value={query}
        onChangeText={search}
        maxLength={QUERY_LENGTH}
        readOnly={disabled}
      />
      {!!status && (
        <AppText variant="small" tone="muted" aria-live="polite">
          {status}
        </AppText>
      )}
      {!food && !own && foods.length > 0 && (
        <View>
          {foods.map((found) => (
            <ListRow key={found.id} title={found.name} disabled={disabled} onPress={() => setSelected(found)}>
              <FigureLine>{`${macroLine(found.per100)} / 100 г`}</FigureLine>
            </ListRow>
          ))}
        </View>
      )}
      {!own && (
        <EditorAction
          variant="quiet"
          label="＋ Своя еда"
          disabled={disabled}
          onPress={() => {
            // Starts from an empty form with only the query carried over, unlike the edit button
            // in the card, which fills the form from the selected food.
            setSelected(null);
            setOwn({ name: query, kcal: '', protein: '', fat: '', carbs: '' });
          }}
        />
      )}
      {(own || selected) && (
        <Card title={own ? undefined : selected?.name}>
          {own && <OwnFoodFields form={own} field={field} disabled={disabled} onChange={setOwn} />}
          <EditorInput
            {...field('amount')}
            numeric
            autoFocus={!own}
            label="Количество, г"
            value={amount}
            onChange={setAmount}
            disabled={disabled}
          />
          {food && grams !== null && (
            <AppText variant="small" tone="soft">
              {portionLine(food.per100, grams)}
            </AppText>
          )}
          <EditorAction
            variant="primary"
            label={own ? 'Сохранить свой вариант и добавить' : 'Добавить'}
            disabled={disabled || !canAdd || !food || grams === null}
            onPress={() => void add()}
          />
          {!own && selected && (
            <EditorAction
              variant="quiet"
              label="Изменить КБЖУ и сохранить свой вариант"
              disabled={disabled}
              onPress={() => setOwn(ownVariantOf(selected))}
            />
          )}
        </Card>
      )}
    </>
  );
}

interface OwnFoodFieldsProps {
  form: OwnFoodForm;
  /**
   * Spelled out from FIELDS so that a field name outside the chain does not compile.
   */
  field: ReturnType<typeof useFieldChain<(typeof FIELDS)[number]>>;
  disabled: boolean;
  onChange: (form: OwnFoodForm) => void;
}

/**
 * Holds no state of its own: each keystroke sends up a whole new form with one key replaced, and
 * the parent reads the food from it again.
 */
function OwnFoodFields({ form, field, disabled, onChange }: OwnFoodFieldsProps) {
  return (
    <>
      <EditorInput
        {...field('name')}
        label="Название своего варианта"
        value={form.name}
        onChange={(name) => onChange({ ...form, name })}
        disabled={disabled}
      />
      <AppText variant="small" tone="muted">
        КБЖУ на 100 г
      </AppText>
      <EditorRow>
        {MACROS.map(({ name, label }) => (
          <EditorInput
            key={name}
            {...field(name)}
            numeric
            label={label}
            value={form[name]}
            onChange={(text) => onChange({ ...form, [name]: text })}
            disabled={disabled}
          />
        ))}
      </EditorRow>
    </>
  );
}

/**
 * Turns the figures into text because the form edits strings. They are parsed again by
 * readOwnFood, so a copied figure has to meet the same limits as a typed one before it can be
 * added.
 */
function ownVariantOf({ name, per100 }: CatalogFood): OwnFoodForm {
  const textOf = (macro: keyof Macros) => formatNumber(per100[macro], 3);
  return {
    name,
    kcal: textOf('kcal'),
    protein: textOf('protein'),
    fat: textOf('fat'),
    carbs: textOf('carbs'),
  };
}

/**
 * Scales each figure from 100 g to the portion: 12 g of protein per 100 g at 250 g gives 12 * 250
 * / 100 = 30, shown as "Б 30".
 */
const portionLine = (per100: Macros, grams: number) =>
  `На ${formatNumber(grams)} г: ${MACROS.map(
    ({ name, sign }) => `${sign} ${formatNumber((per100[name] * grams) / 100)}`,
  ).join(' · ')}`;
