/**
 * Imports the screen on first call; later calls reuse the module.
 */
export const loadProgressScreen = () => import('./ProgressScreen');
