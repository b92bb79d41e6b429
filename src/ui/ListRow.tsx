import type { ReactNode } from 'react';
import { StyleSheet, View } from 'react-native';
import { AppText } from './AppText';
import { Icon, type IconName } from './Icon';
import { Tappable, type TappableProps } from './Tappable';
import { radius, selectedLook, space, surfaces, type Tone } from './theme';
import { useLargeText } from './useLargeText';

interface ListRowProps extends Pick<TappableProps, 'onPress' | 'disabled' | 'role' | 'aria-label'> {
  title: string;
  subtitle?: string;
  /** Large text takes its room, so it says nothing that the row does not say otherwise. */
  icon?: IconName;
  iconTone?: Tone;
  /** A short figure at the right. */
  value?: string;
  /** Given, the row is one of a choice and has no chevron. */
  selected?: boolean;
  /** Buttons of their own at the right, in place of the chevron. */
  actions?: ReactNode;
  /** Further lines under the subtitle. */
  children?: ReactNode;
}

export function ListRow({
  title,
  subtitle,
  icon,
  iconTone = 'accent',
  value,
  selected,
  actions,
  children,
  ...press
}: ListRowProps) {
  const largeText = useLargeText();
  const isChoice = selected !== undefined;
  const figure = !!value && (
    <AppText variant="smallStrong" tone="soft" style={styles.value}>
      {value}
    </AppText>
  );
  const content = (
    <>
      {icon && !largeText && (
        <View style={styles.icon}>
          <Icon name={icon} tone={iconTone} />
        </View>
      )}
      <View style={styles.texts}>
        <AppText variant="bodyStrong" tone={selected ? 'accent' : 'text'}>
          {title}
        </AppText>
        {!!subtitle && (
          <AppText variant="small" tone="muted">
            {subtitle}
          </AppText>
        )}
        {children}
        {largeText && figure}
      </View>
      {!largeText && figure}
    </>
  );

  return (
    <View style={[styles.row, largeText && styles.stacked]}>
      {press.onPress ? (
        <Tappable
          role={isChoice ? 'radio' : 'button'}
          aria-checked={selected}
          style={[styles.main, selected && styles.chosen]}
          pressedStyle={styles.lit}
          {...press}
        >
          {content}
          {!isChoice && !actions && <Icon name="chevron-right" tone="muted" />}
        </Tappable>
      ) : (
        <View style={styles.main}>{content}</View>
      )}
      {!!actions && <View style={styles.actions}>{actions}</View>}
    </View>
  );
}

const styles = StyleSheet.create({
  // The highlight reaches a little into the margin, so that the text lines up with what stands above it.
  row: { flexDirection: 'row', marginHorizontal: -space.sm },
  stacked: { flexDirection: 'column' },
  main: {
    flexGrow: 1,
    flexShrink: 1,
    flexDirection: 'row',
    alignItems: 'center',
    gap: space.md,
    minHeight: 56,
    padding: space.sm,
    borderRadius: radius.control,
  },
  lit: { backgroundColor: surfaces.selected },
  // The border takes its room from the padding, so that nothing moves.
  chosen: { ...selectedLook, borderWidth: 1, padding: space.sm - 1 },
  icon: { padding: space.sm, borderRadius: space.md, backgroundColor: surfaces.control },
  texts: { flex: 1 },
  value: { fontVariant: ['tabular-nums'] },
  actions: { flexDirection: 'row', alignItems: 'center', justifyContent: 'flex-end' },
});
