/*
 * Picks the water-drop picture for the share of the daily goal that has been drunk. The share is
 * matched against ascending upper bounds, and whatever fits under none of them gets the full drop.
 */
import type { ImageSourcePropType } from 'react-native';

const FULL: ImageSourcePropType = require('../../../assets/ui/water-drop/water-drop_100_true-alpha_512.png');

const LEVELS: [upToRatio: number, picture: ImageSourcePropType][] = [
  [0, require('../../../assets/ui/water-drop/water-drop_000_true-alpha_512.png')],
  [0.2, require('../../../assets/ui/water-drop/water-drop_015_true-alpha_512.png')],
  [0.37, require('../../../assets/ui/water-drop/water-drop_030_true-alpha_512.png')],
  [0.52, require('../../../assets/ui/water-drop/water-drop_045_true-alpha_512.png')],
  [0.67, require('../../../assets/ui/water-drop/water-drop_060_true-alpha_512.png')],
  [0.82, require('../../../assets/ui/water-drop/water-drop_075_true-alpha_512.png')],
  [0.95, require('../../../assets/ui/water-drop/water-drop_090_true-alpha_512.png')],
];

export function waterDropSourceForRatio(ratio: number): ImageSourcePropType {
  // Bounds are inclusive and the first match wins, so the order of LEVELS matters: 400 of 2000 is
  // 0.2 and gives 015, while 401 is 0.2005 and gives 030.
  return LEVELS.find(([upToRatio]) => ratio <= upToRatio)?.[1] ?? FULL;
}
