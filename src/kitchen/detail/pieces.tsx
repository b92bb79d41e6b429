/*
 * Draws the building blocks of a detail page: cards with a heading, a hero card with two facts,
 * bulleted lists, and lines that set a name against an amount. The pieces fetch nothing and keep
 * no recipe data; ready text comes in through props, and figure turns numbers into such text.
 * Summary lays out its facts through Pair and Bullets wraps its lines in Section, so a change to
 * either of those shows in both.
 */
import type { ReactNode } from 'react';
import { StyleSheet, View } from 'react-native';
import { formatNumber } from '@/lib/numbers';
import { AppText } from '@/ui/AppText';
import { Card } from '@/ui/Card';
import { FigureLine } from '@/ui/FigureLine';
import { space } from '@/ui/theme';
import { useLargeText } from '@/ui/useLargeText';

/**
 * Zero is a value and is shown as a number with its unit; null and undefined give a dash without
 * the unit. A plain truth test would turn 0 into a dash.
 */
export const figure = (value: number | null | undefined, unit = '') =>
  typeof value === 'number' ? formatNumber(value) + unit : '—';

/** Two things side by side; with large text one under the other. */
export function Pair({ children }: { children: [ReactNode, ReactNode] }) {
  const largeText = useLargeText();
  return (
    <View style={[styles.pair, !largeText && styles.sideBySide]}>
      <View style={!largeText && styles.wide}>{children[0]}</View>
      <View style={!largeText && styles.wide}>{children[1]}</View>
    </View>
  );
}

type Fact = [label: string, value: string];

export function Summary({ facts, text }: { facts: [Fact, Fact]; text: string }) {
  // Called as a function, so each fact reaches Pair as one fragment, and its label and value stay
  // together in one half.
  const drawn = ([label, value]: Fact) => (
    <>
      <AppText variant="eyebrow" tone="accentSoft">
        {label}
      </AppText>
      <AppText variant="title">{value}</AppText>
    </>
  );
  return (
    <Card variant="hero">
      <Pair>
        {drawn(facts[0])}
        {drawn(facts[1])}
      </Pair>
      <AppText variant="small" tone="soft">
        {text}
      </AppText>
    </Card>
  );
}

/**
 * The hint is tested with !! because an empty string left in the tree would stand outside a text
 * element, which React Native does not allow.
 */
export function Section({ title, hint, children }: { title: string; hint?: string; children: ReactNode }) {
  return (
    <Card>
      <View style={styles.heading}>
        <AppText variant="subheading" role="heading" aria-level={2}>
          {title}
        </AppText>
        {!!hint && (
          <AppText variant="meta" tone="muted">
            {hint}
          </AppText>
        )}
      </View>
      {children}
    </Card>
  );
}

export function Remark({ children }: { children: string }) {
  return (
    <AppText variant="small" tone="muted">
      {children}
    </AppText>
  );
}

/** Nothing without lines. */
export function Bullets({ title, lines }: { title: string; lines: string[] }) {
  if (lines.length === 0) return null;
  // The lines have no id and may repeat, so the index is the key.
  return (
    <Section title={title}>
      {lines.map((line, index) => (
        <View key={index} style={styles.sideBySide}>
          <AppText variant="small" tone="accentSoft">
            {'•  '}
          </AppText>
          <AppText variant="small" tone="soft" style={styles.wide}>
            {line}
          </AppText>
        </View>
      ))}
    </Section>
  );
}

/**
 * Notes are keyed by their own text, so those of one line must differ; empty ones are dropped
 * first. An empty amount leaves out the figure, and a long name or amount wraps within the
 * heading.
 */
export function FoodLine({ name, amount, notes = [] }: { name: string; amount: string; notes?: string[] }) {
  return (
    <View>
      <View style={styles.heading}>
        <AppText style={styles.name}>{name}</AppText>
        {!!amount && (
          <FigureLine variant="smallStrong" tone="accent">
            {amount}
          </FigureLine>
        )}
      </View>
      {notes.filter(Boolean).map((note) => (
        <AppText key={note} variant="meta" tone="muted">
          {note}
        </AppText>
      ))}
    </View>
  );
}

const styles = StyleSheet.create({
  pair: { gap: space.sm },
  sideBySide: { flexDirection: 'row' },
  wide: { flex: 1 },
  heading: {
    flexDirection: 'row',
    flexWrap: 'wrap',
    alignItems: 'baseline',
    justifyContent: 'space-between',
    columnGap: space.md,
  },
  name: { flexGrow: 1, flexShrink: 1, flexBasis: '50%' },
});
