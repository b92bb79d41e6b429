/*
 * Loads the instructions screen on demand, with the tabs as its back address.
 */
import { lazyScreen } from '@/shell/lazyScreen';

export default lazyScreen(() => import('@/memberPages/help/InstructionsScreen'), 'InstructionsScreen', {
  title: 'Инструкции',
  back: '/(tabs)',
});
