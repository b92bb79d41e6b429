/** Fewer days than these say nothing about the member. */
const LEAST_DAYS = 3;

export const isEstablished = (archiveItems: unknown[]) => archiveItems.length >= LEAST_DAYS;
