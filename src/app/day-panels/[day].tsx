import { NotFoundScreen } from '@/shell/NotFoundScreen';
import { LegacyPlanDayScreenDisabled } from '../(tabs)/plan/day/[day]';

/** The former page of a day, for the same builds as the panels. */
export default process.env.EXPO_PUBLIC_DAY_PANELS ? LegacyPlanDayScreenDisabled : NotFoundScreen;
