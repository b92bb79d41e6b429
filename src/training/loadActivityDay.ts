export const loadActivityDay = () => import('./day/ActivityDayScreen');
