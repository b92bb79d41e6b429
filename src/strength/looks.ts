import { StyleSheet } from 'react-native';
import { radius, space, surfaces } from '@/ui/theme';

/** What the strength screens' pieces have in common. */
export const looks = StyleSheet.create({
  line: { flexDirection: 'row', alignItems: 'center', gap: space.sm },
  /** Two ends of a line; the second goes under the first when they don't fit. */
  ends: {
    flexDirection: 'row',
    flexWrap: 'wrap',
    alignItems: 'center',
    justifyContent: 'space-between',
    columnGap: space.sm,
  },
  grow: { flex: 1 },
  tight: { gap: space.xs },
  stack: { gap: space.md },
  box: { gap: space.xs, padding: space.md, borderRadius: radius.control, backgroundColor: surfaces.control },
  /** To be read from a bench. */
  bigInput: { fontSize: 22, lineHeight: 28, fontWeight: '700' },
});
