import { StyleSheet, View } from 'react-native';
import { alerts } from '@/platform/alerts';
import { AppText } from '@/ui/AppText';
import { IconButton } from '@/ui/IconButton';
import { space } from '@/ui/theme';

const showRirHelp = (help: string) => alerts.show('RIR', help);

/** How hard the day's workout is, and what is meant by it. */
export function RirHelpRow({ intensity, help }: { intensity: string; help: string }) {
  if (!intensity && !help) return null;
  return (
    <View style={styles.row}>
      {!!intensity && (
        <AppText variant="smallStrong" style={styles.text}>
          {intensity}
        </AppText>
      )}
      {!!help && (
        <IconButton
          icon="help-circle-outline"
          tone="accent"
          label="Что значит RIR"
          onPress={() => showRirHelp(help)}
        />
      )}
    </View>
  );
}

const styles = StyleSheet.create({
  row: { flexDirection: 'row', alignItems: 'center', gap: space.xs },
  text: { flexShrink: 1 },
});
