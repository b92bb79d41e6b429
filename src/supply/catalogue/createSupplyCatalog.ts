import { requestJson } from '@/lib/api/requestJson';
import { clock } from '@/lib/clock';
import { createStore } from '@/lib/createStore';
import { failureText, isRefusal, messageOf } from '@/lib/failureText';
import { prefetchSupplyThumbnails } from '../images/supplyImages';
import { readSupplyCatalog, type SupplyCatalogProgram } from '../records/supplyProgram';
import {
  readSupplyCatalogSnapshot,
  supplyCatalogFocusAction,
  writeSupplyCatalogSnapshot,
} from '../snapshots/supplyCatalogSnapshot';

type SupplyCatalogState =
  | { kind: 'loading' }
  | { kind: 'failed'; text: string }
  | { kind: 'ready'; programs: SupplyCatalogProgram[] };

export const NO_CATALOG = 'Не удалось загрузить каталог';

/** Without a sign-in: everybody gets the same. */
const fetchCatalog = () =>
  requestJson('/supply/catalog', {
    query: { t: clock.now() },
    headers: {},
    accept: readSupplyCatalog,
    refusal: ({ ok, status }) => (ok ? 'Некорректный ответ каталога' : `HTTP ${status}`),
  });

export function createSupplyCatalog() {
  const store = createStore<SupplyCatalogState>({ kind: 'loading' });
  let running: Promise<void> | null = null;

  function accept(answer: unknown): boolean {
    const programs = readSupplyCatalog(answer);
    if (!programs) return false;
    store.set({ kind: 'ready', programs });
    void prefetchSupplyThumbnails(programs.map(({ preview_image }) => preview_image));
    return true;
  }

  async function load() {
    if (store.get().kind === 'failed') store.set({ kind: 'loading' });
    try {
      const answer = await fetchCatalog();
      accept(answer);
      void writeSupplyCatalogSnapshot(answer);
    } catch (error) {
      // A catalogue on the screen is worth more than the news that it could not be renewed.
      if (store.get().kind === 'ready') return;
      // A refusal is worded above, also a gateway's, which comes with a page of its own.
      const text = isRefusal(error) ? messageOf(error) : failureText(error, NO_CATALOG);
      store.set({ kind: 'failed', text });
    }
  }

  /** Joins a load that is under way. Never fails. */
  const refresh = (): Promise<void> => (running ??= load().finally(() => (running = null)));

  /** Shows the kept catalogue at once, and asks for a new one unless it is young. */
  async function open() {
    const kept = await readSupplyCatalogSnapshot();
    const isShown = store.get().kind === 'ready' || accept(kept?.payload);
    if (!isShown || supplyCatalogFocusAction(kept) !== 'render_cached') await refresh();
  }

  return { get: store.get, subscribe: store.subscribe, open, refresh };
}

export const supplyCatalog = createSupplyCatalog();
