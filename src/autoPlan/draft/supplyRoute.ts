/*
 * Judges an item by its kind, role and name, joined and put in lower case, so the patterns need no
 * capitals.
 */
import type { AutoPlanDraftItem } from './draftItem';

const SUPPLEMENT = /supplement|креатин|амилопектин|протеин|bcaa|аминокис/;

/**
 * The first match wins, so the broad last row must stay last: creatine of the kind 'supplement'
 * would match it too.
 */
const ROUTE_BY_WORDING = [
  [/креатин/, '/supply/creatine_module'],
  [/амилопектин|углевод/, '/supply/carb_module'],
  [/гейнер|многокомпонент|масса/, '/supply/mass_module'],
  [/supplement|протеин|bcaa|аминокис|белк/, '/supply/protein_module'],
] as const;

const describe = ({ kind, role, name }: AutoPlanDraftItem) => [kind, role, name].join(' ').toLowerCase();

export const isSupplementItem = (item: AutoPlanDraftItem) => SUPPLEMENT.test(describe(item));

/** The programme through which the cooperative supplies the item. Every supplement has one. */
export function supplyRouteForItem(item: AutoPlanDraftItem) {
  return ROUTE_BY_WORDING.find(([wording]) => wording.test(describe(item)))?.[1] ?? null;
}
