import { getAuthSession, signedInUserId } from './authSession';

/** The user id of whoever is signed in, else empty. Never fails. */
export const ownIdentity = async (): Promise<string> => signedInUserId(await getAuthSession());
