import { clock } from '@/lib/clock';
import { randomDigits } from '@/lib/random';
import { alerts } from '@/platform/alerts';

// What the application on the profile tab and the one in the cabinet have in common.

export const MIN_AGE = 16;
export const AGE_LIMIT_TEXT = 'Регистрация членства доступна только с 16 лет.';

/** A refusal is known by these words anywhere in its text. */
export const REFUSALS = {
  documentsChanged: 'membership_legal_bundle_revision_conflict',
  underage: 'membership_age_restricted_under_16',
  alreadyFiled: 'Active membership application already exists',
};

export const createMembershipRequestId = () => `mreq_${clock.now().toString(36)}_${randomDigits(10, 36)}`;

export const alertUnderage = () => alerts.show('Возрастное ограничение', AGE_LIMIT_TEXT);

export const alertNoDocuments = () =>
  alerts.show('Документы не загружены', 'Обновите юридические документы и попробуйте ещё раз.');

export const alertNoSuchDocument = () =>
  alerts.show('Документ недоступен', 'Обновите документы и попробуйте ещё раз.');
