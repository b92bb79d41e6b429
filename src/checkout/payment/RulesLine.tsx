import { StyleSheet } from 'react-native';
import { links } from '@/platform/links';
import type { SupplyEnrollment } from '@/supply/records/supplyEnrollment';
import { AppText } from '@/ui/AppText';
import { Tappable } from '@/ui/Tappable';

async function openRules(url: string) {
  if (url !== '—' && (await links.canOpen(url))) await links.open(url);
}

export function RulesLine({ rules: { title, version, url } }: Pick<SupplyEnrollment, 'rules'>) {
  const text = `${title} • версия ${version}`;
  if (!url) {
    return (
      <AppText variant="small" tone="muted">
        {text}
      </AppText>
    );
  }
  return (
    <Tappable role="link" aria-label={text} onPress={() => void openRules(url).catch(() => {})}>
      <AppText variant="small" tone="accent" style={styles.link}>
        {text}
      </AppText>
    </Tappable>
  );
}

const styles = StyleSheet.create({ link: { textDecorationLine: 'underline' } });
