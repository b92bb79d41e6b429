/*
 * Lets tests watch a page without a browser engine: scripts are recorded in webPage.scriptsRun
 * instead of being run, and the view only bears the label by which a test finds it.
 */
import { useImperativeHandle } from 'react';
import { View } from 'react-native';
import { phonePart } from './memoryPhone';
import type { WebPageProps } from './WebPage.types';

export const webPage = phonePart('webPage', () => ({ scriptsRun: [] as string[] }));

/** A test plays the page's part: `fireEvent(screen.getByLabelText(label), 'message', text, senderUrl)`. */
export function WebPage({ ref, label }: WebPageProps) {
  useImperativeHandle(ref, () => ({ run: (script) => void webPage.scriptsRun.push(script) }), []);
  return <View accessibilityLabel={label} />;
}
