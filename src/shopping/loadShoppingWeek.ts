/**
 * Puts off loading the week screen's module until it is called.
 */
export const loadShoppingWeek = () => import('./screen/ShoppingWeekScreen');
