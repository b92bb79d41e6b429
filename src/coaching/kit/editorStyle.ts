import { StyleSheet } from 'react-native';
import { space } from '@/ui/theme';

/** How the coaching screens group things. Panels, texts and buttons are those of all screens: `Card`, `AppText`, `Button`. */
export const editorStyle = StyleSheet.create({
  section: { gap: space.md },
  row: {
    flexDirection: 'row',
    flexWrap: 'wrap',
    alignItems: 'flex-start',
    columnGap: space.sm,
    rowGap: space.md,
  },
});
