import { StyleSheet, View } from 'react-native';
import { lines, radius, space } from './theme';

/** The bar at the top of a panel that can be swiped away. */
export function Grip() {
  return <View style={styles.grip} />;
}

const styles = StyleSheet.create({
  grip: {
    alignSelf: 'center',
    width: 40,
    height: 4,
    marginVertical: space.sm,
    borderRadius: radius.pill,
    backgroundColor: lines.control,
  },
});
