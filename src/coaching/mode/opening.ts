import { createStore } from '@/lib/createStore';
import { onClear } from '@/lib/session/memberData';
import { ownIdentity } from '@/lib/session/ownIdentity';
import { createStoredRecord } from '@/lib/storedRecord';
import { coachingModeStore } from './coachingModeStore';
import { coachingViews } from './viewPreference';

interface Opening {
  userId: string;
  /** The service last said that nobody coaches them, or they chose their own screens. */
  isPersonal: boolean;
}

/**
 * What the phone remembers of the signed-in member, so that their own screens open without a connection: those are
 * open to everybody, coached or not. Null until it has been read.
 */
const opening = createStore<Opening | null>(null);
const kept = createStoredRecord('coachingOpening', {
  version: 1,
  maxChars: 500,
  decode: ({ isPersonal }) => ({ isPersonal: isPersonal === true }),
});
onClear('coachingOpening', () => opening.set(null));

/** Never fails. Early in the app's start it saves the first screen a wait. */
export async function recallOpening(): Promise<void> {
  const userId = await ownIdentity();
  if (!userId || opening.get()?.userId === userId) return;
  const isPersonal = (await kept.read(userId))?.isPersonal === true;
  // The service may have answered meanwhile, or another member signed in.
  if (opening.get()?.userId !== userId && (await ownIdentity()) === userId)
    opening.set({ userId, isPersonal });
}

/** What the service last confirmed, together with the view that a coached member has chosen. */
async function learn() {
  const { owner, projection, checkedAt } = coachingModeStore.getSnapshot();
  if (!projection || checkedAt === null) return;
  if (projection.mode === 'coached') await coachingViews.load(owner).catch(() => {});
  if (coachingModeStore.getSnapshot().projection !== projection) return;

  const isPersonal = projection.mode === 'independent' || coachingViews.get(owner) === 'personal';
  const known = opening.get();
  if (known?.userId === owner && known.isPersonal === isPersonal) return;
  opening.set({ userId: owner, isPersonal });
  void kept.write(owner, { isPersonal });
}
coachingModeStore.subscribe(() => void learn());
coachingViews.subscribe(() => void learn());

export const memberOpening = { get: opening.get, subscribe: opening.subscribe };
