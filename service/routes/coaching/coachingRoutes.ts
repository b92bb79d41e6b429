import { z } from 'zod';
import { readPath } from '@/lib/read';
import { Answer, Refusal } from '../../frame/answer';
import { requestId as anyRequestId } from '../../frame/fields';
import { once } from '../../frame/once';
import { rewordingRefusals, type Route } from '../../frame/route';
import type { Member } from '../../world/member';

/** This family's client reads the code at the top level of the error record. */
export const coachingRoutes = (routes: Route[]) =>
  routes.map((route) =>
    rewordingRefusals(route, (refused) => {
      const { status, body } = refused.answer;
      const error = readPath(body, 'detail.code');
      return typeof error === 'string'
        ? new Refusal(new Answer(status, { ...Object(body), error }))
        : refused;
    }),
  );

export const requestId = anyRequestId.pipe(z.uuidv4());

/** Judged in the route: what a member types may be anything, and the refusal is for them to read. */
export const typedNumber = z.number().nullable();

/** A repeat gets the first answer again; receipts say so. */
export const applyOnce = <Reply extends object>(
  member: Member,
  command: { request_id: string },
  apply: () => Reply,
) =>
  once(member, command.request_id, command, apply, (first) =>
    'replayed' in first ? { ...first, replayed: true } : first,
  );

/** For a search by name. */
export const folded = (words: string) => words.toLowerCase().replaceAll('ё', 'е');
