/*
 * Draws the one notice that the banner store holds as a card above the open screen, and the sheet
 * with its full text. The store does the polling and decides what is shown; this component starts
 * it on mounting, stops it on unmounting and passes taps back. A service notice opens in the
 * sheet, whose confirmation hides the card, while the phone's own prompt leads straight to its
 * target.
 */
import { router, type Href } from 'expo-router';
import { useEffect, useState, useSyncExternalStore } from 'react';
import { StyleSheet, View } from 'react-native';
import { actionLabelOf, actionTarget, titleOf, type Announcement } from '@/lib/announcements/announcement';
import { links } from '@/platform/links';
import { AnnouncementDetail } from '@/ui/AnnouncementDetail';
import { Appear } from '@/ui/Appear';
import { AppText } from '@/ui/AppText';
import { Icon } from '@/ui/Icon';
import { IconButton } from '@/ui/IconButton';
import { Tappable } from '@/ui/Tappable';
import { space } from '@/ui/theme';
import { useInsets } from '@/ui/useInsets';
import { useLargeText } from '@/ui/useLargeText';
import { useTyping } from '@/ui/useTyping';
import { floatingCard, LAYERS } from '../floatingCard';
import { isLocalNotice } from './measurementPrompt';
import { createNoticeBanner } from './noticeBanner';

export function InAppNotificationBanner() {
  // The function itself is passed, so React calls it once per mount. A new store at each render
  // would lose the notice and the poll's state.
  const [banner] = useState(createNoticeBanner);
  const { userId, notice, opened } = useSyncExternalStore(banner.subscribe, banner.get);
  // Typing only keeps the card from being drawn. The store keeps the notice, so it is back without
  // a new request once the keyboard closes.
  const typing = useTyping();
  useEffect(() => banner.start(), [banner]);

  function openNotice(shown: Announcement) {
    // The prompt has no sheet: a tap opens its form and also puts it away.
    if (!isLocalNotice(shown)) return banner.open();
    openAction(shown);
    void banner.dismiss();
  }

  return (
    <>
      {notice && !typing && (
        <NoticeCard
          notice={notice}
          onOpen={() => openNotice(notice)}
          onDismiss={() => void banner.dismiss()}
        />
      )}
      <AnnouncementDetail item={opened} userId={userId} onClose={banner.close} onConfirmed={banner.hide} />
    </>
  );
}

function openAction(notice: Announcement) {
  const target = actionTarget(notice);
  // A web address leaves the app, and a failure to open it is ignored. Other targets are routes; a
  // notice without a target leads to the list of notices.
  if (target === 'web') links.open(notice.action_url).catch(() => {});
  else router.push((target ? notice.action_url : '/membership/notifications') as Href);
}

interface NoticeCardProps {
  notice: Announcement;
  onOpen: () => void;
  onDismiss: () => void;
}

function NoticeCard({ notice, onOpen, onDismiss }: NoticeCardProps) {
  const insets = useInsets();
  // Enlarged text is never shortened, and a whole message would fill the screen. It is one tap away.
  const largeText = useLargeText();

  return (
    <View aria-live="polite" style={[styles.layer, { top: insets.top + space.sm }]}>
      <Appear style={[floatingCard, styles.card]}>
        <Tappable style={styles.body} onPress={onOpen}>
          {!largeText && <Icon name="bell-outline" tone="accent" />}
          <View style={styles.words}>
            <AppText variant="bodyStrong" numberOfLines={1}>
              {titleOf(notice)}
            </AppText>
            {!!notice.message && !largeText && (
              <AppText variant="small" tone="soft" numberOfLines={2}>
                {notice.message}
              </AppText>
            )}
            <AppText variant="smallStrong" tone="accent">
              {actionLabelOf(notice)}
            </AppText>
          </View>
        </Tappable>
        <IconButton icon="close" label="Скрыть уведомление" tone="muted" onPress={onDismiss} />
      </Appear>
    </View>
  );
}

/**
 * The layer spans the width between its margins, but the card stops at 520. With "box-none" the
 * layer takes no touches itself, so the screen beside the card stays usable.
 */
const styles = StyleSheet.create({
  layer: {
    position: 'absolute',
    left: space.md,
    right: space.md,
    zIndex: LAYERS.noticeBanner,
    alignItems: 'center',
    pointerEvents: 'box-none',
  },
  card: { flexDirection: 'row' },
  body: { flex: 1, flexDirection: 'row', gap: space.md, paddingLeft: space.lg, paddingVertical: space.md },
  words: { flex: 1, gap: space.xs },
});
