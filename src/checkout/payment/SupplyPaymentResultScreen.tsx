import { useNavigation } from 'expo-router';
import { StackActions } from 'expo-router/react-navigation';
import { useEffect } from 'react';
import { StyleSheet, View } from 'react-native';
import { outdateSupplyPrograms } from '@/supply/snapshots/supplyProgramSnapshots';
import { AppText } from '@/ui/AppText';
import { Button } from '@/ui/Button';
import { Card } from '@/ui/Card';
import { Icon } from '@/ui/Icon';
import { Screen } from '@/ui/Screen';
import { Tappable } from '@/ui/Tappable';
import { space } from '@/ui/theme';

const RESULTS = {
  success: {
    icon: 'check-circle-outline',
    tone: 'success',
    title: 'Оплата прошла успешно',
    message: 'Платёж принят. Можно закрыть это окно и вернуться к модулям.',
  },
  fail: {
    icon: 'alert-circle-outline',
    tone: 'warning',
    title: 'Оплата не завершена',
    message: 'Платёж не был завершён или был отменён. Можно закрыть это окно и попробовать снова.',
  },
  unknown: {
    icon: 'information-outline',
    tone: 'accent',
    title: 'Статус оплаты неизвестен',
    message: 'Не удалось точно определить результат оплаты.',
  },
} as const;

/** Where the bank's page sends the member back to. It only repeats what that page says: the order asks the service. */
export function SupplyPaymentResultScreen({ status }: { status: string }) {
  const word = status.toLowerCase();
  const { icon, tone, title, message } = RESULTS[word === 'success' || word === 'fail' ? word : 'unknown'];
  const navigation = useNavigation();
  // The order that would learn of the payment is gone if the phone has closed the app meanwhile.
  useEffect(outdateSupplyPrograms, []);

  /** To the supply tab as it was left: an order that waits there for its money finds out by itself. */
  const handleClose = () =>
    navigation.getParent()?.dispatch(StackActions.popTo('(tabs)', { screen: 'supply' }));

  return (
    <Screen scroll={false}>
      {/* For a tap beside the card. Whoever can't see has the button. */}
      <Tappable
        aria-hidden
        tabIndex={-1}
        focusable={false}
        style={StyleSheet.absoluteFill}
        onPress={handleClose}
      />
      <View style={styles.middle}>
        <Card variant="hero" contentStyle={styles.card}>
          <Icon name={icon} size={40} tone={tone} />
          <AppText variant="heading" role="heading" centered>
            {title}
          </AppText>
          <AppText tone="soft" centered>
            {message}
          </AppText>
          <Button label="Закрыть" onPress={handleClose} style={styles.button} />
        </Card>
      </View>
    </Screen>
  );
}

const styles = StyleSheet.create({
  middle: { flexGrow: 1, justifyContent: 'center', padding: space.lg, pointerEvents: 'box-none' },
  card: { alignItems: 'center', padding: space.xl },
  button: { alignSelf: 'stretch', justifyContent: 'center', marginTop: space.sm },
});
