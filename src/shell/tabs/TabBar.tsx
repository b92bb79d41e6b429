/*
 * Draws the tab buttons and the menu button, and turns their presses into navigation. The menu is
 * a module of its own, rendered once it has loaded. A touch on the menu button marks the menu as
 * expected and the press toggles it; choosing an entry closes it and clears old menu pages before
 * the new one opens. The selected tab follows the navigation state, but it is lit only while the
 * menu is closed.
 */
import type { BottomTabBarProps } from 'expo-router/js-tabs';
import { useRef, useState } from 'react';
import { StyleSheet, View } from 'react-native';
import { randomDigits } from '@/lib/random';
import { ENTER_MS } from '@/ui/motion';
import { moveFocus } from '@/ui/moveFocus';
import { lines, radius, space, surfaces } from '@/ui/theme';
import { useLargeText } from '@/ui/useLargeText';
import { useLasting } from '@/ui/useLasting';
import { useLoadedLater } from '@/ui/useLoadedLater';
import { TabButton } from './TabButton';
import { useTabBarSize } from './useTabBarSize';

const TABS = [
  {
    route: 'index',
    title: 'Сегодня',
    icons: { name: 'calendar-today-outline', focusedName: 'calendar-today' },
  },
  { route: 'supply', title: 'Снабжение', icons: { name: 'cube-outline', focusedName: 'cube' } },
  { route: 'plan', title: 'План', icons: { name: 'dumbbell', focusedName: 'dumbbell' } },
  { route: 'progress', title: 'Прогресс', icons: { name: 'chart-box-outline', focusedName: 'chart-box' } },
] as const;

const loadMenu = () => import('./QuickMenu');

/** The bar and its menu. The menu's state lives here, so that opening it redraws no screen. */
export function TabBar({ state, navigation }: Pick<BottomTabBarProps, 'state' | 'navigation'>) {
  const [menuOpen, setMenuOpen] = useState(false);
  const [fingerOnMenu, setFingerOnMenu] = useState(false);
  const menu = useLoadedLater(loadMenu).loaded;
  const isMenuSettled = useLasting(menuOpen, ENTER_MS);
  const menuButton = useRef<View>(null);
  const largeText = useLargeText();
  const size = useTabBarSize();
  const current = state.routes[state.index]?.name;

  // The event is emitted on each press, even when no navigation follows: pressing `index` or
  // `progress` while it is current meets neither condition below.
  function pressTab(name: (typeof TABS)[number]['route']) {
    setMenuOpen(false);
    const target = state.routes.find((route) => route.name === name)?.key;
    navigation.emit({ type: 'tabPress', target, canPreventDefault: true });
    // Supply always opens at its catalogue. Plan keeps its place, a workout for one, until it is pressed again.
    const toFirstScreen = name === 'supply' || (name === 'plan' && current === 'plan');
    // `pop` goes back to an index screen already in the tab's stack instead of adding a second
    // one.
    if (toFirstScreen) navigation.navigate(name, { screen: 'index', pop: true });
    else if (name !== current) navigation.navigate(name, undefined, { merge: true });
  }

  // A press is dropped while `menuOpen` differs from its lasting value. The finger flag is cleared
  // in either case, or the menu would stay mounted after closing.
  function toggleMenu() {
    // Until the menu has come, a second tap belongs to the first.
    if (menuOpen === isMenuSettled) setMenuOpen(!menuOpen);
    setFingerOnMenu(false);
  }

  // The focus was inside the menu, which is going away, so it returns to the button that opened
  // it.
  function dismissMenu() {
    setMenuOpen(false);
    moveFocus(menuButton.current);
  }

  // While `more` is the current tab its pages are in use, so they are left alone.
  function leaveMenu() {
    setMenuOpen(false);
    if (current !== 'more') navigation.reset(withoutMenuPages(state));
  }

  return (
    <>
      {menu && (
        <menu.QuickMenu
          open={menuOpen}
          expected={fingerOnMenu}
          bottom={size.height}
          onChoose={leaveMenu}
          onClose={dismissMenu}
        />
      )}
      <View role="navigation" style={[styles.bar, size]}>
        <View role="tablist" style={[styles.tabs, !largeText && styles.even]}>
          {TABS.map(({ route, title, icons }) => (
            <TabButton
              key={route}
              role="tab"
              title={title}
              icons={icons}
              focused={route === current && !menuOpen}
              aria-selected={route === current}
              onPress={() => pressTab(route)}
            />
          ))}
        </View>
        <TabButton
          ref={menuButton}
          title="Меню"
          icons={{ name: 'view-grid-outline', focusedName: 'view-grid' }}
          focused={menuOpen || current === 'more'}
          aria-expanded={menuOpen}
          onTouchStart={() => setFingerOnMenu(true)}
          onPress={toggleMenu}
        />
      </View>
    </>
  );
}

/** Pages left over from an earlier visit would otherwise stand between the new one and the way back. */
function withoutMenuPages(state: BottomTabBarProps['state']): BottomTabBarProps['state'] {
  // A `more` route with neither parameters nor nested state has nothing to forget, and the same
  // state comes back. Otherwise a new key makes the navigator mount the route afresh, and the old
  // key leaves the history because it no longer names a route.
  const used = state.routes.find(({ name }) => name === 'more');
  if (!used?.params && !used?.state) return state;
  return {
    ...state,
    routes: state.routes.map((route) =>
      route === used ? { name: 'more', key: `more-${randomDigits(8, 36)}` } : route,
    ),
    history: state.history.filter(({ key }) => key !== used.key),
  };
}

/**
 * The tab list grows by 4 and the menu button by 1, both from a basis of 0. Of 400 free points the
 * list gets 320, or 80 for each tab, and the menu button 80. Large text drops the zero basis, so
 * longer titles get more room.
 */
const styles = StyleSheet.create({
  bar: {
    flexDirection: 'row',
    paddingHorizontal: space.xs,
    backgroundColor: surfaces.raised,
    borderTopLeftRadius: radius.nav,
    borderTopRightRadius: radius.nav,
    boxShadow: `0 -1px 0 ${lines.soft}`,
  },
  tabs: { flexGrow: TABS.length, flexDirection: 'row' },
  even: { flexBasis: 0 },
});
