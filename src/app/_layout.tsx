export { RootLayout as default } from '@/shell/RootLayout';

/** A screen opened by a link has the tabs behind it. */
export const unstable_settings = { anchor: '(tabs)' };
