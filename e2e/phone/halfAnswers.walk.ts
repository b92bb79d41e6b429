/*
 * Cuts answers short and checks that the app treats them as lost. The first walk does so while the
 * app loads the session and the profile, the second while a change of portions is being applied.
 */
import { appliedWrites } from '@service/frame/once';
import { offerPatch } from '@testing/planOffers';
import { expect, test } from './support/walk';

// A browser rejects a body that breaks off; the phone hands over the fragment.

test('half an answer neither signs the member out nor overwrites their profile', async ({
  phone,
  service,
}) => {
  await phone.signInAs('solo');
  for (const request of ['GET /auth/email/session', 'GET /profile'] as const) {
    // Clears the fault of the previous round, so that each request is broken on its own.
    await service.control('DELETE /__control/faults');
    service.fault(request, { cut: true, times: 99 });
    // Counted before the app opens, so that the poll waits for a request of this round.
    const asked = service.requests(request).length;
    phone.open();
    await expect.poll(() => service.requests(request).length).toBeGreaterThan(asked);
    await phone.settle();
    await phone.sees(/2380 ккал/);
  }
  // A profile sent now would have been built from a fragment.
  expect(service.requests('POST /profile')).toEqual([]);
  expect(phone.errors.splice(0).filter((error) => !error.includes('fallback to local cache'))).toEqual([]);
});

test('portions whose answer breaks off stay on screen and are applied once', async ({ phone, service }) => {
  const APPLY = 'POST /plan/remaining-meal/rebalance/apply';
  await offerPatch(service, { slots: ['dinner'], food_id: 'rice_boiled', from_grams: 80, to_grams: 55 });
  await phone.signInAs('solo');
  // The editor's own answer names no revision, and a change without one doesn't wait in the outbox.
  service.fault('GET /plan', { status: 503, times: 99 });
  phone.open('/plan');
  await phone.tap(/^AI план$/);
  await phone.tap(/^Ужин/);
  // Set only when the offer is on the screen, so that the cut hits the answer to the tap.
  service.fault(APPLY, { cut: true });
  await phone.tap(/^Подстроить ужин/);
  await phone.tap(/Понятно/);

  // The broken request and its repeat; the longer timeout leaves room for the pause between them.
  await expect.poll(() => service.requests(APPLY), { timeout: 15_000 }).toHaveLength(2);
  await phone.settle();
  await phone.sees(/^55 г готового/);
  // Both requests reached the service, yet the change from 80 g to 55 g may count only once.
  expect(appliedWrites(service.world)).toHaveLength(1);
});
