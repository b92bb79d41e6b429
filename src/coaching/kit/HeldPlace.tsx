import { type ReactNode, useState } from 'react';
import { View } from 'react-native';
import { editorStyle } from './editorStyle';

/** Content that goes while it is read anew. Its height stays, and with it the member's place in the screen. */
export function HeldPlace({ isEmpty, children }: { isEmpty: boolean; children: ReactNode }) {
  const [minHeight, setMinHeight] = useState(0);
  return (
    <View
      style={[editorStyle.section, isEmpty && { minHeight }]}
      onLayout={({ nativeEvent }) => !isEmpty && setMinHeight(nativeEvent.layout.height)}
    >
      {children}
    </View>
  );
}
