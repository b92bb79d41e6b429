/** What a trainer can choose from. The roster draws some of them in another way. */
export const wardIcons = [
  { value: '', label: '●', spoken: 'Без значка' },
  { value: 'smile', label: '😄', spoken: 'Смайлик' },
  { value: 'dinosaur', label: '🦖', spoken: 'Динозаврик' },
  { value: 'ghost', label: '👻', spoken: 'Привидение' },
  { value: 'archer', label: '🏹', spoken: 'Лук и стрелы' },
  { value: 'dumbbell', label: '🏋️', spoken: 'Гантели' },
  { value: 'banana', label: '🍌', spoken: 'Банан' },
  { value: 'steak', label: '🥩', spoken: 'Стейк' },
  { value: 'holy-bomb', label: '💣✨', spoken: 'Святая бомба' },
  { value: 'web', label: '🕸️', spoken: 'Паутина' },
];
