/*
 * Lays out a mark, a message and up to two quiet buttons in a tinted box. The kind picks the icon,
 * tone and fill together, and also the role under which the words are announced. The row wraps: a
 * button stays beside the message while there is room and otherwise drops beneath it.
 */
import { StyleSheet, View } from 'react-native';
import { AppText } from './AppText';
import { Button } from './Button';
import { Icon, type IconName } from './Icon';
import { Spinner } from './Spinner';
import { useTextScale } from './textScale';
import { radius, space, surfaces, type Tone } from './theme';
import { useLargeText } from './useLargeText';

/**
 * A null icon stands for the spinner. `satisfies` checks the entries yet keeps the keys, so `kind`
 * accepts just these names.
 */
const KINDS = {
  info: { icon: 'information-outline', tone: 'accent', fill: surfaces.control },
  busy: { icon: null, tone: 'accent', fill: surfaces.control },
  success: { icon: 'check-circle-outline', tone: 'success', fill: surfaces.success },
  warning: { icon: 'alert-outline', tone: 'warning', fill: surfaces.warning },
  error: { icon: 'alert-circle-outline', tone: 'danger', fill: surfaces.danger },
} satisfies Record<string, { icon: IconName | null; tone: Tone; fill: string }>;

type NoticeAction = { label: string; onPress: () => void; busy?: boolean };

interface NoticeProps {
  kind?: keyof typeof KINDS;
  title?: string;
  text: string;
  /**
   * Takes the place of the kind's own icon, and of the spinner when the kind is `busy`.
   */
  icon?: IconName;
  action?: NoticeAction;
  /** With it, both actions stand under the message. */
  secondAction?: NoticeAction;
}

/** A line in the flow of a screen that says what happened and leaves the rest usable. Spoken when it appears. */
export function Notice({ kind = 'info', title, text, icon, action, secondAction }: NoticeProps) {
  const { tone, fill, icon: usualIcon } = KINDS[kind];
  const name = icon ?? usualIcon;
  // The mark is centred in a box as high as the first line, 30 points at a scale of 1.5, so it
  // stays beside that line when the text runs on.
  const firstLineHeight = 20 * useTextScale();
  // The hook stands first so that it runs on every render, with or without an action. Without an
  // action the message must not get `wholeLine`, which would take away its bottom padding.
  const isActionBelow = useLargeText() && !!action;
  return (
    <View style={[styles.notice, { backgroundColor: fill }]}>
      <View style={[styles.message, (secondAction || isActionBelow) && styles.wholeLine]}>
        <View style={[styles.mark, { height: firstLineHeight }]}>
          {name ? <Icon name={name} tone={tone} /> : <Spinner />}
        </View>

        <View role={kind === 'error' ? 'alert' : 'status'} aria-live="polite" style={styles.words}>
          {!!title && <AppText variant="smallStrong">{title}</AppText>}
          <AppText variant="small" tone="soft">
            {text}
          </AppText>
        </View>
      </View>
      {action && <Button variant="quiet" compact style={styles.action} {...action} />}
      {secondAction && <Button variant="quiet" compact style={styles.action} {...secondAction} />}
    </View>
  );
}

const styles = StyleSheet.create({
  notice: {
    flexDirection: 'row',
    flexWrap: 'wrap',
    justifyContent: 'flex-end',
    borderRadius: radius.control,
  },
  mark: { justifyContent: 'center' },
  words: { flex: 1 },
  // The action stands beside a message that keeps this much room, else under it.
  message: { flexGrow: 1, flexBasis: 220, flexDirection: 'row', gap: space.md, padding: space.md },
  wholeLine: { flexBasis: '100%', paddingBottom: 0 },
  action: { alignSelf: 'center' },
});
