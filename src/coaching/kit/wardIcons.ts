/** The emoji before a ward's name in the trainer's list. The chooser of icons has a table of its own. */
export const wardIcons: ReadonlyMap<string, string> = new Map([
  ['smile', '🙂'],
  ['dinosaur', '🦖'],
  ['ghost', '👻'],
  ['archer', '🏹'],
  ['dumbbell', '🏋️'],
  ['banana', '🍌'],
  ['steak', '🥩'],
  ['holy-bomb', '💣'],
  ['web', '🕸️'],
]);
