import { StyleSheet, View } from 'react-native';
import type { ShareAccount } from '@/coaching/clients/records/shareAccount';
import { rub } from '@/coaching/clients/roubles';
import { AppText } from '@/ui/AppText';
import { Notice } from '@/ui/Notice';
import { ProgressBar } from '@/ui/ProgressBar';
import { space } from '@/ui/theme';
import { CoachingFundArt } from './CoachingFundArt';

export function ShareBalance({
  available_minor: available,
  balance_minor: balance,
  reserved_minor: reserved,
  returned_minor: returned,
  return_blocked: isBlocked,
  backing_shortfall_minor: shortfall,
}: ShareAccount['account']) {
  return (
    <>
      <View style={styles.panel}>
        <AppText variant="small" tone="muted">
          Доступно к возврату
        </AppText>
        <AppText variant="display">{rub(available)}</AppText>
        <CoachingFundArt />
        <ProgressBar
          value={available}
          max={balance}
          label={`Доступно ${rub(available)} из ${rub(balance)}`}
        />
        <AppText variant="small" tone="soft">
          {`В\u00a0пае: ${rub(balance)} · В\u00a0заявках: ${rub(reserved)}`}
        </AppText>
        <AppText variant="small" tone="soft">{`Возвращено: ${rub(returned)}`}</AppText>
      </View>
      {isBlocked && (
        <Notice
          kind="warning"
          text={`Возврат временно недоступен. Расхождение ${shortfall === null ? '' : `${rub(shortfall)} `}покрывается будущими начислениями.`}
        />
      )}
    </>
  );
}

const styles = StyleSheet.create({ panel: { gap: space.sm } });
