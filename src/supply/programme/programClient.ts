import { pathSegment } from '@/lib/api/pathSegment';
import { requestJson } from '@/lib/api/requestJson';
import { type ProfileV2, profileOwner } from '@/lib/profile/profileRecord';
import { type JsonRecord, readRecord } from '@/lib/read';
import { getAuthHeadersForUser } from '@/lib/session/authHeaders';
import type { AuthHeaders } from '@/lib/session/authSession';
import { supplyProfileQuery } from '../item/profileQuery';
import { readSupplyProgram } from '../records/supplyProgram';
import type { SupplyProgramQuestion } from '../snapshots/supplyProgramSnapshots';

export type SupplyProgramRequest = Awaited<ReturnType<typeof buildSupplyProgramRequest>>;

/** One profile always gives one request, so that its answer can be found again. */
export async function buildSupplyProgramRequest(programId: string, profile: ProfileV2) {
  const { avoid_foods, ...about } = supplyProfileQuery(profile);
  const query = { ...about, avoid_foods: avoid_foods.sort() };
  const userId = profileOwner(profile);
  // Open to guests: whoever's profile this is, only their own token goes with it.
  const headers: Partial<AuthHeaders> = await getAuthHeadersForUser(userId).catch(() => ({}));
  const identity: SupplyProgramQuestion = {
    userId: userId || 'guest',
    programId,
    // The profile outlives the sign-in, but without a token the answer has no quota, and must have none.
    queryKey: JSON.stringify({ ...query, isSignedIn: !!headers.Authorization }),
  };
  return { userId, query, headers, identity };
}

/** Gives the record as it came. */
export async function fetchSupplyProgram({
  query,
  headers,
  identity,
}: SupplyProgramRequest): Promise<JsonRecord> {
  const { program } = await requestJson(`/supply/programs/${pathSegment(identity.programId)}`, {
    headers,
    query,
    accept: (answer) => answer.ok === true && readSupplyProgram(answer.program),
    refusal: ({ ok, status }) => (ok ? 'Некорректный ответ программы' : `HTTP ${status}`),
  });
  return readRecord(program);
}
