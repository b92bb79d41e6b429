/*
 * Loads the day review screen's code only when it is needed.
 */
import { lazyScreen } from '@/shell/lazyScreen';

export default lazyScreen(() => import('@/dayReview/screen/DayReviewScreen'), 'DayReviewScreen');
