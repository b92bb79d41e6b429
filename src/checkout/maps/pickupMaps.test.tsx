/*
 * Renders the Ozon and 5Post maps and plays the web page inside them. Each test fires the page's
 * load, failure and message events at the component, then checks the texts on the screen, the
 * callbacks, or the calls sent into the page. Those calls gather in the shared webPage.scriptsRun
 * and heard() empties it, so where a test calls heard() decides which calls the next check sees.
 * The Ozon tests wait for a ready message, while the 5Post ones also number the lists that are
 * sent.
 */
import { fireEvent, render, screen } from '@testing-library/react-native';
import { webPage } from '@/platform/WebPage.memory';
import { FivepostPickupMap } from './FivepostPickupMap';
import { OzonPickupMapSection } from './OzonPickupMapSection';

/**
 * The sender that says() uses unless a test names another.
 */
const PAGE = 'https://service.velmolab.example/supply/map-document';

/** Plays the page of one map, which calls itself `target` in the scripts that it is sent. */
function pageOf(label: string, target: string) {
  // Looked up anew for each event, because a component may have replaced or removed its page since
  // the last one. The lookup throws when there is no page, so an event also proves that one is
  // there.
  const page = () => screen.getByLabelText(label, { includeHiddenElements: true });
  return {
    starts: () => fireEvent(page(), 'loadStart'),
    loads: () => fireEvent(page(), 'load'),
    fails: (reason: string) => fireEvent(page(), 'failure', reason),
    says: (message: object, sender = PAGE) => fireEvent(page(), 'message', JSON.stringify(message), sender),
    /** What the page has been told since it was last asked, each call with its values. */
    heard() {
      const calls: unknown[][] = [];
      const hear =
        (name: string) =>
        (...values: unknown[]) =>
          void calls.push([name, ...values]);
      // Answers to whatever name a script calls, so an unexpected operation is recorded too
      // instead of throwing.
      const operations = new Proxy({}, { get: (_, name) => hear(String(name)) });
      // Taking the scripts out counts each of them once. Every script is really run, with a
      // `window` that holds only this map's operations, so the values recorded have been through
      // the text form and back.
      for (const script of webPage.scriptsRun.splice(0))
        new Function('window', script)({ [target]: operations });
      return calls;
    },
  };
}

describe('Ozon', () => {
  const page = pageOf('Карта пунктов выдачи Ozon', '__VELMO_OZON_MAP__');
  const viewport = { left_bottom: { lat: 55, long: 37 }, right_top: { lat: 56, long: 38 } };
  const points = [{ map_point_id: 'a', lat: 55.7, lng: 37.6 }];
  const onViewportChanged = jest.fn();
  const onPointLoaded = jest.fn();
  const section = (props: Partial<Parameters<typeof OzonPickupMapSection>[0]> = {}) => (
    <OzonPickupMapSection
      {...{
        points,
        loading: false,
        selectedMapPointId: '',
        fitRevision: 1,
        onViewportChanged,
        onPointLoaded,
      }}
      {...props}
    />
  );
  // The second value of setClusters, the points, is left out: only the fit option matters here.
  const framings = () =>
    page.heard().flatMap(([name, , options]) => (name === 'setClusters' ? [options] : []));

  test('the points are framed once, and again only for a new search', () => {
    render(section({ points: [] }));
    page.starts();
    // A page that has only started to load gets no calls; they wait for its ready message.
    expect(page.heard()).toEqual([]);
    page.says({ type: 'ready' });
    screen.rerender(section());
    screen.rerender(section({ points: [...points] }));
    screen.rerender(section({ fitRevision: 2 }));
    // In order: the empty list at ready, the first points, a copy of the same points, and the new
    // fitRevision. The empty list doesn't use up the framing, or the first points would come with
    // fit: false.
    expect(framings()).toEqual([{ fit: true }, { fit: true }, { fit: false }, { fit: true }]);
  });

  test('a map that the member has moved stays where it is, also when its page is loaded again', () => {
    render(section());
    page.starts();
    page.says({ type: 'ready' });
    page.says({ type: 'viewport_changed', viewport, zoom: 13 });
    expect(onViewportChanged).toHaveBeenLastCalledWith(viewport);
    // Drops the calls made so far, so that only those after the move are compared.
    page.heard();
    screen.rerender(section({ points: [...points] }));
    page.starts();
    page.says({ type: 'ready' });
    const calls = page.heard();
    expect(calls).toContainEqual(['restoreCamera', viewport, 13]);
    // One call comes from the copied list and one from the reloaded page. Neither may fit the map
    // to the points, or the restored camera would be lost.
    expect(calls.filter(([name]) => name === 'setClusters')).toEqual([
      ['setClusters', expect.anything(), { fit: false }],
      ['setClusters', expect.anything(), { fit: false }],
    ]);
  });

  test('the area round Moscow is searched once, and not when there is a place already', () => {
    // The mock is shared by the block, and calls from earlier tests would spoil the exact count.
    onViewportChanged.mockClear();
    render(section());
    page.says({ type: 'ready' });
    expect(onViewportChanged).toHaveBeenCalledTimes(1);
    screen.unmount();
    render(section({ initialCenter: { latitude: 57, longitude: 39 } }));
    page.says({ type: 'ready' });
    // Still 1: a map with an initialCenter doesn't report an area of its own at ready.
    expect(onViewportChanged).toHaveBeenCalledTimes(1);
  });

  test('a tap picks a point of the list, and says so when it is no longer there', () => {
    render(section());
    page.says({ type: 'point_requested', map_point_id: 'gone' });
    // getByText throws when nothing matches, so the bare call is the check.
    screen.getByText('Выбранный ПВЗ отсутствует в текущем списке.');
    // The id is in the list, so it is the foreign sender alone that has this message ignored.
    page.says({ type: 'point_requested', map_point_id: 'a' }, 'https://stranger.example');
    expect(onPointLoaded).not.toHaveBeenCalled();
    // The bare origin is accepted without the path of PAGE, so the two needn't be equal as whole
    // addresses.
    page.says({ type: 'point_requested', map_point_id: 'a' }, 'https://service.velmolab.example');
    expect(onPointLoaded).toHaveBeenCalledWith(points[0]);
    expect(screen.queryByText(/отсутствует/)).toBeNull();
  });

  test('a map that fails leaves the room to the list, until the next place brings one, which stays', () => {
    const failure = 'Не удалось полностью загрузить карту Ozon. Список ПВЗ доступен ниже.';
    render(section());
    page.says({ type: 'error', code: 'ozon_map_resource_failed' });
    screen.getByText(failure);
    // An error reported before ready leaves the loading text up beside the failure; only the
    // failed load below takes the hint about the points away.
    screen.getByText('Загружаем карту Ozon…');
    page.fails('load');
    expect(screen.queryByText(/Нажмите на синюю точку/)).toBeNull();

    screen.rerender(section({ initialCenter: { latitude: 57, longitude: 39 } }));
    page.starts();
    screen.getByText('Загружаем карту Ozon…');
    expect(screen.queryByText(failure)).toBeNull();

    // After ready the same failure text appears, but the map and its hint stay, since the page has
    // already shown that it works.
    page.says({ type: 'ready' });
    page.says({ type: 'error', code: 'ozon_map_runtime_error' });
    screen.getByText(failure);
    screen.getByText(/Нажмите на синюю точку/);
  });

  test('a map whose process Android has ended comes back where the member left it', () => {
    render(section());
    page.starts();
    page.says({ type: 'ready' });
    page.says({ type: 'viewport_changed', viewport, zoom: 13 });
    page.fails('crash');
    page.starts();
    // What was sent before the crash is dropped, so restoreCamera has to come from the new page's
    // ready.
    page.heard();
    page.says({ type: 'ready' });
    expect(page.heard()).toContainEqual(['restoreCamera', viewport, 13]);
    page.starts();
    // The first crash was recovered from; this second one, before the page is ready again, ends in
    // the failure text.
    page.fails('crash');
    screen.getByText(/^Не удалось полностью загрузить карту/);
  });
});

describe('5Post', () => {
  const page = pageOf('Карта пунктов выдачи 5Post', 'dorvakMap');
  const viewport = { north: 56, east: 38, south: 55, west: 37 };
  // As raw text this title would close a script element. The comparisons with `items` show that it
  // reaches the page unchanged.
  const items = [{ pickup_point_id: 'a', title: '</script>', lat: 55.7, lng: 37.6 }];
  const onFocusPoint = jest.fn();
  const onViewportChange = jest.fn();
  const map = (props: Partial<Parameters<typeof FivepostPickupMap>[0]> = {}) => (
    <FivepostPickupMap
      {...{ items, selectedPointId: 'a', fitToken: 1, loading: false, onFocusPoint, onViewportChange }}
      {...props}
    />
  );

  test('each load of the page begins anew, and only a new list or framing is sent', () => {
    render(map());
    page.starts();
    page.loads();
    // The values of setPoints are the list, whether to frame it, and its generation, which counts
    // the lists sent since the page was loaded.
    expect(page.heard()).toEqual([
      ['setPoints', items, true, 1],
      ['setSelected', 'a'],
    ]);
    // The same array and fitToken as before, so a mere render sends nothing.
    screen.rerender(map());
    expect(page.heard()).toEqual([]);
    screen.rerender(map({ items: [...items] }));
    screen.rerender(map({ items, fitToken: 2 }));
    // A copied array counts as a new list and is sent unframed as generation 2; the new fitToken
    // frames generation 3. The selection hasn't changed and isn't repeated.
    expect(page.heard()).toEqual([
      ['setPoints', items, false, 2],
      ['setPoints', items, true, 3],
    ]);
    page.starts();
    page.loads();
    expect(page.heard()[0]).toEqual(['setPoints', items, true, 1]);
  });

  test('what the member did on points that have been replaced does not count', () => {
    render(map());
    page.starts();
    page.loads();
    // Generation 0 is from before the first setPoints, so only the second message may reach
    // onViewportChange.
    page.says({ type: 'ready', generation: 0, viewport });
    page.says({ type: 'ready', generation: 1, viewport });
    expect(onViewportChange.mock.calls).toEqual([[viewport, 'initial']]);
    screen.rerender(map({ items: [...items] }));
    // The copied list has raised the generation to 2. Point a is still in it, so only the old
    // number keeps this tap from counting.
    page.says({ type: 'select', generation: 1, pickupPointId: 'a' });
    // If this late error counted, the map would be gone and the next message would find no page.
    page.says({ type: 'map_error', generation: 1, reason: 'late' });
    expect(onFocusPoint).not.toHaveBeenCalled();
    page.says({ type: 'select', generation: 2, pickupPointId: 'a' });
    page.says({ type: 'viewport', generation: 2, source: 'gesture', viewport });
    expect(onFocusPoint).toHaveBeenCalledWith(items[0]);
    expect(onViewportChange).toHaveBeenLastCalledWith(viewport, 'gesture');
  });

  test('a map that fails makes room for the list', () => {
    render(map());
    page.starts();
    // The page hasn't loaded and no points were sent, so 0 is still the current generation and the
    // error counts.
    page.says({ type: 'map_error', generation: 0, reason: 'fivepost_maplibre_script_load_failed' });
    screen.getByText('Карта временно недоступна');
    expect(screen.queryByLabelText('Карта пунктов выдачи 5Post')).toBeNull();
  });
});
