/*
 * Lays the profile out as an overview screen with a side panel over it, and offers the save button
 * in both. The contents of all panels come at once as children, and a context tells each of them
 * which one is shown, so switching panels mounts nothing new. While a panel is open, the overview
 * behind it is held still. `panel` says whether the side panel is open, and `shown` says what
 * stands in it.
 */
import { createContext, memo, type ReactNode, type Ref, use, useDeferredValue } from 'react';
import { type ScrollView, StyleSheet, View } from 'react-native';
import { AppText } from '@/ui/AppText';
import { Body } from '@/ui/Body';
import { BodyScannerVisibility } from '@/ui/bodyMap/useBodyScanner';
import { Button } from '@/ui/Button';
import { goBack } from '@/ui/goBack';
import { BehindPanel, ProfileSidePanel } from '@/ui/ProfileSidePanel';
import type { Refresh } from '@/ui/PullToRefresh';
import { RefreshFailureLine } from '@/ui/RefreshFailure';
import { Screen } from '@/ui/Screen';
import { space, TOUCH_SIZE } from '@/ui/theme';
import { useClosingPanel } from '@/ui/useClosingPanel';
import { useLargeText } from '@/ui/useLargeText';
import { useTyping } from '@/ui/useTyping';
import { Badge } from './Badge';
import { type PanelId, panelTitles } from './panelTitles';
import { ProfileOverview } from './ProfileOverview';
import type { ProfileSummary } from './summary';

/**
 * Each content compares its own id with this value, so null hides them all.
 */
const ShownPanel = createContext<PanelId | null>(null);
/** What leaves the footer for the end of the content when large text needs the room. */
const PanelEnd = createContext<ReactNode>(null);

/** Catches up when the panel closes, so that a key typed there doesn't redraw what nobody sees. */
const HeldWhileCovered = memo(
  function HeldWhileCovered({ children }: { covered: boolean; children: ReactNode }) {
    // Memo takes true for "the props are equal", so `next.covered` alone decides. The render that
    // covers the overview is already skipped, and the one that uncovers it brings the newest
    // children.
    return children;
  },
  (_, next) => next.covered,
);

/**
 * Also used by the loading screen of the tab, so both back buttons leave in the same way.
 */
export const leaveProfile = () => goBack('/(tabs)');

interface SurfaceProps {
  summary: ProfileSummary;
  panel: PanelId | null;
  /** Null closes the panel. */
  onOpen: (id: PanelId | null) => void;
  refresh: Refresh;
  /** The last refresh did not reach the service. */
  outdated: boolean;
  saved: boolean;
  saving: boolean;
  onSave: () => void;
  /** One `ProfilePanelContent` for each panel. */
  children: ReactNode;
}

export function ProfileSurface({
  summary,
  panel,
  onOpen,
  refresh,
  outdated,
  saved,
  saving,
  onSave,
  children,
}: SurfaceProps) {
  // The title, the footer and the content go by `shown`, not by `panel`, which is null from the
  // moment closing begins. Going by `panel`, they would change while the side panel is still on
  // its way out.
  const { shown, onClosed } = useClosingPanel(panel);
  const largeText = useLargeText();
  const typing = useTyping();
  // The overview doesn't wait for eight hidden panels.
  const hasPanels = useDeferredValue(true, false);
  const { loggedIn } = summary;
  const close = () => onOpen(null);
  // The account panel gets neither the save button nor the line about the draft. With nothing
  // shown this is true as well.
  const holdsForm = shown !== 'account';

  // One element for two places. The overview shows it only while there is something to save; in a
  // panel it stays and also tells that everything is saved.
  const saveButton = <SaveButton loggedIn={loggedIn} saved={saved} saving={saving} onSave={onSave} />;
  const wayBack = (
    <View>
      <Button variant="quiet" label="К обзору профиля" onPress={close} />
      {holdsForm && !saved && (
        <AppText variant="meta" tone="muted" centered>
          Изменения в черновике. Нажмите «Сохранить профиль», когда всё готово.
        </AppText>
      )}
    </View>
  );
  // Large text or typing takes the way back out of the footer. With large text it moves to the end
  // of the content; while typing at the usual size it isn't shown at all. The account panel, which
  // has no save button, then has no footer.
  const hasRoom = !largeText && !typing;

  return (
    <>
      <BehindPanel covered={panel !== null}>
        <HeldWhileCovered covered={panel !== null}>
          <Screen
            title="Профиль"
            onBack={leaveProfile}
            action={
              <View style={styles.badge}>
                <Badge text={loggedIn ? '✓ Почта' : 'Гость'} good={loggedIn} />
              </View>
            }
            refresh={refresh}
            footer={
              (outdated || !saved) && (
                <>
                  {outdated && (
                    <RefreshFailureLine onRetry={refresh.onRefresh} retrying={refresh.refreshing} />
                  )}
                  {!saved && saveButton}
                </>
              )
            }
          >
            <ProfileOverview summary={summary} saved={saved} onOpen={onOpen} />
          </Screen>
        </HeldWhileCovered>
      </BehindPanel>
      <ProfileSidePanel
        keepMounted
        scroll={false}
        open={panel !== null}
        title={shown ? panelTitles[shown] : 'Профиль'}
        onClose={close}
        onClosed={onClosed}
        footer={
          (holdsForm || hasRoom) && (
            <View>
              {holdsForm && saveButton}
              {hasRoom && wayBack}
            </View>
          )
        }
      >
        <ShownPanel value={shown}>
          <PanelEnd value={largeText && wayBack}>{hasPanels && children}</PanelEnd>
        </ShownPanel>
      </ProfileSidePanel>
    </>
  );
}

function SaveButton({
  loggedIn,
  saved,
  saving,
  onSave,
}: Pick<SurfaceProps, 'saved' | 'saving' | 'onSave'> & { loggedIn: boolean }) {
  // Asked before `saved`, so a running save shows as busy whatever `saved` says. This button has
  // no `onPress`, so it can't start a second save.
  if (saving) return <Button label="Сохраняем…" variant="secondary" busy />;
  if (!saved) return <Button label="Сохранить профиль" onPress={onSave} />;
  return (
    <Button
      label={loggedIn ? '✓ Профиль сохранён' : 'Настройки без изменений'}
      variant="secondary"
      disabled
    />
  );
}

interface ContentProps {
  id: PanelId;
  scrollRef?: Ref<ScrollView>;
  children: ReactNode;
}

/** Hidden, never unmounted: what is unfolded in it and how far it is scrolled last between openings. */
export function ProfilePanelContent({ id, scrollRef, children }: ContentProps) {
  const isShown = use(ShownPanel) === id;
  // A hidden panel is still mounted and would otherwise take over the visibility of its
  // surroundings. Narrowed by `isShown`, the scanner counts as visible only in the panel that is
  // shown, and only if the surroundings are visible too.
  const isOpen = use(BodyScannerVisibility);
  // Placed below only in the shown panel, or each mounted content would hold its own copy of the
  // way back.
  const end = use(PanelEnd);
  return (
    <View style={isShown ? styles.shown : styles.hidden}>
      <BodyScannerVisibility value={isShown && isOpen}>
        <Body bottomInset={0} scrollRef={scrollRef}>
          {children}
          {isShown && end}
        </Body>
      </BodyScannerVisibility>
    </View>
  );
}

/**
 * `hidden` takes a panel out of the layout, so that the shown one with `flex: 1` has the whole
 * height to itself.
 */
const styles = StyleSheet.create({
  badge: { justifyContent: 'center', minHeight: TOUCH_SIZE, paddingHorizontal: space.md },
  shown: { flex: 1 },
  hidden: { display: 'none' },
});
