/*
 * Looks `fetch` up at each call, behind a replaceable `request` field.
 */
import type { Http } from './http.types';

export const http: Http = { request: (input, init) => fetch(input, init) };
