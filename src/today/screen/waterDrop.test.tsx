/*
 * Checks the picture at both sides of two thresholds, within the bands between, and far beyond the
 * goal.
 */
import { waterDropSourceForRatio } from './waterDrop';

test.each([
  [0, '000'],
  [1, '015'],
  [400, '015'],
  [401, '030'],
  [1000, '045'],
  [1340, '060'],
  [1500, '075'],
  [1900, '090'],
  [1901, '100'],
  [8000, '100'],
])('%i ml of 2000 show the drop at %s', (ml, level) => {
  expect(JSON.stringify(waterDropSourceForRatio(ml / 2000))).toContain(`water-drop_${level}_`);
});
