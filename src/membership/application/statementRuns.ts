import type { MembershipApplicationPreview } from '@/lib/membership/membershipClient';

export type DocumentLinks = MembershipApplicationPreview['document_links'];

const escapeRegExp = (text: string) => text.replace(/[.*+?^${}()|[\]\\]/g, '\\$&');

/** Cuts a text at the links' labels. Where several begin at one place the longest wins, of equal ones the later. */
export function statementRuns(text: string, links: DocumentLinks): { text: string; documentCode?: string }[] {
  const codes = new Map(
    links.filter((link) => link.label && link.document_code).map((link) => [link.label, link.document_code]),
  );
  if (codes.size === 0) return [{ text }];
  const labels = [...codes.keys()].sort((one, other) => other.length - one.length);
  return text
    .split(new RegExp(`(${labels.map(escapeRegExp).join('|')})`))
    .filter(Boolean)
    .map((run) => ({ text: run, documentCode: codes.get(run) }));
}
