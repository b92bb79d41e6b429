/*
 * Serves the supply catalogue: the list of programmes, one programme with its items, one item with
 * its terms, and the pictures. The list is the same for everybody. The two detailed answers add
 * figures for the asker, whose quota is looked up only when the token and the user id agree, while
 * the profile preview rests on the weight in the query. Pictures come from two routes made by one
 * function, and a control changes the terms of a tier that later item answers are built from.
 */
import { z } from 'zod';
import { Answer, Refusal, refusal } from '../../frame/answer';
import { memberBehind } from '../../frame/authorization';
import { DONE } from '../../frame/controls';
import { repeated, text } from '../../frame/fields';
import { openRoute, type Area } from '../../frame/route';
import { dietAvoiding } from '../../world/foods/diet';
import type { Member } from '../../world/member';
import { RULES } from '../../world/supply/enrollments';
import { pictureOf, readSupplyPicture } from '../../world/supply/pictures';
import { findItem, findProgramme, PERIOD_DAYS, PROGRAMMES, type Item } from '../../world/supply/programmes';
import { ownQuota, profilePreview } from '../../world/supply/standing';
import {
  changeTerms,
  DELIVERY_OPTIONS,
  hasOwnTerms,
  PAYMENT_OPTIONS,
  tiersOf,
} from '../../world/supply/tiers';
import { supplyFood } from '../../world/supplyFoods';
import type { World } from '../../world/world';

const headers = { authorization: z.string().optional() };

/** Of the asker, as the app's profile has them. */
const aboutAsker = {
  user_id: text.optional(),
  weight_kg: z
    .string()
    .regex(/^\d+(\.\d+)?$/)
    .transform(Number)
    .pipe(z.number().positive())
    .optional(),
  goal: text.optional(),
  experience: text.optional(),
  religion: text.optional(),
  avoid_foods: repeated(text).optional(),
  allergies: repeated(text).optional(),
};

/** Null also when the token is dead or belongs to somebody else: the app keeps the answer under `userId`. */
function knownAsker(world: World, token: string | undefined, userId: string | undefined): Member | null {
  try {
    const member = memberBehind(world, token);
    // Without a user id in the query nothing matches, so a good token alone still gives null.
    return member.userId === userId ? member : null;
  } catch (error) {
    // Only a refusal means an unknown asker. Any other error is thrown on, so that a fault in the
    // lookup is not mistaken for one.
    if (error instanceof Refusal) return null;
    throw error;
  }
}

/**
 * The flavour's id also finds its picture. The order is that of the item's own flavors object, and
 * the first one stands for the item in the programme.
 */
const flavorsOf = ({ flavors }: Item) =>
  Object.entries(flavors).map(([id, title]) => ({ id, title, preview_image: pictureOf(id) }));

const readCatalogue = openRoute('GET /supply/catalog', {}, () => ({
  ok: true,
  programs: PROGRAMMES.map(({ id, title, subtitle, category }) => ({
    id,
    title,
    subtitle,
    category,
    period_days: PERIOD_DAYS,
    is_active_for_user: false,
  })),
}));

const readProgramme = openRoute(
  'GET /supply/programs/:program_id',
  { params: { program_id: text }, query: aboutAsker, headers },
  ({ world, params, query, headers: { authorization } }) => {
    const programme = findProgramme(params.program_id);
    const { id, title, subtitle, category } = programme;
    // Avoided foods and allergies are treated alike: both lists become one set of ingredients to
    // keep out.
    const avoided = dietAvoiding([...(query.avoid_foods ?? []), ...(query.allergies ?? [])]).ingredients;
    // One avoided ingredient is enough to leave an item out. The places in the answer are counted
    // after this, so when the second of three items goes, the third gets variant_sort 2.
    const suitable = programme.items.filter(
      ({ contains }) => !contains.some((each) => avoided.includes(each)),
    );
    return {
      ok: true,
      program: {
        id,
        title,
        subtitle,
        category,
        period_days: PERIOD_DAYS,
        items: suitable.map((item, at) => ({
          id: item.id,
          kind: 'physical',
          title: item.title,
          variant_sort: at + 1,
          flavors: flavorsOf(item),
          preview_image: flavorsOf(item)[0]?.preview_image,
        })),
        ...ownQuota(programme, knownAsker(world, authorization, query.user_id)),
        profile_preview: profilePreview(programme, query.weight_kg),
      },
    };
  },
);

const readItem = openRoute(
  'GET /supply/programs/:program_id/items/:item_id',
  { params: { program_id: text, item_id: text }, query: aboutAsker, headers },
  ({ world, params, query, headers: { authorization } }) => {
    const programme = findProgramme(params.program_id);
    // Looked up by id alone, without the diet filter of the programme: an item left out there can
    // still be opened here.
    const item = findItem(programme, params.item_id);
    const { kcal, protein, fat, carbs } = supplyFood(item.food).per100;
    // Taken out one by one because the first two appear twice in the answer, inside the item and
    // beside it.
    const { is_active_for_user, quota_bars, calculated_volume_text } = ownQuota(
      programme,
      knownAsker(world, authorization, query.user_id),
    );
    // A flavour gets tiers of its own only if terms were set for it. Otherwise its list is empty,
    // and the item's participation_tiers are there to be used instead.
    return {
      ok: true,
      program: { id: programme.id, title: programme.title, period_days: PERIOD_DAYS },
      item: {
        id: item.id,
        title: item.title,
        subtitle: item.subtitle,
        kcal_per100: kcal,
        protein_per100: protein,
        fat_per100: fat,
        carb_per100: carbs,
        info: { composition: item.composition, description: item.description },
        flavors: flavorsOf(item).map((flavor) => ({
          ...flavor,
          participation_tiers: hasOwnTerms(world, item, flavor.id)
            ? tiersOf(world, programme, item, flavor.id)
            : [],
        })),
        participation_tiers: tiersOf(world, programme, item),
        payment_options: PAYMENT_OPTIONS,
        delivery_options: DELIVERY_OPTIONS,
        is_active_for_user,
        quota_bars,
      },
      is_active_for_user,
      quota_bars,
      calculated_volume_text,
      profile_preview: profilePreview(programme, query.weight_kg),
      rules: RULES,
    };
  },
);

/**
 * The path and the size belong together: each route serves one size under its own path, with the
 * same names.
 */
const pictureRoute = (path: '/supply-images' | '/supply-thumbnails', size: 'full' | 'small') =>
  openRoute(`GET ${path}/:name`, { params: { name: text } }, ({ params }) => {
    const picture = readSupplyPicture(params.name, size);
    if (!picture) throw refusal(404, 'supply_picture_not_found');
    // The browser may keep a picture for 31,536,000 seconds, which is 365 days, without asking
    // again. A changed picture therefore needs a new name to be seen.
    return new Answer(200, picture, {
      'Content-Type': 'image/webp',
      'Cache-Control': 'public, max-age=31536000, immutable',
    });
  });

/** Changes an item's tier, or that of one flavour. Without stock the warehouse does not know it. */
const setTier = openRoute(
  'POST /__control/supply/tier',
  {
    body: z.strictObject({
      item_id: text,
      flavor_id: text.optional(),
      tier_id: text,
      terms: z
        .strictObject({
          stock: z
            .strictObject({
              qty_available: z.int().min(0),
              is_available: z.boolean().optional(),
              allow_order_when_zero: z.boolean().optional(),
            })
            .nullable(),
          target_contribution_rub: z.number().positive(),
          delivery_options: z.array(z.strictObject({ id: text, title: text, is_active: z.boolean() })),
        })
        .partial(),
    }),
  },
  ({ world, body: { terms, ...place } }) => {
    // The place is the item, the tier and perhaps a flavour. Every term is optional, and null for
    // stock differs from leaving it out: null is a value to set, absence says nothing about it.
    changeTerms(world, place, terms);
    return DONE;
  },
);

export const supplyCatalogueArea: Area = {
  routes: [
    readCatalogue,
    readProgramme,
    readItem,
    pictureRoute('/supply-images', 'full'),
    pictureRoute('/supply-thumbnails', 'small'),
  ],
  controls: [setTier],
};
