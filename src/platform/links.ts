// Not expo-linking: in a browser it would open a link in place of the app.
import { Linking } from 'react-native';
import type { Links } from './links.types';

export const links = {
  open: async (url: string) => void (await Linking.openURL(url)),
  canOpen: (url: string) => Linking.canOpenURL(url),
  async openInApp(url: string): Promise<string> {
    const { openBrowserAsync } = await import('expo-web-browser');
    return (await openBrowserAsync(url)).type;
  },
  getInitial: () => Linking.getInitialURL(),
  listen(listener: (url: string) => void) {
    const subscription = Linking.addEventListener('url', ({ url }) => listener(url));
    return () => subscription.remove();
  },
} satisfies Links;
