/*
 * Draws one button of the tab bar: an icon in a pill with a title beneath. `focused` decides the
 * colour, the icon and the lit pill together, while the other props, such as the role and the
 * press handlers, go on to `Tappable`.
 */
import { StyleSheet, Text, View } from 'react-native';
import { Icon, type IconName } from '@/ui/Icon';
import { Tappable, type TappableProps } from '@/ui/Tappable';
import { useScaledText } from '@/ui/textScale';
import { radius, space, surfaces, withOpacity } from '@/ui/theme';
import { useLargeText } from '@/ui/useLargeText';
import { vmPremiumTheme } from '@/ui/vmPremiumTheme';

const ACTIVE = vmPremiumTheme.semantic.active;
const INACTIVE = withOpacity(vmPremiumTheme.colors.silver, 0.76);
/** Any larger, and five titles no longer fit side by side on a narrow phone. */
const MAX_TITLE_SCALE = 1.35;

interface TabIcons {
  name: IconName;
  focusedName: IconName;
}

interface TabButtonProps extends Omit<TappableProps, 'children'> {
  title: string;
  icons: TabIcons;
  focused: boolean;
}

/**
 * `press` is spread last, so a caller that passes `style` replaces the button's own layout.
 */
export function TabButton({ title, icons, focused, ...press }: TabButtonProps) {
  const largeText = useLargeText();
  const color = focused ? ACTIVE : INACTIVE;
  // The same cap goes to the hook and to the `Text` below. A factor of 1.35 takes an 11-point
  // title to 14.85.
  const titleStyle = useScaledText([styles.title, { color }], MAX_TITLE_SCALE);
  return (
    <Tappable style={[styles.button, !largeText && styles.even]} pressedStyle={styles.pressed} {...press}>
      <View style={[styles.pill, focused && styles.lit]}>
        <PremiumTabIcon {...icons} color={color} focused={focused} />
      </View>
      <Text maxFontSizeMultiplier={MAX_TITLE_SCALE} style={titleStyle}>
        {title}
      </Text>
    </Tappable>
  );
}

function PremiumTabIcon({
  name,
  focusedName,
  color,
  focused,
}: TabIcons & { color: string; focused: boolean }) {
  return <Icon name={focused ? focusedName : name} size={22} color={color} />;
}

/**
 * The pill has a fixed size, so lighting it or swapping the icon moves nothing around it.
 */
const styles = StyleSheet.create({
  button: { flexGrow: 1, alignItems: 'center', gap: space.xxs, borderRadius: radius.row },
  even: { flexBasis: 0 },
  pressed: { backgroundColor: surfaces.control },
  pill: { width: 52, height: 32, alignItems: 'center', justifyContent: 'center', borderRadius: radius.pill },
  lit: { backgroundColor: withOpacity(ACTIVE, 0.12) },
  title: { fontSize: 11, lineHeight: 15, fontWeight: '600' },
});
