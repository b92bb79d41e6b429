import { Dimensions } from 'react-native';
import { PHONE } from '../e2e/support/phone';

// React Native's own stand-in is 750 wide and has doubled text, which is another layout of most screens.
const window = { ...PHONE.viewport, scale: PHONE.deviceScaleFactor, fontScale: 1 };
Dimensions.set({ window, screen: window });
