import { firstText, readList, readRecord, readText } from '@/lib/read';

const NO_VARIANT = 'вариант';

/** In the order in which an id is searched for them. The stem finds the word in a name of any gender. */
const COOKING_STATES = [
  { code: 'boiled', label: 'варёный', stem: 'вар' },
  { code: 'baked', label: 'запечённый', stem: 'запеч' },
  { code: 'stewed', label: 'тушёный', stem: 'туш' },
  { code: 'fried', label: 'жареный', stem: 'жар' },
  { code: 'raw', label: 'сырой', stem: 'сыр' },
  { code: 'dry', label: 'сухой', stem: 'сух' },
];

const comparable = (text: string) => text.toLowerCase().replaceAll('ё', 'е');

/** How it is prepared, or "вариант" when nothing says. */
export function foodVariantLabel(item: unknown): string {
  const food = readRecord(item);
  const raw = readRecord(food.raw);
  const method = firstText(food.method, food.state, raw.method, raw.state).toLowerCase();
  const id = firstText(food.id, food.food_id, raw.id, raw.food_id).toLowerCase();
  const tags = readList(raw.tags).map((tag) => readText(tag).toLowerCase());

  const cooking =
    COOKING_STATES.find(({ code }) => code === method) ??
    COOKING_STATES.find(
      ({ code }) =>
        id.includes(`_${code}`) || tags.some((tag) => tag === code || tag.includes(`method:${code}`)),
    );
  return firstText(food.subtitle, cooking?.label, NO_VARIANT);
}

/** "Гречка · варёный", unless the name says so itself. */
export function foodVisibleName(item: unknown): string {
  const { name, title, food_id, id, item_id } = readRecord(item);
  const base = firstText(name, title, food_id, id, item_id, 'Продукт');
  const label = foodVariantLabel(item);
  const word = comparable(label);
  const stem = COOKING_STATES.find((state) => comparable(state.label) === word)?.stem ?? word;
  return label === NO_VARIANT || comparable(base).includes(stem) ? base : `${base} · ${label}`;
}

/** Of a replaced food, named "Рис → Гречка", only what is eaten now. */
export function foodPrimaryDisplayName(item: unknown): string {
  const name = foodVisibleName(item);
  const chain = name.split('→').map(readText).filter(Boolean);
  return chain.length > 1 ? (chain.at(-1) ?? name) : name;
}
