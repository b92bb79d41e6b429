/*
 * Plans soup for a member's week in two steps: a setting is saved first and applied to the plan
 * later. Both steps share one record per week key. The setting may be replaced until the week is
 * applied; from then on the record holds an application, and further saves are refused. Applying
 * is what calls serveSoup.
 */
import { z } from 'zod';
import { refusal } from '../../frame/answer';
import { requestId, text, wholeText, ymd } from '../../frame/fields';
import { route, type Area } from '../../frame/route';
import { isInDiet, soupsOf } from '../../world/kitchen/recipes';
import { calendarOf, serveSoup } from '../../world/kitchen/soupWeek';
import { memberPart, type Member } from '../../world/member';
import { refuseUnknownWeek, weekKeyOf } from '../../world/plan/planCalendar';

/**
 * The tuple admits exactly one recipe id, so a setting stands for one soup in the whole week.
 */
const settingSchema = z.object({
  week_key: ymd,
  week_index: z.int().min(0),
  enabled: z.boolean(),
  meals_per_week: z.int().min(1).max(7),
  batch_days: z.int().min(1).max(2),
  selected_recipe_ids: z.tuple([text]),
  allowed_meals: z.array(text).min(1),
  family_mode: z.literal('auto'),
  respect_macro_targets: z.literal(true),
  respect_shopping_lock: z.literal(true),
  request_id: requestId.nullish(),
});

const applySchema = z.object({
  user_id: text,
  week_index: z.int().min(0),
  auto_week: z.literal(1),
  planner: text,
  weight_kg: z.number(),
  goal: z.enum(['gain', 'cut', 'recomp', 'maintain']).nullable(),
  days_per_week: z.number().nullable(),
  experience: z.enum(['beginner', 'intermediate', 'advanced']).nullable(),
  equipment: z.enum(['none', 'gym', 'home_basic']).nullable(),
  returning: z.string(),
  request_id: requestId.nullable(),
});

/**
 * While application is null the setting can still change. Once it is filled, the setting stays as
 * the record of what was served.
 */
interface SoupWeek {
  setting: z.output<typeof settingSchema>;
  application: { apply_id: string; actual_week_plan_changed: true; request_id: string | null } | null;
}

/** By week key. */
const soupWeeksOf = memberPart('soupWeeks', () => new Map<string, SoupWeek>());

const alreadyApplied = () => refusal(409, 'soup_week_already_applied');

function chosenSoup(member: Member, { selected_recipe_ids: [id] }: SoupWeek['setting']) {
  const soup = soupsOf(member).find(({ recipe_id }) => recipe_id === id);
  if (!soup) throw refusal(422, 'soup_not_found');
  return soup;
}

/**
 * The diet check sees the full recipe; the ingredients are taken off only afterwards, for the
 * answer.
 */
const listSoups = route('GET /nutrition/soup-mode/recipes', {}, ({ member }) => ({
  items: soupsOf(member)
    .filter((soup) => isInDiet(member, soup))
    .map(({ ingredients: _, ...soup }) => ({ ...soup, storage_days: 2 })),
}));

const readWeek = route(
  'GET /nutrition/soup-mode/week',
  { query: { week_key: ymd, week_index: wholeText(0, 520) } },
  ({ member, query }) => soupWeeksOf(member).get(query.week_key) ?? { setting: null, application: null },
);

const saveWeek = route('PUT /nutrition/soup-mode/week', { body: settingSchema }, ({ member, body }) => {
  refuseUnknownWeek(calendarOf(member), body);
  // These checks all precede the write, so a refused save leaves the earlier setting as it was.
  if (soupWeeksOf(member).get(body.week_key)?.application) throw alreadyApplied();
  chosenSoup(member, body);
  soupWeeksOf(member).set(body.week_key, { setting: body, application: null });
  return { setting: body };
});

const applyWeek = route(
  'POST /nutrition/soup-mode/week/apply',
  { body: applySchema },
  ({ world, member, body }) => {
    // The request names the week by index alone, while settings are stored by key, so the member's
    // calendar translates one into the other.
    const week = soupWeeksOf(member).get(weekKeyOf(calendarOf(member), body.week_index));
    // Covers both a week that was never saved and one saved with enabled set to false.
    if (!week?.setting.enabled) throw refusal(409, 'soup_week_not_set');
    if (week.application) {
      // A repeat with the same request_id gets the first application back and serves nothing
      // again. A request without an id cannot be told from a new one and is refused; otherwise
      // null would match a stored null.
      if (!body.request_id || body.request_id !== week.application.request_id) throw alreadyApplied();
    } else {
      // The application is recorded after serving, so if choosing or serving the soup throws, the
      // week stays open for another try.
      serveSoup(member, chosenSoup(member, week.setting), week.setting);
      week.application = {
        apply_id: world.newId('soup_'),
        actual_week_plan_changed: true,
        request_id: body.request_id,
      };
    }
    return { application: week.application };
  },
);

export const soupModeArea: Area = {
  routes: [listSoups, readWeek, saveWeek, applyWeek],
  describe: (member) => ({ soup_weeks: [...soupWeeksOf(member).values()] }),
};
