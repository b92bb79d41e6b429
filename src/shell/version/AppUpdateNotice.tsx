/*
 * Draws the update offer derived from a version policy result on a layer over the app. A forced
 * offer gets a dark layer with no way past it, while a soft one is a card at the bottom that goes
 * away once its id equals the dismissed one. That id lives in state and is copied to the key-value
 * store, so it also holds after a restart. Both modes share one card, and whether it is given a
 * dismiss callback decides if it can be put off.
 */
import { useEffect, useState } from 'react';
import { ScrollView, StyleSheet, View } from 'react-native';
import { errorFields, log } from '@/lib/log';
import { keyValueStore } from '@/platform/keyValueStore';
import { links } from '@/platform/links';
import { Appear } from '@/ui/Appear';
import { AppText } from '@/ui/AppText';
import { Button } from '@/ui/Button';
import { Icon } from '@/ui/Icon';
import { lines, radius, space, surfaces, TOUCH_SIZE, withOpacity } from '@/ui/theme';
import { useInsets } from '@/ui/useInsets';
import { useLargeText } from '@/ui/useLargeText';
import { useTyping } from '@/ui/useTyping';
import { vmPremiumTheme } from '@/ui/vmPremiumTheme';
import { floatingCard, LAYERS } from '../floatingCard';
import { updateOfferOf, type UpdateOffer } from './updateOffer';
import type { VersionPolicyResult } from './versionPolicy';

/**
 * Holds a single id, so putting off a newer offer overwrites the one before.
 */
const DISMISSED_KEY = 'velmo.app_update_notice.dismissed.v1';

/** A card that can be put off, or, when this build may no longer be used, a screen that covers the app. */
export function AppUpdateNotice({ result }: { result: VersionPolicyResult | null }) {
  const insets = useInsets();
  const typing = useTyping();
  const [dismissedId, dismiss] = useDismissedOffer();
  const offer = updateOfferOf(result);
  // Comes after the hooks, which must run in the same order on every render. There is no offer
  // while the result is still null, after a failed check, or when the mode is 'none'.
  if (!offer) return null;

  const edges = { paddingTop: insets.top + space.md, paddingBottom: insets.bottom + space.md };
  // Decided before the dismissed id and typing are looked at, so that neither can hide a blocking
  // update.
  if (offer.mode === 'force') {
    return (
      // Takes the focus in a browser, which would otherwise ring the card's text.
      <View tabIndex={-1} style={[styles.layer, styles.blocking, edges]}>
        <UpdateCard offer={offer} />
      </View>
    );
  }
  // Typing hides the card only for as long as it lasts; nothing is stored, so the card returns
  // afterwards.
  if (offer.id === dismissedId || typing) return null;
  return (
    <View style={[styles.layer, styles.passable, edges]}>
      <UpdateCard offer={offer} onLater={() => dismiss(offer.id)} />
    </View>
  );
}

/** The disk may fail either way: the worst that comes of it is being asked once more. */
function useDismissedOffer() {
  const [dismissedId, setDismissedId] = useState<string | null>(null);
  useEffect(() => {
    // The member may press before the disk has answered. The ?? then keeps the id just dismissed,
    // where the older stored one would bring the card back.
    keyValueStore.get(DISMISSED_KEY).then(
      (stored) => setDismissedId((justDismissed) => justDismissed ?? stored),
      () => {},
    );
  }, []);

  function dismiss(id: string) {
    // State goes first: the card leaves at once and stays away for this run even if the write
    // fails.
    setDismissedId(id);
    keyValueStore.set(DISMISSED_KEY, id).catch(() => {});
  }
  return [dismissedId, dismiss] as const;
}

/**
 * The row of buttons is left out when there is neither an address nor onLater, as with a forced
 * offer that has no url.
 */
function UpdateCard({ offer, onLater }: { offer: UpdateOffer; onLater?: () => void }) {
  const largeText = useLargeText();
  // A failed opening is logged and leaves the card as it was, so the button can be pressed again.
  const download = () =>
    links.open(offer.url).catch((error: unknown) => log.warn('open update url failed', errorFields(error)));

  // The buttons stand outside the ScrollView, so a text too tall for the screen scrolls while they
  // stay in reach. Large text drops the badge and leaves its width to the title.
  return (
    <Appear style={floatingCard}>
      <ScrollView tabIndex={0} contentContainerStyle={styles.content}>
        <View role="alert" aria-live="polite" style={styles.words}>
          <View style={styles.heading}>
            {!largeText && (
              <View style={styles.badge}>
                <Icon name="tray-arrow-down" tone="accent" size={vmPremiumTheme.components.iconLarge} />
              </View>
            )}
            <View style={styles.titles}>
              <AppText variant="subheading" role="heading">
                {offer.title}
              </AppText>
              {!!offer.version && (
                <AppText variant="small" tone="muted">
                  Версия {offer.version}
                </AppText>
              )}
            </View>
          </View>
          <AppText tone="soft" numberOfLines={3}>
            {offer.message}
          </AppText>
        </View>
      </ScrollView>
      {(!!offer.url || onLater) && (
        <View style={styles.actions}>
          {!!offer.url && (
            <Button label={offer.buttonLabel} style={styles.action} onPress={() => void download()} />
          )}
          {onLater && <Button label="Позже" variant="secondary" style={styles.action} onPress={onLater} />}
        </View>
      )}
    </Appear>
  );
}

/**
 * With box-none the soft layer takes no touches itself, so the app around the card stays usable;
 * the blocking layer lacks it and keeps touches from what lies beneath. The actions need no top
 * padding because the content above already ends with its own.
 */
const styles = StyleSheet.create({
  layer: {
    ...StyleSheet.absoluteFill,
    zIndex: LAYERS.updateNotice,
    alignItems: 'center',
    paddingHorizontal: space.md,
  },
  blocking: {
    justifyContent: 'center',
    outlineStyle: 'solid',
    outlineWidth: 0,
    backgroundColor: withOpacity(vmPremiumTheme.colors.black, 0.88),
  },
  passable: { justifyContent: 'flex-end', pointerEvents: 'box-none' },
  content: { padding: space.lg },
  words: { gap: space.md },
  heading: { flexDirection: 'row', alignItems: 'center', gap: space.md },
  badge: {
    width: TOUCH_SIZE,
    height: TOUCH_SIZE,
    alignItems: 'center',
    justifyContent: 'center',
    borderRadius: radius.control,
    borderWidth: 1,
    borderColor: lines.soft,
    backgroundColor: surfaces.selected,
  },
  titles: { flex: 1 },
  actions: { flexDirection: 'row', flexWrap: 'wrap', gap: space.sm, padding: space.lg, paddingTop: 0 },
  action: { flexGrow: 1 },
});
