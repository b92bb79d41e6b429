/*
 * Reads the directory from the service: each method builds a path, sends it for the owner and
 * passes the answer through a reader from directoryRecords, so callers get typed records and not
 * raw JSON.
 */
import { pathSegment } from '@/lib/api/pathSegment';
import { type DirectoryFilter, directoryQuery } from './directoryFilter';
import { readInquiries, readMine, readTrainerPage, readTrainers } from './directoryRecords';
import { DirectoryError, directoryRequest } from './directoryRequest';

/** What the directory shows. Changes go through `mutateDirectory`. */
export const directoryClient = {
  mine: async (owner: string) => readMine(await directoryRequest(owner, '/mine')),

  trainers: async (owner: string, filter: DirectoryFilter, offset: number) =>
    readTrainers(await directoryRequest(owner, directoryQuery(filter, offset))),

  async trainer(owner: string, trainerId: string, offset: number) {
    const path = `/trainer/${pathSegment(trainerId)}?offset=${offset}`;
    const page = readTrainerPage(await directoryRequest(owner, path));
    // Another trainer's card, or an answer without an id, counts as a failure and is not shown
    // under the id that was asked for.
    if (page.profile.trainer_id !== trainerId) throw new DirectoryError('Карточка недоступна.');
    return page;
  },

  inquiries: async (owner: string, offset: number) =>
    readInquiries(await directoryRequest(owner, `/inquiries?offset=${offset}`)),
};
