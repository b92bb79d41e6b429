/*
 * Renders the calendar, the tab panel, the badge button and the body photo one at a time, and
 * finds their parts mostly by role, label and text. The photo cases also look at the source handed
 * to the image component, since that shows which address and headers a request would carry.
 */
import { act, fireEvent, render, screen } from '@testing-library/react-native';
import { Image } from 'expo-image';
import { TextInput } from 'react-native';
import type { LocalDay } from '@/lib/localDay';
import { setAuthSession } from '@/lib/session/authSession';
import { EditorAction } from './EditorAction';
import { PrivatePhoto } from './PrivatePhoto';
import { RegimePanel } from './RegimePanel';
import { TrainingCalendar } from './TrainingCalendar';

/**
 * Only a cast: nothing checks the text, so it has to be a padded year-month-day already.
 */
const day = (text: string) => text as LocalDay;
const button = (name: string) => screen.getByRole('button', { name });

test('a day is chosen from the month before or after; earlier days than allowed are out of reach', () => {
  const onChange = jest.fn();
  const onMonthChange = jest.fn();
  render(
    <TrainingCalendar
      value={day('2026-12-15')}
      minDate={day('2026-12-10')}
      marks={{ '2026-12-14': 'completed', '2026-12-16': 'skipped', '2026-12-17': 'partial' }}
      onChange={onChange}
      onMonthChange={onMonthChange}
    />,
  );
  fireEvent.press(button('Выбрать дату тренировки'));
  expect(screen.getByRole('radio', { name: '15.12.2026' })).toBeChecked();
  expect(screen.getByRole('radio', { name: '09.12.2026' })).toBeDisabled();
  // Each mark has to occur exactly once, as getByText fails on several matches. The dot comes from
  // "partial", which the calendar has no case for.
  for (const mark of ['✓', '×', '●']) expect(screen.getByText(mark)).toBeVisible();

  // One step from December also has to move the year, from 2026-12 to 2027-01.
  fireEvent.press(button('Следующий месяц'));
  expect(screen.getByText('Январь 2027')).toBeVisible();
  fireEvent.press(screen.getByRole('radio', { name: '31.01.2027' }));
  expect(onChange.mock.calls).toEqual([['2027-01-31']]);
  // The first call comes from opening the sheet and the second from the arrow. Choosing a day adds
  // no third.
  expect(onMonthChange.mock.calls).toEqual([['2026-12-15'], ['2027-01-01']]);
});

test('a tab is made when it is first chosen, and keeps what was typed into it', () => {
  const panel = (active: boolean) => (
    <RegimePanel active={active}>
      <TextInput aria-label="Заметка" defaultValue="" />
    </RegimePanel>
  );
  render(panel(false));
  // Hidden elements are included, because a panel that was made but hidden would also be missing
  // from the plain query.
  expect(screen.queryByLabelText('Заметка', { includeHiddenElements: true })).toBeNull();
  screen.rerender(panel(true));
  const field = screen.getByLabelText('Заметка');
  screen.rerender(panel(false));
  // Without the option the query skips hidden elements, so this shows that the field is out of
  // sight, not that it is gone.
  expect(screen.queryByLabelText('Заметка')).toBeNull();
  screen.rerender(panel(true));
  // Compares identity: a field that was unmounted and made again would be a different instance,
  // without the text typed into the first.
  expect(screen.getByLabelText('Заметка')).toBe(field);
});

// Zero is tried because it is falsy, and a careless test for a badge would drop it.
test.each([0, 3])('a button says that %i wait for an answer', (badge) => {
  render(<EditorAction label="Запросы" badge={badge} onPress={() => {}} />);
  expect(button(`Запросы. Ожидают ответа: ${badge}`)).toBeVisible();
  expect(screen.getByText(String(badge))).toBeVisible();
});

describe('a body photo', () => {
  const show = async (owner: string, path: string) => {
    await setAuthSession({ logged_in: true, email_verified: true, user_id: 'anna', access_token: 'secret' });
    render(<PrivatePhoto owner={owner} path={path} label="Спереди" />);
    // Lets the promise for the headers settle and the update it causes render. Before that there
    // is neither an image nor the words in its place.
    await act(async () => {});
    return screen.UNSAFE_queryAllByType(Image).map(({ props }) => props.source);
  };

  test("is asked of the service with the viewer's token", async () => {
    expect(await show('anna', '/coaching/photo?id=1')).toEqual([
      {
        uri: 'https://service.velmolab.example/coaching/photo?id=1',
        headers: { Authorization: 'Bearer secret' },
      },
    ]);
    // Headers were found here, so this reaches the other way to fail: the image itself reports an
    // error and the words replace it.
    fireEvent(screen.UNSAFE_getByType(Image), 'error');
    expect(screen.getByText('Фото недоступно')).toBeVisible();
  });

  // The first three paths don't begin with "/coaching/", so they fail before any headers are asked
  // for. The last path is fine, but its owner is not the member who is signed in.
  test.each([
    ['anna', '@thief.example/coaching/photo'],
    ['anna', 'https://thief.example/coaching/photo'],
    ['anna', '.thief.example/coaching/photo'],
    ['boris', '/coaching/photo?id=1'],
  ])('for %s at %s is not asked for', async (owner, path) => {
    expect(await show(owner, path)).toEqual([]);
    expect(screen.getByText('Фото недоступно')).toBeVisible();
  });
});
