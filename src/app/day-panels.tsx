import { lazyScreen } from '@/shell/lazyScreen';
import { NotFoundScreen } from '@/shell/NotFoundScreen';

/** The detailed day panels, which no member sees: a build without the setting has neither them nor this page. */
export default process.env.EXPO_PUBLIC_DAY_PANELS
  ? lazyScreen(() => import('@/dayPanels/DayPanelsScreen'), 'DayPanelsScreen', { title: 'План' })
  : NotFoundScreen;
