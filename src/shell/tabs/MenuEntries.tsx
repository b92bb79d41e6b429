/*
 * Draws the menu's entries in three groups, picked from one list by priority: quiet tiles and
 * secondary rows scroll, while the primary group is pinned beneath them. One component renders
 * every entry, and the priority picks its colours, frame and layout. A press hands the whole
 * action to the caller, which decides how to open it. With enlarged text the tiles stack and the
 * leading icons go, which leaves the width to the words.
 */
import { ScrollView, StyleSheet, View } from 'react-native';
import { AppText } from '@/ui/AppText';
import { Icon } from '@/ui/Icon';
import { Tappable } from '@/ui/Tappable';
import { lines, radius, space, surfaces, type Tone, tones, withOpacity } from '@/ui/theme';
import { useLargeText } from '@/ui/useLargeText';
import { GAME_LINK, type MemberMenuAction, MENU_ACTIONS } from './menuActions';

type Priority = MemberMenuAction['priority'];
type Choosing = { onChoose: (action: MemberMenuAction) => void };

/**
 * The `Record` type makes the compiler demand a row here for each new priority. The primary entry
 * lies on the accent colour, hence its `onAccent` tones.
 */
const TONES: Record<Priority, { icon: Tone; title: Tone; detail: Tone }> = {
  quiet: { icon: 'soft', title: 'text', detail: 'muted' },
  secondary: { icon: 'accent', title: 'text', detail: 'muted' },
  primary: { icon: 'onAccent', title: 'onAccent', detail: 'onAccent' },
};

/** The more an entry matters, the nearer it is to the thumb. The first in rank never scrolls away. */
export function MenuEntries({ onChoose }: Choosing) {
  const largeText = useLargeText();
  // Within a group the entries keep the order of `MENU_ACTIONS`. The route is the React key, so
  // two actions of one priority must not share a route.
  const entries = (priority: Priority) =>
    MENU_ACTIONS.filter((action) => action.priority === priority).map((action) => (
      <MenuEntry key={action.route} action={action} onChoose={onChoose} />
    ));

  return (
    <>
      <ScrollView contentContainerStyle={styles.scrolling}>
        <View style={[styles.tiles, !largeText && styles.sideBySide]}>{entries('quiet')}</View>
        <View>{entries('secondary')}</View>
      </ScrollView>
      <View style={styles.pinned}>{entries('primary')}</View>
    </>
  );
}

function MenuEntry({ action, onChoose }: Choosing & { action: MemberMenuAction }) {
  const { title, subtitle, icon, route, priority } = action;
  // Enlarged, the longest words need the whole width.
  const largeText = useLargeText();
  const tone = TONES[priority];
  // A tile has a smaller title, a subtitle cut to one line, and neither frame nor chevron, because
  // at normal text size the tiles share one row.
  const isTile = priority === 'quiet';

  return (
    <Tappable
      role={route === GAME_LINK ? 'link' : 'button'}
      style={[styles.entry, styles[priority], isTile && !largeText && styles.half]}
      pressedStyle={priority === 'primary' ? styles.primaryPressed : styles.pressed}
      onPress={() => onChoose(action)}
    >
      {!largeText && (
        <View style={!isTile && [styles.frame, priority === 'primary' && styles.primaryFrame]}>
          <Icon name={icon} tone={tone.icon} size={22} />
        </View>
      )}
      <View style={styles.words}>
        <AppText variant={isTile ? 'smallStrong' : 'bodyStrong'} tone={tone.title}>
          {title}
        </AppText>
        <AppText variant="meta" tone={tone.detail} numberOfLines={isTile ? 1 : undefined}>
          {subtitle}
        </AppText>
      </View>
      {!isTile && <Icon name="chevron-right" tone={tone.detail} />}
    </Tappable>
  );
}

/**
 * `styles[priority]` finds `quiet`, `secondary` and `primary` by name, so these keys must match
 * the priorities. It follows `entry` in the style array, which lets the gap of `quiet` replace the
 * general one. The negative margin of `secondary` equals its padding: the contents stay in line
 * with the tiles' edges, while the pressed background reaches beyond them.
 */
const styles = StyleSheet.create({
  scrolling: { gap: space.sm, paddingHorizontal: space.lg, paddingTop: space.xs },
  pinned: { padding: space.lg, paddingTop: space.sm, borderTopWidth: 1, borderTopColor: lines.soft },
  tiles: { gap: space.sm },
  sideBySide: { flexDirection: 'row' },
  half: { flex: 1 },
  entry: { flexDirection: 'row', alignItems: 'center', gap: space.md, borderRadius: radius.row },
  quiet: { padding: space.md, gap: space.sm, backgroundColor: surfaces.control },
  secondary: { marginHorizontal: -space.sm, padding: space.sm },
  primary: { padding: space.md, backgroundColor: tones.accent },
  pressed: { backgroundColor: surfaces.selected },
  primaryPressed: { backgroundColor: tones.accentSoft },
  frame: { padding: space.sm, borderRadius: space.md, borderWidth: 1, borderColor: lines.soft },
  primaryFrame: { borderColor: withOpacity(tones.onAccent, 0.2) },
  words: { flex: 1 },
});
