/** The points that the item knows, one chosen for each carrier, and the carrier that will deliver. */
import {
  type Carrier,
  normalizePickupCarrierCode,
  retainedPointsOf,
  returnedPointOf,
  type SavedPickupPoint,
  type SupplyItemReturnParams,
} from './returnParams';

export interface PickupChoice {
  points: SavedPickupPoint[];
  chosenPointIds: Record<Carrier, string>;
  carrier: Carrier;
}

const carrierOf = (point: SavedPickupPoint) => normalizePickupCarrierCode(point.carrier_code);

const isSame = (point: SavedPickupPoint) => (other: SavedPickupPoint) =>
  other.pickup_point_id === point.pickup_point_id;

/** What an address leaves out, such as the fee, stays as it was known. */
function laidOver(known: SavedPickupPoint, point: SavedPickupPoint): SavedPickupPoint {
  const told = Object.entries(point).filter(([, value]) => value !== null && value !== '' && value !== false);
  return { ...known, ...Object.fromEntries(told) };
}

export const chosenPoint = ({ points, chosenPointIds }: PickupChoice, carrier: Carrier) =>
  points.find((point) => point.pickup_point_id === chosenPointIds[carrier]) ?? null;

/** Of an address that a picker or the sign-in has handed back. */
export function withReturnedPoints(choice: PickupChoice, params: SupplyItemReturnParams): PickupChoice {
  let points = choice.points;
  const chosenPointIds = { ...choice.chosenPointIds };
  const learn = (point: SavedPickupPoint) => {
    const isKnown = points.some(isSame(point));
    points = points.map((known) => (isSame(point)(known) ? laidOver(known, point) : known));
    return !isKnown;
  };

  for (const point of retainedPointsOf(params)) {
    if (learn(point)) points = [...points, point];
    chosenPointIds[carrierOf(point)] ||= point.pickup_point_id;
  }
  const returned = returnedPointOf(params);
  if (returned) {
    if (learn(returned)) points = [returned, ...points];
    chosenPointIds[carrierOf(returned)] = returned.pickup_point_id;
  }
  const code = returned?.carrier_code ?? params.selectedPickupPointCarrierCode;
  return { points, chosenPointIds, carrier: code ? normalizePickupCarrierCode(code) : choice.carrier };
}

/** Points that the address names stay: they need not be saved. The others are the delivery profile's. */
export function withSavedPoints(
  choice: PickupChoice,
  saved: SavedPickupPoint[],
  params: SupplyItemReturnParams,
): PickupChoice {
  const named = [
    params.selectedPickupPointId,
    ...retainedPointsOf(params).map((each) => each.pickup_point_id),
  ];
  const unsaved = choice.points.filter(
    (point) => named.includes(point.pickup_point_id) && !saved.some(isSame(point)),
  );
  const preselected = (carrier: Carrier) => {
    const own = saved.filter((point) => carrierOf(point) === carrier);
    return (own.find((point) => point.is_default) ?? own[0])?.pickup_point_id ?? '';
  };
  return {
    ...choice,
    points: [...unsaved, ...saved],
    chosenPointIds: {
      fivepost: choice.chosenPointIds.fivepost || preselected('fivepost'),
      ozon: choice.chosenPointIds.ozon || preselected('ozon'),
    },
  };
}
