/*
 * Shows the supply screen through the loader that the tab layout runs ahead.
 */
import { lazyScreen } from '@/shell/lazyScreen';
import { loadSupplyScreen } from '@/supply/loadSupplyScreen';

export default lazyScreen(loadSupplyScreen, 'SupplyScreen', { title: 'Снабжение' });
