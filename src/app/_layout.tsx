import { ScreenError } from '@/shell/ErrorScreens';

export { AppError as ErrorBoundary } from '@/shell/ErrorScreens';
export { RootLayout as default } from '@/shell/RootLayout';

export const unstable_settings = {
  /** A screen opened by a link has the tabs behind it. */
  anchor: '(tabs)',
  /** Put around each screen of every tab and stack. */
  screenErrorBoundary: ScreenError,
};
