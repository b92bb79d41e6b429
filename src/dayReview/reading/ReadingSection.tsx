import type { ReactNode } from 'react';
import { StyleSheet, View } from 'react-native';
import { AppText } from '@/ui/AppText';
import { Icon, type IconName } from '@/ui/Icon';
import { lines, radius, space, tones, withOpacity } from '@/ui/theme';
import { useLargeText } from '@/ui/useLargeText';

interface SectionHeadingProps {
  kicker: string;
  kickerColor?: string;
  title?: string;
  /** A quiet line under them. */
  note?: string;
  icon?: IconName;
  iconColor?: string;
  /** A tag at the right; with large text under the title. */
  aside?: ReactNode;
}

interface ReadingSectionProps extends SectionHeadingProps {
  /** Set off by a champagne frame, where the others only have a line above them. */
  framed?: boolean;
  children?: ReactNode;
}

/** A block of the side panels. It has no ground of its own, so that a long reading stays one page. */
export function ReadingSection({ framed, children, ...heading }: ReadingSectionProps) {
  return (
    <View style={[styles.section, framed ? styles.framed : styles.plain]}>
      <SectionHeading {...heading} />
      {children}
    </View>
  );
}

export function SectionHeading({
  kicker,
  kickerColor = tones.accentSoft,
  title,
  note,
  icon,
  iconColor = tones.accent,
  aside,
}: SectionHeadingProps) {
  const largeText = useLargeText();
  return (
    <View style={[styles.heading, largeText && styles.stacked]}>
      <View style={[styles.titles, !largeText && styles.flexible]}>
        <View style={styles.kicker}>
          {icon && <Icon name={icon} size={18} color={iconColor} />}
          <AppText
            variant="eyebrow"
            color={kickerColor}
            style={styles.flexible}
            {...(!title && asHeading(2))}
          >
            {kicker}
          </AppText>
        </View>
        {!!title && (
          <AppText variant="subheading" {...asHeading(2)}>
            {title}
          </AppText>
        )}
        {!!note && (
          <AppText variant="small" tone="muted">
            {note}
          </AppText>
        )}
      </View>
      {aside}
    </View>
  );
}

/** Opens a list within a section. */
export function PartHeading({ children, color = tones.muted }: { children: string; color?: string }) {
  return (
    <AppText variant="eyebrow" color={color} {...asHeading(3)}>
      {children}
    </AppText>
  );
}

const asHeading = (level: number) => ({ role: 'heading', 'aria-level': level }) as const;

const styles = StyleSheet.create({
  section: { gap: space.lg },
  plain: { marginTop: space.sm, paddingTop: space.xl, borderTopWidth: 1, borderTopColor: lines.soft },
  framed: {
    marginTop: space.sm,
    padding: space.lg,
    borderWidth: 1,
    borderRadius: radius.panel,
    borderColor: withOpacity(tones.accent, 0.26),
  },
  heading: { flexDirection: 'row', alignItems: 'flex-start', gap: space.md },
  stacked: { flexDirection: 'column' },
  titles: { gap: 6, maxWidth: '100%' },
  flexible: { flex: 1 },
  kicker: { flexDirection: 'row', alignItems: 'center', gap: space.sm },
});
