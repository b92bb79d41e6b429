/*
 * Draws the member menu as a column of cards, each pushing its own route when pressed. The screen
 * itself keeps no state: the one line that changes is the share balance, which comes from a hook
 * and passes through `balanceText` into a card's subtitle. The two coaching cards are left out
 * altogether unless `coachingEnabled` is set.
 */
import { type Href, router } from 'expo-router';
import { StyleSheet, View } from 'react-native';
import { coachingEnabled } from '@/lib/coaching/coachingEnabled';
import { formatKopecks } from '@/lib/money';
import { FAINT_INK, PlainPage, PlainText } from '@/ui/PlainPage';
import { Tappable } from '@/ui/Tappable';
import { radius, space } from '@/ui/theme';
import { type ShareMenuBalance, useShareMenuBalance } from './useShareMenuBalance';

/**
 * Statuses whose text stands whatever the balance is. A status missing from this map falls through
 * to the balance itself.
 */
const BALANCE_TEXTS = new Map([
  ['not_opened', 'Счёт ещё не открыт'],
  ['error', 'Не удалось загрузить'],
  ['unauthenticated', 'Войдите в аккаунт'],
]);

/**
 * The status is asked first, so an error or a signed-out state hides even a balance that came with
 * it. After that only null means loading: a balance of 0 is a real amount and is formatted, hence
 * the comparison with null.
 */
function balanceText({ balance, status }: ShareMenuBalance): string {
  const text = BALANCE_TEXTS.get(status);
  if (text) return text;
  return balance === null ? 'Загрузка состояния…' : `${formatKopecks(balance)} доступно`;
}

export function MoreScreen() {
  const balance = useShareMenuBalance(true);
  return (
    <PlainPage>
      <View>
        <PlainText variant="title" role="heading">
          Меню
        </PlainText>
        <PlainText color={FAINT_INK}>Профиль, подключения и поддержка</PlainText>
      </View>
      {coachingEnabled && (
        <>
          <MenuCard
            title="Тренерская программа"
            subtitle="Подопечные и доступ к профилю"
            route="/more/coaching"
          />
          <MenuCard
            title="Рейтинг тренеров"
            subtitle="Отзывы, результаты и сопровождение"
            route="/more/trainers"
          />
        </>
      )}
      <MenuCard title="Паевой фонд" subtitle={balanceText(balance)} route="/more/coaching-fund" />
      <MenuCard title="Профиль" subtitle="Личные данные и параметры" route="/profile" />
      <MenuCard
        title="Инструкции"
        subtitle="Как работает система и основные термины"
        route="/more/instructions"
      />
      <MenuCard
        title="Мои подключения"
        subtitle="Активные модули, история и документы"
        route="/more/connections"
      />
      <MenuCard title="Доставка" subtitle="Треки, статусы и движение отправлений" route="/more/delivery" />
      <MenuCard title="Поддержка" subtitle="Помощь и обратная связь" route="/more/support" />
    </PlainPage>
  );
}

/**
 * Pushes the route instead of replacing the menu, so going back from the opened page returns here.
 */
function MenuCard({ title, subtitle, route }: { title: string; subtitle: string; route: Href }) {
  return (
    <Tappable onPress={() => router.push(route)} style={styles.card}>
      <PlainText variant="bodyStrong">{title}</PlainText>
      <PlainText variant="small" color={FAINT_INK}>
        {subtitle}
      </PlainText>
    </Tappable>
  );
}

const styles = StyleSheet.create({
  card: { padding: space.md, borderRadius: radius.control, borderWidth: 1, borderColor: '#d8d8d8' },
});
