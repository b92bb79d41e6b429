/**
 * Imports the library screen's module on demand, when first called.
 */
export const loadFoodLibrary = () => import('./library/FoodLibraryScreen');
