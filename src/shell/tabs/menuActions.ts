/*
 * Holds the list of menu entries and opens the one that is chosen. The list is built once, when
 * the module loads, with the coaching entries in front if that feature is on. An entry either
 * names a route in the app, which is pushed, or carries `GAME_LINK`, which leads to an address
 * taken from the environment.
 */
import { type Href, router } from 'expo-router';
import { coachingEnabled } from '@/lib/coaching/coachingEnabled';
import { alerts } from '@/platform/alerts';
import { links } from '@/platform/links';
import type { IconName } from '@/ui/Icon';

export const GAME_LINK = 'game';

export interface MemberMenuAction {
  title: string;
  subtitle: string;
  icon: IconName;
  /**
   * Comparing with `GAME_LINK` narrows this union, so `router.push` is given only real routes.
   */
  route: Extract<Href, string> | typeof GAME_LINK;
  priority: 'primary' | 'secondary' | 'quiet';
}

/**
 * Without coaching the result is an empty list, which the spread below turns into no entries.
 */
export function memberMenuActions(withCoaching: boolean): MemberMenuAction[] {
  if (!withCoaching) return [];
  return [
    {
      title: 'Тренерская',
      subtitle: 'Тренер, подопечные и доступ',
      icon: 'dumbbell',
      route: '/more/coaching',
      priority: 'secondary',
    },
    {
      title: 'Рейтинг тренеров',
      subtitle: 'Отзывы, результаты и сопровождение',
      icon: 'star-circle-outline',
      route: '/more/trainers',
      priority: 'secondary',
    },
    {
      title: 'Бонусы и льготы',
      subtitle: 'Баланс, уровни и свежесть',
      icon: 'gift-outline',
      route: '/more/benefits',
      priority: 'secondary',
    },
  ];
}

/**
 * The order counts within a priority: among the secondary entries, coaching comes before the game.
 */
export const MENU_ACTIONS: MemberMenuAction[] = [
  ...memberMenuActions(coachingEnabled),
  {
    title: 'Игра',
    subtitle: 'Открыть в Telegram',
    icon: 'gamepad-variant-outline',
    route: GAME_LINK,
    priority: 'secondary',
  },
  {
    title: 'Профиль',
    subtitle: 'данные и цель',
    icon: 'account-outline',
    route: '/profile',
    priority: 'quiet',
  },
  { title: 'Поддержка', subtitle: 'помощь', icon: 'lifebuoy', route: '/more/support', priority: 'quiet' },
  {
    title: 'Мои подключения',
    subtitle: 'модули, история, документы',
    icon: 'connection',
    route: '/more/connections',
    priority: 'secondary',
  },
  {
    title: 'Инструкции',
    subtitle: 'как работает система',
    icon: 'book-open-variant-outline',
    route: '/more/instructions',
    priority: 'secondary',
  },
  {
    title: 'Доставки',
    subtitle: 'треки, статусы и отправления',
    icon: 'truck-delivery-outline',
    route: '/more/delivery',
    priority: 'primary',
  },
];

export function openMenuAction({ route }: MemberMenuAction) {
  // `openGame` is async, so its throw for a missing address arrives as a rejection and ends in the
  // same alert as a link that fails to open.
  if (route === GAME_LINK) openGame().catch(() => alerts.show('Игра', 'Не удалось открыть ссылку Telegram.'));
  else router.push(route);
}

async function openGame() {
  // Expo writes `EXPO_PUBLIC_` variables into the bundle at build time, and only where they are
  // read by their full name like this.
  const address = process.env.EXPO_PUBLIC_GAME_URL;
  if (!address) throw new Error('This build has no game link');
  await links.open(address);
}
