import { BETA_RULES } from './betaRules';
import { PRIVACY_POLICY } from './privacyPolicy';
import { USER_AGREEMENT } from './userAgreement';

/** Long texts: import them only from code that is loaded when a document is opened. */
export const LEGAL_DOCUMENTS = {
  terms: { key: 'terms', title: 'Пользовательское соглашение', content: USER_AGREEMENT },
  privacy: { key: 'privacy', title: 'Политика конфиденциальности', content: PRIVACY_POLICY },
  beta: { key: 'beta', title: 'Положение об открытом бета-тестировании', content: BETA_RULES },
} as const;

export type LegalDocumentKey = keyof typeof LEGAL_DOCUMENTS;
