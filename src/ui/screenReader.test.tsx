import { render, screen } from '@testing-library/react-native';
import { AppText } from './AppText';
import { Button } from './Button';

// Both only show on Android, so these look at what its native views are given.

test('a busy button has a label of its own, which TalkBack would otherwise make up from its state', () => {
  render(<Button label="Сохранить" busy />);
  expect(screen.getByRole('button')).toHaveProp('accessibilityLabel', 'Сохранить');
});

test.each([
  ['polite', 'polite'],
  ['off', 'none'],
] as const)('text that is live "%s" is the live region "%s"', (live, region) => {
  render(<AppText aria-live={live}>250</AppText>);
  expect(screen.getByText('250')).toHaveProp('accessibilityLiveRegion', region);
});
