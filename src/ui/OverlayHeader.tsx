/*
 * Puts a title, with an optional eyebrow above it, beside a close button that calls `onClose`. The
 * text size decides whether the eyebrow is drawn or only given as the title's hint.
 */
import type { Ref } from 'react';
import { StyleSheet, View } from 'react-native';
import { AppText } from './AppText';
import { IconButton } from './IconButton';
import { space } from './theme';
import { useLargeText } from './useLargeText';

export interface OverlayHeaderProps {
  title: string;
  /** A small line in capitals above the title. With large text it is only spoken, to leave the content its room. */
  eyebrow?: string;
  closeLabel?: string;
  /**
   * Reaches the close button itself, so an owner can move the focus there on opening.
   */
  closeRef?: Ref<View>;
  closeDisabled?: boolean;
  onClose: () => void;
}

export function OverlayHeader({
  title,
  eyebrow,
  closeLabel = 'Закрыть',
  closeRef,
  closeDisabled,
  onClose,
}: OverlayHeaderProps) {
  // The eyebrow is either drawn or passed as a hint, not both, so that a screen reader doesn't
  // meet it twice.
  const isEyebrowShown = !useLargeText();
  return (
    <View style={styles.header}>
      <View style={styles.titles}>
        {!!eyebrow && isEyebrowShown && (
          <AppText variant="eyebrow" tone="accentSoft">
            {eyebrow}
          </AppText>
        )}
        <AppText variant="heading" role="heading" accessibilityHint={isEyebrowShown ? undefined : eyebrow}>
          {title}
        </AppText>
      </View>
      <IconButton ref={closeRef} icon="close" label={closeLabel} disabled={closeDisabled} onPress={onClose} />
    </View>
  );
}

const styles = StyleSheet.create({
  header: { flexDirection: 'row', paddingLeft: space.lg, paddingRight: space.xs, paddingBottom: space.xs },
  titles: { flex: 1, justifyContent: 'center', gap: space.xxs },
});
