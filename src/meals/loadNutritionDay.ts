/**
 * Loads the screen's module on the first call, not at startup.
 */
export const loadNutritionDay = () => import('./day/NutritionDayScreen');
