import { z } from 'zod';
import { refusal } from '../../frame/answer';
import { revision, text, wholeText } from '../../frame/fields';
import { route, type Area } from '../../frame/route';
import { refuseStale } from '../../world/coaching/access';
import {
  catalogueExercises,
  MUSCLE_GROUPS,
  ownExercisesOf,
  type CoachingExercise,
} from '../../world/coaching/exerciseBook';
import { newRevision } from '../../world/coaching/links';
import { templatesOf } from '../../world/coaching/templates';
import { wordsOf } from '../../world/foods/nameWords';
import { applyOnce, coachingRoutes, requestId } from './coachingRoutes';
import { acceptTitle, exercisesSchema, snapshotOf } from './workouts';

const PAGE = 20;
const MOST_OWN = 200;
const groups = Object.entries(MUSCLE_GROUPS).map(([id, label]) => ({ id, label }));

const searchQuery = {
  q: z.string(),
  offset: wholeText(0, 10_000),
  limit: wholeText(1, 100),
  group: z.string(),
};
type Search = z.output<z.ZodObject<typeof searchQuery>>;

function search(exercises: CoachingExercise[], { q, offset, limit, group }: Search) {
  const asked = wordsOf(q);
  const found = exercises.filter(({ name }) =>
    asked.every((start) => wordsOf(name).some((word) => word.startsWith(start))),
  );
  const inGroup = (id: string) => found.filter(({ muscle_groups: muscles }) => muscles.includes(id));
  const shown = group ? inGroup(group) : found;
  return {
    items: shown.slice(offset, offset + limit),
    next_offset: offset + limit < shown.length ? offset + limit : null,
    facets: groups
      .map(({ id, label }) => ({ id, label, count: inGroup(id).length }))
      .filter(({ count }) => count > 0),
  };
}

const searchCatalogue = route('GET /coaching/exercises/catalog', { query: searchQuery }, ({ query }) =>
  search(catalogueExercises(), query),
);

const searchOwn = route('GET /coaching/exercises/search-own', { query: searchQuery }, ({ member, query }) => {
  const own = ownExercisesOf(member)
    .filter(({ archived }) => !archived)
    .map(({ archived: _, ...exercise }) => exercise);
  return { ...search(own.slice(0, MOST_OWN), query), truncated: own.length > MOST_OWN };
});

const listGroups = route('GET /coaching/exercises/groups', {}, () => ({ items: groups }));

const saveExercise = route(
  'POST /coaching/exercises',
  {
    body: z.strictObject({
      request_id: requestId,
      exercise_id: text,
      base_revision: revision,
      name: z.string(),
      description: z.string(),
      archived: z.boolean(),
      muscle_groups: z.array(z.string()),
    }),
  },
  ({ member, body }) =>
    applyOnce(member, body, () => {
      const own = ownExercisesOf(member);
      const earlier = own.findIndex(({ exercise_id: id }) => id === body.exercise_id);
      refuseStale(body.base_revision, own[earlier]?.version ?? 0);
      const { exercise_id, name, description, archived, muscle_groups } = body;
      const areGroupsKnown = muscle_groups.every((id) => groups.some((group) => group.id === id));
      if (!name.trim() || name.length > 160 || description.length > 4000 || !areGroupsKnown) {
        throw refusal(422, 'coaching_exercise_invalid');
      }
      const version = newRevision(member);
      const saved = { source: 'custom', exercise_id, version, name, description, archived, muscle_groups };
      own.splice(Math.max(0, earlier), earlier < 0 ? 0 : 1, saved);
      return { revision: version, replayed: false };
    }),
);

const listTemplates = route(
  'GET /coaching/templates',
  { query: { offset: wholeText(0, 10_000) } },
  ({ member, query: { offset } }) => {
    const all = templatesOf(member);
    return {
      items: all.slice(offset, offset + PAGE),
      next_offset: offset + PAGE < all.length ? offset + PAGE : null,
    };
  },
);

const saveTemplate = route(
  'POST /coaching/templates',
  {
    body: z.strictObject({
      request_id: requestId,
      template_id: text,
      base_revision: revision,
      title: z.string(),
      exercises: exercisesSchema,
      archived: z.literal(false),
    }),
  },
  ({ member, body }) =>
    applyOnce(member, body, () => {
      const all = templatesOf(member);
      const earlier = all.findIndex(({ template_id: id }) => id === body.template_id);
      refuseStale(body.base_revision, all[earlier]?.revision ?? 0);
      const template = {
        template_id: body.template_id,
        revision: newRevision(member),
        title: acceptTitle(body.title),
        snapshot: snapshotOf(member, body.exercises, all[earlier]?.snapshot),
      };
      all.splice(Math.max(0, earlier), earlier < 0 ? 0 : 1, template);
      return { revision: template.revision, replayed: false };
    }),
);

export const coachingExercisesArea: Area = {
  routes: coachingRoutes([searchCatalogue, searchOwn, listGroups, saveExercise, listTemplates, saveTemplate]),
};
