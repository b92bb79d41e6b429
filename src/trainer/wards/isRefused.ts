import { readRecord } from '@/lib/read';

/** The service has answered that the trainer may not see it, unlike one that can't be reached. */
export const isRefused = (error: unknown) => [401, 403, 404].includes(Number(readRecord(error).status));
