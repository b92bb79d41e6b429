import { useSyncExternalStore } from 'react';
import { StyleSheet } from 'react-native';
import { createStore } from '@/lib/createStore';
import type * as Phone from './textScale';

const USUAL_ROOT_FONT_PX = 16;
let scale: ReturnType<typeof createStore<number>> | undefined;

/** A browser's text setting changes the root font size, which text measured in pixels would ignore. */
function watchRootFont() {
  const read = () => parseFloat(getComputedStyle(document.documentElement).fontSize) / USUAL_ROOT_FONT_PX;
  const store = createStore(read());
  // No event tells of a new font size, but a box one rem wide is resized by it.
  const probe = document.body.appendChild(document.createElement('div'));
  probe.style.cssText = 'position:fixed;width:1rem;visibility:hidden';
  new ResizeObserver(() => store.set(read())).observe(probe);
  return store;
}

const rootFontScale = () => (scale ??= watchRootFont());

export const useTextScale: typeof Phone.useTextScale = () => {
  const { subscribe, get } = rootFontScale();
  return useSyncExternalStore(subscribe, get);
};

export const useScaledText: typeof Phone.useScaledText = (style, maxScale = Infinity) => {
  const factor = Math.min(useTextScale(), maxScale);
  if (factor === 1) return style;
  const { fontSize, lineHeight } = StyleSheet.flatten(style) ?? {};
  return [style, { fontSize: fontSize && fontSize * factor, lineHeight: lineHeight && lineHeight * factor }];
};
