import { lazyScreen } from '@/shell/lazyScreen';

export default lazyScreen(() => import('@/progress/ProgressScreen'), 'ProgressScreen', { title: 'Прогресс' });
