import { type ReactNode, useState } from 'react';
import { StyleSheet, View } from 'react-native';
import { AppText } from '@/ui/AppText';
import { lines, radius, space, surfaces } from '@/ui/theme';
import { EditorAction } from '../kit/EditorAction';

interface HistoryListProps<Entry> {
  /** Newest first. */
  entries: readonly Entry[];
  /** How many show at first, and how many more with each press. */
  step: number;
  moreLabel: string;
  children: (entry: Entry, at: number) => ReactNode;
}

/** Years of entries, of which the member mostly wants the last few. */
export function HistoryList<Entry>({ entries, step, moreLabel, children }: HistoryListProps<Entry>) {
  const [count, setCount] = useState(step);
  return (
    <>
      {entries.slice(0, count).map(children)}
      {count < entries.length && (
        <EditorAction variant="quiet" label={moreLabel} onPress={() => setCount(count + step)} />
      )}
    </>
  );
}

export function HistoryEntry({ title, children }: { title: string; children: ReactNode }) {
  return (
    <View style={styles.entry}>
      <AppText variant="bodyStrong">{title}</AppText>
      {children}
    </View>
  );
}

const styles = StyleSheet.create({
  entry: {
    gap: space.xs,
    padding: space.md,
    borderRadius: radius.row,
    borderWidth: 1,
    borderColor: lines.soft,
    backgroundColor: surfaces.control,
  },
});
