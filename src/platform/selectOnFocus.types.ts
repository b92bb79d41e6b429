import type { TextInputProps } from 'react-native';

type FocusProps = Pick<TextInputProps, 'selectTextOnFocus' | 'onFocus'>;

/** The props with which an input selects the text it had when it got the focus, and never what is typed after. */
export type SelectOnFocus = (input: { focused: boolean; onFocus: FocusProps['onFocus'] }) => FocusProps;
