import { useWindowDimensions } from 'react-native';

/** Whether the phone is so low that ornament must give its room to the content. */
export function useShortScreen(): boolean {
  return useWindowDimensions().height < 820;
}
