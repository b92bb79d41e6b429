import { pause } from '@/lib/clock';
import { createNewestRun, type Run } from '@/lib/newestRun';
import type { SupplyParticipationTier } from '../records/supplyTier';
import { previewTariff, type SupplyParcel } from './itemClient';
import type { Carrier } from './returnParams';

/** What one carrier asks for the parcel as it is chosen now. */
export type PickupTariffState =
  | { kind: 'idle' | 'loading' | 'failed' }
  /** Without a total, it is the tier's contribution and the fee. */
  | { kind: 'quoted'; feeRub: number; totalRub: number | null };

/** The choice is drawn first, and whoever taps through the levels asks only for the last one's price. */
const SETTLE_MS = 100;

export type PickupTariffs = Record<Carrier, PickupTariffState>;

export const NO_TARIFFS: PickupTariffs = { fivepost: { kind: 'idle' }, ozon: { kind: 'idle' } };

/** Null where the carrier has nothing to price yet. */
export interface TariffRequests {
  ozon: (SupplyParcel & { map_point_id: string }) | null;
  /** The last two lead to a point that is not saved. */
  fivepost:
    | (SupplyParcel & {
        pickup_point_id: string;
        provider_point_id: string | null;
        pickup_point_city: string | null;
      })
    | null;
}

export function createPickupTariffs(onAnswer: (tariffs: PickupTariffs) => void) {
  const runs = createNewestRun();
  let tariffs = NO_TARIFFS;
  let asked: { tier: SupplyParticipationTier | null; requests: string } | undefined;

  async function loadCarrierTariff(carrier: Carrier, request: SupplyParcel, run: Run) {
    await pause(SETTLE_MS);
    if (!run.isCurrent()) return;
    const state = await previewTariff(carrier, request, run.signal).then(
      (quote): PickupTariffState => ({ kind: 'quoted', ...quote }),
      (): PickupTariffState => ({ kind: 'failed' }),
    );
    if (!run.isCurrent()) return;
    tariffs = { ...tariffs, [carrier]: state };
    onAnswer(tariffs);
  }

  /**
   * Gives the tariffs that go with this choice. After any change, and for a tier that was loaded anew, both carriers
   * are asked again, and no older price is shown meanwhile.
   */
  function refreshPickupTariffs(
    tier: SupplyParticipationTier | null,
    requests: TariffRequests,
  ): PickupTariffs {
    const text = JSON.stringify(requests);
    if (asked?.tier === tier && asked.requests === text) return tariffs;
    asked = { tier, requests: text };

    const run = runs.begin();
    const start = (carrier: Carrier): PickupTariffState => {
      const request = requests[carrier];
      if (!request) return { kind: 'idle' };
      void loadCarrierTariff(carrier, request, run);
      return { kind: 'loading' };
    };
    return (tariffs = { fivepost: start('fivepost'), ozon: start('ozon') });
  }

  function cancel() {
    runs.cancel();
    asked = undefined;
  }

  return { refreshPickupTariffs, cancel };
}
