/** Loaded as one piece. What two pieces share, a browser is made to load before the app's first drawing. */
export { ActivityDayScreen } from './activityDay/ActivityDayScreen';
export { PlanTab } from './screen/PlanTab';
