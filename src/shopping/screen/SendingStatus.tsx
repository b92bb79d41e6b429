import { StyleSheet, View } from 'react-native';
import { AppText } from '@/ui/AppText';
import { Icon } from '@/ui/Icon';
import { Spinner } from '@/ui/Spinner';
import { lines, space, surfaces } from '@/ui/theme';
import type { ShoppingList } from '../list/createShoppingList';
import { noticeText } from '../list/noticeText';
import { usePicked } from '../usePicked';
import { useLasting } from './useLasting';

const ICONS = {
  noAnswer: 'cloud-sync-outline',
  awaitingSignIn: 'lock-outline',
  problem: 'alert-outline',
} as const;

/** How the ticks are getting on, in sight wherever the list is scrolled to. */
export function SendingStatus({ list }: { list: ShoppingList }) {
  const notice = usePicked(list, () => list.get().notice);
  const isLasting = useLasting(notice !== null);
  const { title, text } = notice ? noticeText(notice) : { title: '', text: '' };

  return (
    // A notice with a title is spoken where it stands in full, above the list.
    <View role="status" aria-live="polite" aria-hidden={!!title} style={styles.place}>
      {notice && isLasting && (
        <View style={styles.line}>
          {notice.kind === 'sending' ? (
            <Spinner size={14} />
          ) : (
            <Icon name={ICONS[notice.kind]} size={14} tone="warning" />
          )}
          <AppText variant="meta" tone={title ? 'warning' : 'soft'} style={styles.words}>
            {title || text}
          </AppText>
        </View>
      )}
    </View>
  );
}

const styles = StyleSheet.create({
  place: { pointerEvents: 'box-none' },
  line: {
    flexDirection: 'row',
    alignItems: 'center',
    justifyContent: 'center',
    gap: 6,
    paddingHorizontal: space.sm,
    paddingVertical: 6,
    borderTopWidth: 1,
    borderTopColor: lines.soft,
    backgroundColor: surfaces.raised,
  },
  words: { flexShrink: 1 },
});
