/*
 * Puts one cabinet together from its parts. They work on a single data object, and the application
 * takes its hash from the same bundle in which the reader looks up documents.
 */
import { createLegalBundle } from '../createLegalBundle';
import { buildDraftApplicationText } from './buildDraftApplicationText';
import { type CabinetWays, createCabinetApplication } from './cabinetApplication';
import { createCabinetData } from './cabinetData';
import { createCabinetReader } from './cabinetReader';
import { createLeaving } from './leaving';
import { createMemberEditing } from './memberEditing';

export type Cabinet = ReturnType<typeof createCabinet>;

export function createCabinet(ways: CabinetWays) {
  const data = createCabinetData();
  const bundle = createLegalBundle();
  const application = createCabinetApplication(data, bundle, ways);
  // A function and not a finished text, so each draft is built from the data and answers of that
  // moment.
  const reader = createCabinetReader(data, bundle, () =>
    buildDraftApplicationText(data.get(), application.get().answers),
  );
  return {
    data,
    bundle,
    application,
    reader,
    ways,
    editing: createMemberEditing(data),
    leaving: createLeaving(data),
  };
}
