/*
 * Draws a soft line one unit high, `List`'s default row separator.
 */
import { StyleSheet, View } from 'react-native';
import { lines } from './theme';

export function Divider() {
  return <View style={styles.line} />;
}

const styles = StyleSheet.create({ line: { height: 1, backgroundColor: lines.soft } });
