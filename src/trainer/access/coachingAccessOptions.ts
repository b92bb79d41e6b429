/** What a member can let a trainer see and do, here and when connecting from the directory. */
interface AccessOption {
  label: string;
  /** It is granted with all of them only. */
  scopes: readonly string[];
  explanation: string;
}

export const coachingAccessOptions: readonly AccessOption[] = [
  {
    label: 'Профиль',
    scopes: ['profile.read'],
    explanation: 'Пол, возраст, рост, вес и цель. Только просмотр.',
  },
  {
    label: 'Тренировки',
    scopes: ['training.read', 'training.assign'],
    explanation: 'Просмотр и назначение тренировок.',
  },
  { label: 'Телефон', scopes: ['contact.read'], explanation: 'Номер телефона для связи.' },
  {
    label: 'Питание',
    scopes: ['food.read', 'food.assign'],
    explanation: 'Дневник питания и настройка целей КБЖУ.',
  },
  {
    label: 'Замеры',
    scopes: ['measurements.read'],
    explanation: 'История веса и обхватов тела. Только просмотр.',
  },
  {
    label: 'Фотоотчёты',
    scopes: ['photos.read'],
    explanation: 'Фотографии из недельных отчётов. Доступ можно отозвать.',
  },
];

export const isGranted = ({ scopes }: AccessOption, among: readonly string[]) =>
  scopes.every((scope) => among.includes(scope));

/** The scopes after a press on the option. */
export function toggleOption(option: AccessOption, selected: readonly string[]): string[] {
  return isGranted(option, selected)
    ? selected.filter((scope) => !option.scopes.includes(scope))
    : [...new Set([...selected, ...option.scopes])];
}
