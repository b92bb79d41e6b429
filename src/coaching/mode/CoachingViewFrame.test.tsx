/*
 * Draws a page inside the frame with the bar in place, gives both a size by hand, since no real
 * layout happens here, and raises the keyboard to read the padding that the page takes.
 */
import { act, fireEvent, render, screen } from '@testing-library/react-native';
import { DeviceEventEmitter, KeyboardAvoidingView, StyleSheet, View } from 'react-native';
import { Screen } from '@/ui/Screen';
import { CoachingViewFrame } from './CoachingViewFrame';

test('a page under the bar gives way to the whole keyboard', async () => {
  render(
    <CoachingViewFrame available personal select={jest.fn()} error="">
      <Screen title="Рацион" />
    </CoachingViewFrame>,
  );
  const page = screen.UNSAFE_getByType(KeyboardAvoidingView).findByType(View);
  const layOut = (part: typeof page, height: number) =>
    fireEvent(part, 'layout', { persist: jest.fn(), nativeEvent: { layout: { y: 0, height } } });
  // The bar's 60 and the page's 740 make 800, where the keyboard ends: 500 + 300. Reckoned without
  // the bar, the page would yield only 740 - 500 = 240.
  layOut(screen.getByText('Самостоятельно'), 60);
  layOut(page, 740);

  const endCoordinates = { screenX: 0, screenY: 500, width: 400, height: 300 };
  await act(async () => void DeviceEventEmitter.emit('keyboardDidShow', { endCoordinates }));
  expect(StyleSheet.flatten(page.props.style)).toMatchObject({ paddingBottom: 300 });
});
