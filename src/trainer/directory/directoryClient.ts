import { pathSegment } from '@/lib/api/pathSegment';
import { type DirectoryFilter, directoryQuery } from './directoryFilter';
import { readInquiries, readMine, readTrainerPage, readTrainers } from './directoryRecords';
import { directoryRequest } from './directoryRequest';

/** What the directory shows. Changes go through `mutateDirectory`. */
export const directoryClient = {
  mine: async (owner: string) => readMine(await directoryRequest(owner, '/mine')),

  trainers: async (owner: string, filter: DirectoryFilter, offset: number) =>
    readTrainers(await directoryRequest(owner, directoryQuery(filter, offset))),

  trainer: async (owner: string, trainerId: string, offset: number) =>
    readTrainerPage(await directoryRequest(owner, `/trainer/${pathSegment(trainerId)}?offset=${offset}`)),

  inquiries: async (owner: string, offset: number) =>
    readInquiries(await directoryRequest(owner, `/inquiries?offset=${offset}`)),
};
