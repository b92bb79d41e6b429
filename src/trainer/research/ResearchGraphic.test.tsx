import { Stack } from 'expo-router';
import { renderRouter, screen } from 'expo-router/testing-library';
import { ResearchGraphic } from './ResearchGraphic';

test.each([
  [{ amount: 0, ready: false }, '0%', 'До отправки осталось 100,00 ₽'],
  [{ amount: 3_333, ready: false }, '33%', 'До отправки осталось 66,67 ₽'],
  [{ amount: 15_000, ready: false }, '100%', 'До отправки осталось 0,00 ₽'],
  [{ amount: 15_000, ready: true }, '100%', 'Порог достигнут — проверьте сводку и отправьте пакет.'],
  [{ amount: 50, ready: true, closing: true }, '1%', 'Остаток готов к отправке после закрытия контура.'],
  [{ amount: 0, ready: false, closing: true }, '0%', 'Доступного остатка для отправки нет.'],
])('a package of %j has come %s of the way: %s', (props, percent, note) => {
  const Page = () => <ResearchGraphic threshold={10_000} {...props} />;
  renderRouter({ _layout: () => <Stack />, index: Page }, { initialUrl: '/' });
  expect(screen.getByText(percent)).toBeOnTheScreen();
  expect(screen.getByText(note)).toBeOnTheScreen();
  expect(screen.getByText(props.ready ? 'ГОТОВО К ОТПРАВКЕ' : 'СОБИРАЕТСЯ')).toBeOnTheScreen();
});
