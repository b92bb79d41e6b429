import { Image, StyleSheet, View } from 'react-native';
import { Icon, type IconName } from './Icon';
import { space, surfaces } from './theme';

const TILE_SIZE = 36;

const KINDS = {
  dairy: { icon: 'bowl-mix-outline', words: /творог|йогурт|кефир/i },
  fruit: { icon: 'food-apple-outline', words: /банан|яблок|фрукт/i },
  egg: { icon: 'egg-outline', words: /яйц/i },
  meat: { icon: 'food-steak', words: /кур|мяс|говяд/i },
  grain: { icon: 'grain', words: /рис|греч|овсян/i },
  dish: { icon: 'silverware-fork-knife', words: null },
  soup: { icon: 'pot-steam-outline', words: null },
} satisfies Record<string, { icon: IconName; words: RegExp | null }>;

export const foodIconName = (name: string): IconName =>
  Object.values(KINDS).find(({ words }) => words?.test(name))?.icon ?? 'cube-outline';

interface FoodIconProps {
  /** Tells the kind, unless that is given. */
  name?: string;
  kind?: keyof typeof KINDS;
  imageUri?: string;
}

/** A food's photo or, as most have none, the sign of its kind. */
export function FoodIcon({ name = '', kind, imageUri }: FoodIconProps) {
  return (
    <View aria-hidden style={styles.tile}>
      {imageUri ? (
        <Image source={{ uri: imageUri }} style={StyleSheet.absoluteFill} />
      ) : (
        <Icon name={kind ? KINDS[kind].icon : foodIconName(name)} tone="accent" />
      )}
    </View>
  );
}

const styles = StyleSheet.create({
  tile: {
    width: TILE_SIZE,
    height: TILE_SIZE,
    alignItems: 'center',
    justifyContent: 'center',
    overflow: 'hidden',
    borderRadius: space.md,
    backgroundColor: surfaces.selected,
  },
});
