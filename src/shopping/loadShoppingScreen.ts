/**
 * Imports the week screen's module on demand and resolves to its exports.
 */
export const loadShoppingScreen = () => import('./screen/ShoppingWeekScreen');
