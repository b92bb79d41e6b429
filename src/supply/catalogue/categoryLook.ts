import type { IconName } from '@/ui/Icon';
import { vmPremiumTheme } from '@/ui/vmPremiumTheme';

const { gold, violet, amber, blue, champagne } = vmPremiumTheme.colors;

interface CategoryLook {
  tag: string;
  icon: IconName;
  accent: string;
  /** Stands where the service names no volume. */
  role: string;
}

const OTHER: CategoryLook = {
  tag: 'МОДУЛЬ',
  icon: 'cube-outline',
  accent: champagne,
  role: 'Под ваш режим',
};

const LOOKS = new Map<string, CategoryLook>([
  ['protein', { tag: 'БЕЛОК', icon: 'hexagon-multiple-outline', accent: gold, role: 'Поддержка рациона' }],
  [
    'carb',
    { tag: 'УГЛЕВОДЫ', icon: 'lightning-bolt-outline', accent: violet, role: 'Ресурс под тренировку' },
  ],
  ['mass', { tag: 'МАССА', icon: 'arm-flex-outline', accent: amber, role: 'Поддержка набора' }],
  ['creatine', { tag: 'СИЛА', icon: 'target', accent: blue, role: 'Силовая поддержка' }],
]);

export const categoryLook = (category: string) => LOOKS.get(category.trim().toLowerCase()) ?? OTHER;
