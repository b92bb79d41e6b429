/*
 * Draws the cabinet's membership application: the profile data, the income questions, the
 * statement with its linked documents and the acceptance, and apart from these the button that
 * sends it. Answers and acceptance live in the cabinet's application store, and the load state of
 * the documents in its bundle. Both components read them through `useApplication`, so the button
 * follows what is entered in the view without anything being passed between them.
 */
import { useSyncExternalStore } from 'react';
import { StyleSheet, View } from 'react-native';
import { COOPERATIVE } from '@/lib/cooperative';
import { AppText } from '@/ui/AppText';
import { Button } from '@/ui/Button';
import { Card } from '@/ui/Card';
import { Checkbox } from '@/ui/Checkbox';
import { Notice } from '@/ui/Notice';
import { Segmented } from '@/ui/Segmented';
import { space } from '@/ui/theme';
import { InfoRow } from '../InfoRow';
import { InlineLink } from '../InlineLink';
import { isProfileComplete } from './cabinetApplication';
import { formOf } from './cabinetData';
import type { CabinetProps } from './cabinetProps';
import type { Cabinet } from './createCabinet';
import { buildIncomeStatementRu, INCOME_QUESTIONS, isAnswered } from './income';
import { Section } from './Section';

/**
 * The options carry strings, so an answer is turned into "true" or "false" for display and
 * compared with "true" on a press. An answer that is neither boolean matches no option, and none
 * is selected.
 */
const YES_OR_NO = [
  { value: 'true', label: 'Да' },
  { value: 'false', label: 'Нет' },
];

/**
 * Joins two subscriptions, so a change in either store renders the caller again. Of the bundle
 * only `kind` is passed on, because nothing here uses the documents' content.
 */
function useApplication({ application, bundle }: Cabinet) {
  return {
    ...useSyncExternalStore(application.subscribe, application.get),
    documents: useSyncExternalStore(bundle.subscribe, bundle.get).kind,
  };
}

export function ApplicationView({ cabinet, state }: CabinetProps) {
  const { application, reader } = cabinet;
  const { answers, accepted, documents } = useApplication(cabinet);
  // Shown for checking only: these rows have no inputs, and the button under them leads to the
  // personal data while the profile is incomplete.
  const form = formOf(state);
  // A plain function that returns an element, so each link can be placed in the middle of the
  // sentence below. The code tells the reader which document to open.
  const link = (label: string, code: string) => (
    <InlineLink label={label} onPress={() => reader.openMembershipDocument(code)} />
  );

  // The red reminder stays until the income questions are answered, and the notice under it is
  // rebuilt from the current answers. Neither these nor the acceptance disable the preview button,
  // so the statement can be opened before everything is filled in.
  return (
    <>
      <Section title="Данные из профиля" subtitle="Изменяются во вкладке «Профиль»">
        <InfoRow label="ФИО" value={form.fullName} />
        <InfoRow label="Дата рождения" value={form.birthDate} />
        <InfoRow label="E-mail" value={form.email} />
        <InfoRow label="Адрес для корреспонденции" value={form.correspondenceAddress} />
        {!isProfileComplete(state) && (
          <Button
            variant="secondary"
            label="Заполнить профиль до конца"
            onPress={cabinet.ways.openPersonalData}
          />
        )}
      </Section>

      <Section
        title="Сведения для заявления"
        subtitle="п. 1 ст. 10 Закона № 3085-1. Обязывает нас об этом спрашивать."
      >
        {INCOME_QUESTIONS.map(({ name, label }) => (
          <View key={name} style={styles.question}>
            <AppText aria-hidden variant="smallStrong" tone="soft">
              {label}
            </AppText>
            <Segmented
              label={label}
              options={YES_OR_NO}
              selected={String(answers[name])}
              onPress={(value) => application.answer(name, value === 'true')}
            />
          </View>
        ))}
        {!isAnswered(answers) && (
          <AppText variant="small" tone="danger">
            Заполните сведения для заявления
          </AppText>
        )}
        <Notice text={buildIncomeStatementRu(answers)} />
      </Section>

      <Card title="Заявление">
        <AppText tone="soft" style={styles.statement}>
          Прошу принять меня в пайщики {COOPERATIVE.shortName}. Подтверждаю сведения, указанные выше, и
          принимаю {link('Устав', 'membership_charter')}, {link('Регламент', 'membership_regulations')},
          правила {link('ЭДО', 'membership_edo')} и {link('правовой режим платежей', 'payment_legal_regime')}.
          Электронная отметка и отправка заявления фиксируются с версиями документов, временем, заявлением и
          аккаунтом пользователя.
        </AppText>
        {documents === 'failed' && (
          <Notice
            kind="error"
            text="Юридические документы не загрузились. Отправка заявления временно недоступна."
            action={{ label: 'Обновить документы', onPress: cabinet.bundle.load }}
          />
        )}
        <Checkbox label="Принял все условия" checked={accepted} onChange={application.accept} />
        <Button
          variant="secondary"
          icon="file-document-outline"
          label="Посмотреть заявление"
          onPress={reader.openApplicationPreview}
        />
      </Card>
    </>
  );
}

/**
 * Makes its own subscriptions, so it can be placed away from the form and still enable itself when
 * the last answer or the acceptance is given.
 */
export function SendApplicationButton({ cabinet, state }: CabinetProps) {
  const { answers, accepted, documents } = useApplication(cabinet);
  // All of these must hold at once. With a complete profile, full answers and the box ticked, the
  // button still stays disabled until the documents are ready, so a failed load blocks sending
  // until a reload succeeds.
  const maySend = isProfileComplete(state) && isAnswered(answers) && accepted && documents === 'ready';
  // Progress is taken from `state.busy` of the cabinet, not from the application store, and sets
  // both the label and the busy look.
  return (
    <Button
      label={state.busy ? 'Отправляем заявку…' : 'Отправить заявку'}
      busy={!!state.busy}
      disabled={!maySend}
      onPress={cabinet.application.submitApplication}
    />
  );
}

const styles = StyleSheet.create({ question: { gap: space.xs }, statement: { lineHeight: 26 } });
