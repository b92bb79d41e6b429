/** A request was not sent, because the member it belongs to is not the one signed in. Members may read its message. */
export class WrongMemberError extends Error {}
