/*
 * Hands listeners to React Native, which also asks the newest first and stops at true.
 */
import { BackHandler } from 'react-native';
import type { BackButton, BackListener } from './backButton.types';

export const backButton = {
  listen(listener: BackListener) {
    const subscription = BackHandler.addEventListener('hardwareBackPress', listener);
    return () => subscription.remove();
  },
} satisfies BackButton;
