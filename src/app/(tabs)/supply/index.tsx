import { lazyScreen } from '@/shell/lazyScreen';

export default lazyScreen(() => import('@/supply/catalogue/SupplyScreen'), 'SupplyScreen', {
  title: 'Снабжение',
});
