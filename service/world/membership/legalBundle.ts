/*
 * Builds the legal texts that a world serves, each with its version and SHA-256, and one hash over
 * the whole set. The edition number is the only state; the bundle is worked out from it again at
 * each call, so a raised number changes versions, texts and hashes together.
 */
import { createHash } from 'node:crypto';
import { charter } from '@/lib/membership/documents/charter';
import { edo } from '@/lib/membership/documents/edo';
import { regulations } from '@/lib/membership/documents/regulations';
import { worldPart, type World } from '../world';

const paymentRegime = {
  title: 'Правовой режим платежей',
  content: `1. Назначение платежей
1.1. Платежи пайщика являются взносами, а не оплатой покупки.
1.2. Вид и сумма взноса показываются до оплаты.
2. Учёт и возврат
2.1. Взносы учитываются по каждому пайщику и каждой программе.
2.2. Неиспользованный целевой взнос возвращается тем же способом, каким был внесён.`,
};

/**
 * The keys go out as `document_code`, and DOCUMENT_LINKS in statement.ts names the same four, so
 * rename them in both.
 */
const DOCUMENTS = {
  membership_charter: charter,
  membership_regulations: regulations,
  membership_edo: edo,
  payment_legal_regime: paymentRegime,
};

const sha256 = (text: string) => createHash('sha256').update(text).digest('hex');

export const legalEditionOf = worldPart('legalEdition', () => ({ number: 1 }));

export function legalBundle(world: World) {
  const edition = legalEditionOf(world).number;
  const documents = Object.entries(DOCUMENTS).map(([document_code, { title, content: first }]) => {
    // Edition 2 puts one line above an unchanged body, which is enough to give the document
    // another hash.
    const content = edition === 1 ? first : `С изменениями редакции ${edition}.\n${first}`;
    return { document_code, version: String(edition), title, content, content_sha256: sha256(content) };
  });
  // `join()` puts commas between the document hashes in the order of DOCUMENTS, so moving an entry
  // changes `bundle_sha256` even if no text has changed.
  return {
    contract: 'membership_legal_bundle_v1',
    bundle_sha256: sha256(documents.map((each) => each.content_sha256).join()),
    documents,
  };
}
