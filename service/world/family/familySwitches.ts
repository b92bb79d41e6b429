import { partOf } from '../world';
import type { Family, fenceOf } from './family';

interface FamilySwitches {
  /** The list that `snapshot_only` reads: there, not prepared yet, or not kept by this back end at all. */
  preparedList: 'ready' | 'held' | 'off';
  /** Off, weeks and lists name no mutation contract, and the app falls back on direct writes. */
  queuedWrites: boolean;
  /** A counter that weeks leave out of their fence. */
  fenceWithout: keyof ReturnType<typeof fenceOf> | null;
}

/** Ways in which a family's back end can be told to be behind or incomplete. */
export const familySwitchesOf = partOf('switches', (_family: Family): FamilySwitches => ({
  preparedList: 'ready',
  queuedWrites: true,
  fenceWithout: null,
}));
