import { StyleSheet, View } from 'react-native';
import { AppText } from './AppText';
import { Icon } from './Icon';
import { Notice } from './Notice';
import { Spinner } from './Spinner';
import { Tappable } from './Tappable';
import { radius, space, surfaces } from './theme';
import { useLargeText } from './useLargeText';

const TITLE = 'Не удалось обновить данные';
const RETRY = 'Обновить';

interface Retry {
  onRetry: () => void;
  retrying?: boolean;
}

/** Says that what is shown is stored data whose refresh failed. With nothing to show, use `LoadFailure`. */
export function RefreshFailure({ text, onRetry, retrying }: Retry & { text: string }) {
  const action = { label: RETRY, busy: retrying, onPress: () => onRetry() };
  return <Notice kind="warning" title={TITLE} text={text} action={action} />;
}

interface LineProps extends Retry {
  text?: string;
  /** A second line; with large text the only one. */
  detail?: string;
}

/**
 * The same in one line, all of which retries. In a screen's footer it comes and goes without moving the content.
 * With large text it shows the usual short words, and `text` is only spoken.
 */
export function RefreshFailureLine({ text = TITLE, detail, onRetry, retrying }: LineProps) {
  const largeText = useLargeText();
  return (
    <View role="alert" aria-live="polite">
      <Tappable
        aria-label={[text, detail, RETRY].filter(Boolean).join(' ')}
        aria-busy={retrying}
        disabled={retrying}
        style={styles.line}
        onPress={() => onRetry()}
      >
        {!largeText && <Icon name="alert-outline" tone="warning" />}
        <View style={styles.words}>
          <AppText variant="meta" tone="soft">
            {largeText ? detail || TITLE : text}
          </AppText>
          {!largeText && !!detail && (
            <AppText variant="meta" tone="muted">
              {detail}
            </AppText>
          )}
        </View>
        {retrying ? <Spinner /> : <Icon name="refresh" tone="warning" />}
      </Tappable>
    </View>
  );
}

const styles = StyleSheet.create({
  line: {
    flexDirection: 'row',
    alignItems: 'center',
    gap: space.md,
    paddingHorizontal: space.md,
    paddingVertical: space.xs,
    borderRadius: radius.control,
    backgroundColor: surfaces.warning,
    opacity: 1,
  },
  words: { flex: 1 },
});
