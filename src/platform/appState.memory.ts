/*
 * Lets tests move the app in and out of the foreground and announce a returning connection.
 */
import type { AppState } from './appState.types';
import { phonePart } from './memoryPhone';
import { createSignal } from './signal';

const app = phonePart('appState', () => ({ active: true }));
const moves = createSignal<boolean>();
const connections = createSignal();

export function setAppActive(active: boolean) {
  // Set before the listeners are told, so that one asking isActive gets the new state.
  app.active = active;
  moves.emit(active);
}

export const reportConnectionBack = () => connections.emit();

export const appState = {
  isActive: () => app.active,
  subscribe: moves.listen,
  onConnectionBack: connections.listen,
} satisfies AppState;
