import { Children, isValidElement, type ReactNode } from 'react';
import { View } from 'react-native';
import { useTextScale } from '@/ui/textScale';
import { editorStyle } from './editorStyle';

interface EditorRowProps {
  children: ReactNode;
  /** Of each cell, at ordinary text size: room for a label of one word. */
  minWidth?: number;
}

/** Fields or buttons side by side in equal widths. Where enlarged text makes them too narrow, they take more lines. */
export function EditorRow({ children, minWidth = 88 }: EditorRowProps) {
  const cell = { flexGrow: 1, flexBasis: 0, minWidth: minWidth * useTextScale(), maxWidth: '100%' } as const;
  return (
    <View style={editorStyle.row}>
      {Children.map(children, (child) => isValidElement(child) && <View style={cell}>{child}</View>)}
    </View>
  );
}
