import type { WebPageHandle } from '@/platform/WebPage.types';
import {
  type FivepostMapMessage,
  isCurrentFivepostMapMessage,
  parseFivepostMapMessage,
} from './fivepostMapProtocol';
import { callIntoPage } from './serializeForInjection';

/**
 * Keeps the page showing what the screen has, also when it is loaded again. Points are numbered when they are sent, so
 * that a tap on points which have been replaced meanwhile can be told.
 */
export function createFivepostMapDriver() {
  let page: WebPageHandle | null = null;
  let isLoaded = false;
  let isReady = false;
  let generation = 0;
  let items: readonly object[] = [];
  let sentItems: readonly object[] | null = null;
  let fitToken = 0;
  let sentFitToken = 0;
  let selectedId = '';

  const call = (operation: string, ...values: unknown[]) =>
    page?.run(callIntoPage('dorvakMap', operation, values));

  function sendPoints() {
    generation += 1;
    call('setPoints', items, fitToken !== sentFitToken, generation);
    sentItems = items;
    sentFitToken = fitToken;
  }

  return {
    /** The page's handle, as a `ref` gives it. */
    attach(handle: WebPageHandle | null) {
      page = handle;
    },
    show(newItems: readonly object[], newFitToken: number) {
      items = newItems;
      fitToken = newFitToken;
      if (isLoaded && (items !== sentItems || fitToken !== sentFitToken)) sendPoints();
    },
    select(id: string) {
      selectedId = id;
      if (isLoaded) call('setSelected', id);
    },
    loadStarted() {
      isLoaded = false;
      isReady = false;
      generation = 0;
      sentItems = null;
      sentFitToken = 0;
    },
    loaded() {
      isLoaded = true;
      sendPoints();
      call('setSelected', selectedId);
    },
    /** What the page has said, if it counts. A page is ready once. */
    receive(text: string): FivepostMapMessage | null {
      const message = parseFivepostMapMessage(text);
      if (!message || !isCurrentFivepostMapMessage(message, generation)) return null;
      if (message.type !== 'ready') return message;
      if (isReady) return null;
      isReady = true;
      return message;
    },
  };
}
