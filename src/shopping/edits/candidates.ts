/** A shopping list holds foods as they are bought, so only raw and dry ones are offered in another's place. */
import { firstText, type JsonRecord, readList, readPath, readRecords, readText } from '@/lib/read';
import { searchText } from '@/lib/searchText';

const MAX_SHOWN = 40;
/**
 * Matched anywhere in lowercased text whose ё has become е, so `варен` also finds «Варёная».
 */
const COOKED = /ready|cooked|boiled|baked|stewed|fried|recipe|готов|варен|жарен|запеч|тушен/;
/**
 * `raw` and `dry` need a separator before them: `peas_dry` matches, `strawberry` does not.
 */
const UNCOOKED = /[_ -](raw|dry)|сух/;
const EATEN_AS_BOUGHT = /^(tvorog.*|bread|rye_bread|lavash)$/;

export interface ReplacementFood {
  id: string;
  name: string;
  per100: unknown;
}

const lower = (value: unknown) => readText(value).toLowerCase();
const isRawOrDry = (state: unknown) => ['raw', 'dry'].includes(lower(state));
const variantsOf = (candidate: JsonRecord) => readRecords(readPath(candidate, 'variant_group.variants'));

export function replacementFoodsOf(answer: JsonRecord, oldFoodIds: string[]): ReplacementFood[] {
  const foods = readRecords(answer.items).flatMap((item) => foodCandidateToReplacementFood(item) ?? []);
  // Old ids are dropped after the mapping because it can change an id: `rice` with a dry variant
  // `rice_dry` goes out when `rice_dry` is the old food.
  return uniqueReplacementFoods(foods.filter(({ id }) => id && !oldFoodIds.includes(id)));
}

export function shownCandidates(candidates: ReplacementFood[], search: string): ReplacementFood[] {
  const wanted = searchText(search);
  return candidates
    .filter(({ id, name }) => [name, id].some((text) => searchText(text).includes(wanted)))
    .slice(0, MAX_SHOWN);
}

/** Its raw or dry variant, else the candidate itself if it is bought as it is. */
function foodCandidateToReplacementFood(candidate: JsonRecord): ReplacementFood | null {
  const { id, name, per100 } = candidate;
  // Only the first raw or dry variant is tried. If it has no `food_id`, the candidate itself is
  // judged.
  const variant = variantsOf(candidate).find(({ state }) => isRawOrDry(state));
  if (variant && readText(variant.food_id)) {
    return {
      id: readText(variant.food_id),
      name: firstText(variant.food_name, variant.title, name, variant.food_id),
      per100: variant.per100 ?? per100,
    };
  }
  return isRawOrDryReplacementCandidate(candidate)
    ? { id: readText(id), name: firstText(name, id), per100 }
    : null;
}

function isRawOrDryReplacementCandidate(candidate: JsonRecord): boolean {
  const variants = variantsOf(candidate);
  const own = variants.find(({ food_id }) => readText(food_id) === readText(candidate.id));
  // Stands before the check of the wording, so `cod` tagged `ready` is still offered when its own
  // variant has the method `RAW`.
  if (isRawOrDry(own?.state) || isRawOrDry(own?.method)) return true;

  const cats = readList(candidate.cats).map(lower);
  const defaultVariant = readPath(candidate, 'variant_group.default_variant_id');
  const wording = [
    candidate.id,
    candidate.name,
    own?.method,
    defaultVariant,
    ...readList(candidate.tags),
    ...cats,
  ]
    .map(lower)
    .join(' ')
    .replace(/ё/g, 'е');
  // Has to come before the fruit and dairy rule, or `apple_baked` would pass as a fruit.
  if (COOKED.test(wording)) return false;
  if (EATEN_AS_BOUGHT.test(lower(candidate.id)) || cats.includes('fruit') || cats.includes('dairy'))
    return true;
  // A state that is left here is neither raw nor dry, such as `canned`, and rules the candidate
  // out even if its id ends in `_dry`. Without a state, a raw or dry wording is enough, and so is
  // having no variants.
  return !lower(own?.state) && (UNCOOKED.test(wording) || variants.length === 0);
}

function uniqueReplacementFoods(foods: ReplacementFood[]): ReplacementFood[] {
  // `find` returns the first food with that id, so later ones differ from it and fall out.
  return foods.filter((food) => food === foods.find(({ id }) => id === food.id));
}
