/*
 * Builds two views of a ward's day: the full card for whoever has access, and the short line in a
 * trainer's roster. Both compare what was eaten with the assigned targets and let the ward's
 * scopes decide which parts are filled. The card asks the access object it is given, while the
 * roster line reads the consent directly.
 */
import type { LocalDay } from '@/lib/localDay';
import { MACRO_KEYS, type Macros, sumOfMacros } from '../foods/food';
import type { Member } from '../member';
import { membershipOf } from '../membership/membership';
import { eatenOn } from '../seededDays';
import type { WardAccess } from './access';
import { consentOf, linkInForce, type CoachingLink, type Scope } from './links';
import { assignmentOn, targetRevisionOf } from './targets';
import { trainingStatus, workoutsOn } from './workouts';

const eachMacro = <Value>(valueOf: (key: keyof Macros) => Value) =>
  Object.fromEntries(MACRO_KEYS.map((key) => [key, valueOf(key)])) as Record<keyof Macros, Value>;

/**
 * Stands both for a day without targets and for figures the viewer may not see. One object serves
 * all cards, so it must not be changed in place.
 */
const UNKNOWN = eachMacro(() => null);

/** Not rounded: two phones that round the same figure show the same. */
function percentagesOn(member: Member, day: LocalDay) {
  // With a target of 120 and 90 eaten the figure is 100 * 90 / 120 = 75; above the target it goes
  // past 100.
  const targets = assignmentOn(member, day)?.daily;
  const eaten = sumOfMacros(eatenOn(member, day));
  return targets ? eachMacro((key) => (100 * eaten[key]) / targets[key]) : UNKNOWN;
}

function assignedNutrition(member: Member, day: LocalDay) {
  const assignment = assignmentOn(member, day);
  return {
    version: 1,
    assignment: assignment && {
      revision: assignment.revision,
      effective_day: assignment.effectiveDay,
      source: assignment.source,
      daily: assignment.daily,
    },
    percentages: percentagesOn(member, day),
  };
}

/** Under the ward's own card stands what they may change: their targets, while no trainer sets them. */
function accessPayload({ ward, link }: WardAccess) {
  // A trainer's access brings its link along. The ward's own has none, so the link in force is
  // looked up: if there is one, the ward gets no scopes here, otherwise `food.assign`.
  const inForce = link ?? linkInForce(ward);
  const scopes: Scope[] = inForce ? [] : ['food.assign'];
  return {
    scopes: link ? consentOf(ward).scopes : scopes,
    link_id: inForce?.id ?? null,
    consent_revision: inForce ? consentOf(ward).revision : null,
  };
}

const phoneOf = (member: Member) => membershipOf(member).contact.phone ?? '';

export function dayCard(access: WardAccess, day: LocalDay) {
  const { ward, link, may } = access;
  // On a member's own card `may` says yes to every scope, so the conditions below narrow the card
  // for trainers alone. Fields left undefined drop out once the card becomes JSON.
  const seesFood = may('food.read');
  const food = eatenOn(ward, day).map(({ name, grams, macros }) => ({ name, grams, macros }));
  return {
    ward_id: ward.userId,
    day,
    access: accessPayload(access),
    alias: link?.alias.name ?? '',
    alias_revision: link?.alias.revision ?? 0,
    icon: link?.alias.icon ?? '',
    phone: may('contact.read') ? phoneOf(ward) : '',
    relationship_revision: link?.revision,
    targets: seesFood || may('food.assign') ? (assignmentOn(ward, day)?.daily ?? null) : null,
    target_revision: targetRevisionOf(ward),
    actual: seesFood ? sumOfMacros(eatenOn(ward, day)) : undefined,
    percentages: seesFood ? percentagesOn(ward, day) : UNKNOWN,
    food: seesFood ? food : undefined,
    workouts: may('training.read') ? workoutsOn(ward, day) : undefined,
    assigned_nutrition: seesFood ? assignedNutrition(ward, day) : undefined,
  };
}

/**
 * For training, null means that the scope is missing, and 'none' that the trainer may look but the
 * day has no status.
 */
export function rosterCard({ ward, alias, revision }: CoachingLink, day: LocalDay) {
  const { scopes } = consentOf(ward);
  return {
    user_id: ward.userId,
    full_name: ward.profile?.basic.name ?? '',
    alias: alias.name,
    phone: scopes.includes('contact.read') ? phoneOf(ward) : '',
    icon: alias.icon,
    training_status: scopes.includes('training.read')
      ? (trainingStatus(workoutsOn(ward, day)) ?? 'none')
      : null,
    percentages: scopes.includes('food.read') ? percentagesOn(ward, day) : UNKNOWN,
    revision,
  };
}
