/*
 * Shows the cooperative's contacts, its payment details and the topics to write about. Nothing is
 * loaded here: the details come from the `COOPERATIVE` constant and the rest is fixed text. Plain
 * values go through `Fact`, while the Telegram rows hand their address to the platform's link
 * opener.
 */
import { COOPERATIVE } from '@/lib/cooperative';
import { links } from '@/platform/links';
import { AppText } from '@/ui/AppText';
import { Card } from '@/ui/Card';
import { goBack } from '@/ui/goBack';
import { ListRow } from '@/ui/ListRow';
import { Screen } from '@/ui/Screen';
import { View } from 'react-native';

const { bank, feedbackBot } = COOPERATIVE;

/**
 * Label and value pairs in the order they are shown. The label also serves as the React key, so it
 * must stay unique within the list. `as const` makes every entry a fixed pair, which the
 * destructuring in the card relies on for its types.
 */
const REQUISITES = [
  ['Наименование', COOPERATIVE.legalName],
  ['Юридический адрес', COOPERATIVE.legalAddress],
  ['ИНН', COOPERATIVE.inn],
  ['ОГРН', COOPERATIVE.ogrn],
  ['Получатель', COOPERATIVE.shortName],
  ['Расчётный счёт', bank.account],
  ['Банк', bank.name],
  ['БИК', bank.bik],
  ['Корр. счёт', bank.correspondentAccount],
] as const;

export function SupportScreen() {
  return (
    <Screen title="Поддержка" onBack={() => goBack('/(tabs)')}>
      <AppText variant="small" tone="muted">
        Контакты, реквизиты и информация для связи по вопросам доступа, документов, оплаты и работы сервиса.
      </AppText>
      <Card title="Контакты">
        <Fact label="E-mail поддержки" value={COOPERATIVE.supportEmail} />
        <View>
          <TelegramRow title="По всем вопросам" url={COOPERATIVE.channelUrl} />
          <TelegramRow
            title="Сообщить об ошибке или предложить идею"
            subtitle={feedbackBot.handle}
            url={feedbackBot.url}
          />
        </View>
        <Fact label="Режим работы" value="Пн–Пт, 10:00–18:00" />
      </Card>
      <Card title="Реквизиты">
        {REQUISITES.map(([label, value]) => (
          <Fact key={label} label={label} value={value} />
        ))}
      </Card>
      <Card title="По каким вопросам писать">
        <AppText variant="small" tone="soft">
          Сюда можно обращаться по вопросам доступа к аккаунту, документов, ошибок в работе приложения,
          персональных данных, оплаты, возвратов и иных обращений, связанных с использованием сервиса.
        </AppText>
      </Card>
    </Screen>
  );
}

/**
 * The accessible label adds the messenger's name, which the visible title leaves out. Opening a
 * link can fail; the empty catch keeps that from becoming an unhandled rejection, and the row
 * stays as it was.
 */
function TelegramRow({ title, subtitle, url }: { title: string; subtitle?: string; url: string }) {
  return (
    <ListRow
      role="link"
      icon="send-circle-outline"
      title={title}
      subtitle={subtitle}
      aria-label={`${title} в Telegram`}
      onPress={() => void links.open(url).catch(() => {})}
    />
  );
}

/** Selectable: a member copies an account number rather than reading it out. */
function Fact({ label, value }: { label: string; value: string }) {
  // Only the value is selectable, so a copied account number doesn't bring its caption along.
  return (
    <View>
      <AppText variant="meta" tone="muted">
        {label}
      </AppText>
      <AppText selectable>{value}</AppText>
    </View>
  );
}
