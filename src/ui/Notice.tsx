import { StyleSheet, View } from 'react-native';
import { AppText } from './AppText';
import { Button } from './Button';
import { Icon, type IconName } from './Icon';
import { Spinner } from './Spinner';
import { useTextScale } from './textScale';
import { radius, space, surfaces, type Tone } from './theme';

const KINDS = {
  info: { icon: 'information-outline', tone: 'accent', fill: surfaces.control },
  busy: { icon: null, tone: 'accent', fill: surfaces.control },
  success: { icon: 'check-circle-outline', tone: 'success', fill: surfaces.success },
  warning: { icon: 'alert-outline', tone: 'warning', fill: surfaces.warning },
  error: { icon: 'alert-circle-outline', tone: 'danger', fill: surfaces.danger },
} satisfies Record<string, { icon: IconName | null; tone: Tone; fill: string }>;

interface NoticeProps {
  kind?: keyof typeof KINDS;
  title?: string;
  text: string;
  icon?: IconName;
  action?: { label: string; onPress: () => void; busy?: boolean };
}

/** A line in the flow of a screen that says what happened and leaves the rest usable. Spoken when it appears. */
export function Notice({ kind = 'info', title, text, icon, action }: NoticeProps) {
  const { tone, fill, icon: usualIcon } = KINDS[kind];
  const name = icon ?? usualIcon;
  const firstLineHeight = 20 * useTextScale();
  return (
    <View style={[styles.notice, { backgroundColor: fill }]}>
      <View style={[styles.mark, { height: firstLineHeight }]}>
        {name ? <Icon name={name} tone={tone} /> : <Spinner />}
      </View>
      <View style={styles.content}>
        <View role={kind === 'error' ? 'alert' : 'status'} aria-live="polite">
          {!!title && <AppText variant="smallStrong">{title}</AppText>}
          <AppText variant="small" tone="soft">
            {text}
          </AppText>
        </View>
        {action && <Button variant="secondary" compact {...action} />}
      </View>
    </View>
  );
}

const styles = StyleSheet.create({
  notice: { flexDirection: 'row', gap: space.md, padding: space.md, borderRadius: radius.control },
  mark: { justifyContent: 'center' },
  content: { flex: 1, gap: space.sm },
});
