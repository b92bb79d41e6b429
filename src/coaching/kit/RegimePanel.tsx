import { type ReactNode, useState } from 'react';
import { StyleSheet, View } from 'react-native';
import { editorStyle } from './editorStyle';

/** The content of a tab: made when the tab is first chosen, and from then on kept with all that was typed into it. */
export function RegimePanel({ active, children }: { active: boolean; children: ReactNode }) {
  const [wasActive, setWasActive] = useState(active);
  if (active && !wasActive) setWasActive(true);
  if (!active && !wasActive) return null;
  return (
    <View aria-hidden={!active} style={[editorStyle.section, !active && styles.hidden]}>
      {children}
    </View>
  );
}

const styles = StyleSheet.create({ hidden: { display: 'none' } });
