import { Segmented } from '@/ui/Segmented';

const TABS = [
  { value: 'nutrition', label: 'Питание' },
  { value: 'training', label: 'Тренировки' },
  { value: 'progress', label: 'Прогресс' },
] as const;

export type RegimeTab = (typeof TABS)[number]['value'];

interface RegimeTabsProps {
  value: RegimeTab;
  /** Also called for the tab that is selected already. */
  onChange: (tab: RegimeTab) => void;
  includeProgress?: boolean;
}

/** Each tab's content stands in a `RegimePanel`. */
export function RegimeTabs({ value, onChange, includeProgress = true }: RegimeTabsProps) {
  const options = includeProgress ? TABS : TABS.slice(0, 2);
  return <Segmented tabs label="Режим дня" options={options} selected={value} onPress={onChange} />;
}
