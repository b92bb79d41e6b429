/*
 * Shows the progress screen through the loader that the tab layout runs ahead.
 */
import { loadProgressScreen } from '@/progress/loadProgressScreen';
import { lazyScreen } from '@/shell/lazyScreen';

export default lazyScreen(loadProgressScreen, 'ProgressScreen', { title: 'Прогресс' });
