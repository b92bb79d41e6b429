import { readText, readPath } from '@/lib/read';
import { refusal } from '../../frame/answer';
import { rewordingRefusals, type Route } from '../../frame/route';

/** The screens that order supplies have no words of their own for an ended sign-in. */
export const withSignInMessage = (original: Route) =>
  rewordingRefusals(original, (refused) => {
    const { status, body } = refused.answer;
    if (status !== 401) return refused;
    return refusal(401, readText(readPath(body, 'detail.code')), 'Войдите ещё раз, чтобы продолжить.');
  });
