/*
 * Picks a sign for a food from its Russian name and draws it in a small tile, unless there is a
 * photo. The table of kinds is searched twice, first by `words` and then by `otherWords`, and
 * within each pass the first match wins. So both the column a pattern stands in and the order of
 * the kinds decide the result.
 */
import { Image, StyleSheet, View } from 'react-native';
import { Icon, type IconName } from './Icon';
import { space, surfaces } from './theme';

const TILE_SIZE = 36;

interface Kind {
  icon: IconName;
  /** What a name is searched for first, so that «Овсянка на молоке» is a grain. */
  words?: RegExp;
  /**
   * Tried only after no kind's `words` matched, so a word here loses to any of those wherever it
   * stands in the name.
   */
  otherWords: RegExp;
}

/**
 * Order matters within a pass: «Лимонад» also contains the fruit «лимон», but the cup stands
 * first. Short words are fenced with `(^| )` and `( |$)` because `\b` doesn't know Cyrillic
 * letters; unfenced, «сок» would be found in «кусок». No pattern has the `g` flag, which would
 * make `test` remember its place between names.
 */
const KINDS: Kind[] = [
  {
    icon: 'cup-outline',
    otherWords: /(^| )(чай|сок|морс|квас|вода)( |$)|кофе|какао|компот|лимонад|напиток/i,
  },
  {
    icon: 'bowl-mix-outline',
    words: /творог|йогурт|кефир/i,
    otherWords:
      /молок|сметан|сливк|сливоч|ряженк|простокваш|(^| )сыр( |$)|(^| )сырок|рикотт|пармезан|айран|брынз|моцарелл/i,
  },
  {
    icon: 'food-apple-outline',
    words: /банан|яблок|фрукт/i,
    otherWords:
      /груш|апельсин|мандарин|лимон|киви|персик|абрикос|кураг|слива|чернослив|виноград|изюм|финик|хурм|гранат|ананас|манго|арбуз|дын|ягод|клубник|малин|черник|смородин|вишн|черешн|клюкв|брусник/i,
  },
  { icon: 'egg-outline', words: /яйц/i, otherWords: /яичниц|омлет/i },
  {
    icon: 'food-steak',
    // Neither maize nor dried apricots.
    words: /(?<!ку)кур(?!аг)|мяс|говяд/i,
    otherWords:
      /говяж|свин|индей|утин|телят|баран|кролик|фарш|котлет|колбас|сосис|ветчин|бекон|буженин|шашлык|печень(?!е)/i,
  },
  {
    icon: 'grain',
    words: /рис|греч|овсян/i,
    otherWords:
      /мука|хлеб|батон|лаваш|каша|круп|хлопья|пш[её]н|перлов|булгур|киноа|кускус|макарон|лапша|мюсли/i,
  },
  { icon: 'pot-steam-outline', otherWords: /суп|борщ|(^| )(щи|уха)( |$)|рассольник|солянк|окрошк/i },
  {
    icon: 'silverware-fork-knife',
    otherWords: /сырник|запеканк|блин|оладь|пельмен|вареник|плов|голубц|рагу|салат|винегрет|пюре|пицц|пирож/i,
  },
  {
    icon: 'fish',
    otherWords:
      /рыб|треск|минтай|хек|судак|горбуш|с[её]мг|лосос|форел|скумбри|камбал|тунец|сельд(?!ер)|кревет|кальмар/i,
  },
  {
    icon: 'carrot',
    otherWords:
      /овощ|огур|помидор|томат|перец|морков|капуст|св[её]кл|картоф|картош|кабач|баклажан|тыкв|редис|брокколи|шпинат|лук|чеснок|укроп|фасол|горох|горош|чечевиц|шампин|гриб/i,
  },
];

/**
 * «Суп с курицей» gets the steak: «кур» is among the `words`, while «суп» waits for the second
 * pass. Kinds without `words` are skipped in the first pass. A name that matches nothing, such as
 * an empty one, gets the cube.
 */
export function foodIconName(name: string): IconName {
  const kind =
    KINDS.find(({ words }) => words?.test(name)) ?? KINDS.find(({ otherWords }) => otherWords.test(name));
  return kind?.icon ?? 'cube-outline';
}

interface FoodIconProps {
  /** Tells the kind. */
  name: string;
  /**
   * An empty string falls back to the sign, just as a missing one does.
   */
  imageUri?: string;
}

/** A food's photo or, as most have none, the sign of its kind. */
export function FoodIcon({ name, imageUri }: FoodIconProps) {
  return (
    <View aria-hidden style={styles.tile}>
      {imageUri ? (
        <Image source={{ uri: imageUri }} style={StyleSheet.absoluteFill} />
      ) : (
        <Icon name={foodIconName(name)} tone="accent" />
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
