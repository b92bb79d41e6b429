import { Children, isValidElement, type ReactNode } from 'react';
import { StyleSheet, View } from 'react-native';
import { useTextScale } from '@/ui/textScale';
import { editorStyle } from './editorStyle';

/**
 * Fields or buttons side by side in equal widths: up to three in a line, more of them in pairs. Where enlarged text
 * would make them too narrow, they take more lines.
 */
export function EditorRow({ children }: { children: ReactNode }) {
  const minWidth = (Children.toArray(children).length > 3 ? 132 : 88) * useTextScale();
  return (
    <View style={editorStyle.row}>
      {Children.map(
        children,
        (child) => isValidElement(child) && <View style={[styles.cell, { minWidth }]}>{child}</View>,
      )}
    </View>
  );
}

const styles = StyleSheet.create({ cell: { flexGrow: 1, flexBasis: 0, maxWidth: '100%' } });
