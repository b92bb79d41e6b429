/*
 * Draws the welcome card on which a member accepts the legal documents, one row with a checkbox
 * and a link for each. What has been accepted belongs to the parent, which is told the key of a
 * toggled row and hands the new state back down. The card itself remembers only which document the
 * reader shows and whether it is open. Pressing a link opens that reader, whose code is fetched at
 * the first opening.
 */
import { lazy, Suspense, useState } from 'react';
import { Pressable, StyleSheet, View } from 'react-native';
import { AppText } from '@/ui/AppText';
import { Card } from '@/ui/Card';
import { Checkbox } from '@/ui/Checkbox';
import { Icon } from '@/ui/Icon';
import { Tappable } from '@/ui/Tappable';
import { lines, space } from '@/ui/theme';
import { useLargeText } from '@/ui/useLargeText';
import type { LegalDocumentKey } from '../legal/legalDocuments';

/**
 * React.lazy expects a default export and the module has a named one, hence the wrapping. The
 * import starts when the reader is first rendered, not with the card.
 */
const LegalDocument = lazy(async () => ({
  default: (await import('../legal/LegalDocument')).LegalDocument,
}));

/**
 * Rows appear in this order. Each text also follows "Принимаю" in the checkbox's label, so it has
 * to be in the accusative: "Принимаю Политику конфиденциальности".
 */
const LINKS: [key: LegalDocumentKey, link: string][] = [
  ['terms', 'Пользовательское соглашение'],
  ['privacy', 'Политику конфиденциальности'],
  ['beta', 'Положение о бета-тестировании'],
];

/**
 * The compiler asks for an entry for each document key here, but not in LINKS: a new document
 * needs its row added there by hand.
 */
export type Accepted = Record<LegalDocumentKey, boolean>;

interface ConsentsProps {
  accepted: Accepted;
  /**
   * Carries no new value; the parent works it out from what it holds.
   */
  onToggle: (key: LegalDocumentKey) => void;
}

export function Consents({ accepted, onToggle }: ConsentsProps) {
  // The reader keeps its document once closed: it still has to slide away.
  const [reader, setReader] = useState<{ documentKey: LegalDocumentKey; open: boolean }>();
  // Pressing the privacy link sets the reader to { documentKey: 'privacy', open: true }; closing
  // changes only open to false. The Suspense boundary encloses the reader alone, so the rows stay
  // on screen while its code loads, with nothing shown in its place.
  return (
    <Card contentStyle={styles.panel}>
      <Heading />
      <View>
        {LINKS.map(([key, link]) => (
          <ConsentRow
            key={key}
            link={link}
            checked={accepted[key]}
            onToggle={() => onToggle(key)}
            onOpen={() => setReader({ documentKey: key, open: true })}
          />
        ))}
      </View>
      <Suspense>
        {reader && <LegalDocument {...reader} onClose={() => setReader({ ...reader, open: false })} />}
      </Suspense>
    </Card>
  );
}

function Heading() {
  return (
    <View style={styles.heading}>
      <View style={styles.headingWords}>
        <AppText variant="subheading" role="heading" aria-level={2}>
          Документы и согласие
        </AppText>
        <AppText variant="small" tone="muted">
          Галочки нужны перед настройкой профиля.
        </AppText>
      </View>
      <Icon name="shield-check-outline" size={26} tone="accent" />
    </View>
  );
}

interface ConsentRowProps {
  link: string;
  checked: boolean;
  onToggle: () => void;
  onOpen: () => void;
}

/** The row only widens the box for a finger: a screen reader and a keyboard meet the box and the link. */
function ConsentRow({ link, checked, onToggle, onOpen }: ConsentRowProps) {
  // Large text puts the link under the box, where it no longer needs the padding that levels it
  // with the word beside it.
  const largeText = useLargeText();
  // The innermost pressable takes a touch, so the link opens its document without toggling the
  // consent. The visible "Принимаю" is hidden from screen readers because the checkbox's label
  // already says it.
  return (
    <Pressable
      accessible={false}
      tabIndex={-1}
      onPress={onToggle}
      style={[styles.row, largeText && styles.stacked]}
    >
      <View style={styles.choice}>
        <Checkbox labelHidden label={`Принимаю ${link}`} checked={checked} onChange={onToggle} />
        <AppText aria-hidden variant="small" tone="soft">
          Принимаю
        </AppText>
      </View>
      <Tappable
        role="link"
        onPress={onOpen}
        style={[styles.link, !largeText && styles.linkBeside]}
        pressedStyle={styles.linkPressed}
      >
        <AppText variant="small" tone="accent" style={styles.linkText}>
          {link}
        </AppText>
      </Tappable>
    </Pressable>
  );
}

/**
 * The link may shrink and is held to the row's width, so a long title wraps instead of running
 * over the edge.
 */
const styles = StyleSheet.create({
  panel: { paddingBottom: space.xs },
  heading: { flexDirection: 'row', gap: space.md },
  headingWords: { flex: 1, gap: space.xxs },
  row: {
    flexDirection: 'row',
    alignItems: 'flex-start',
    columnGap: space.xs,
    paddingVertical: space.xxs,
    borderTopWidth: 1,
    borderTopColor: lines.soft,
  },
  stacked: { flexDirection: 'column', paddingVertical: space.sm },
  // The box lines up with the heading; its touch area reaches into the margin.
  choice: { flexDirection: 'row', alignItems: 'center', marginLeft: -space.md },
  link: { flexShrink: 1, maxWidth: '100%' },
  // A link that wraps still begins level with the word before it.
  linkBeside: { paddingVertical: 14 },
  linkPressed: { opacity: 0.6 },
  linkText: { textDecorationLine: 'underline', textDecorationColor: lines.accent },
});
