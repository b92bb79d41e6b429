/**
 * Imports the catalogue screen on demand and gives its module's promise.
 */
export const loadSupplyScreen = () => import('./catalogue/SupplyScreen');
