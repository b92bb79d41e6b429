/*
 * Draws the membership application form, or a notice in its place once an application is under
 * review or approved. The state lives in a store from `createApplication`; the component
 * subscribes to it and hands the user's actions back. The applicant's fields arrive as props and
 * are passed on at the moment of a press, so the store keeps no copy of them.
 */
import { useState, useSyncExternalStore } from 'react';
import { StyleSheet, View } from 'react-native';
import { AppText } from '@/ui/AppText';
import { Button } from '@/ui/Button';
import { Checkbox } from '@/ui/Checkbox';
import { Notice } from '@/ui/Notice';
import { Tappable } from '@/ui/Tappable';
import { space } from '@/ui/theme';
import { AGE_LIMIT_TEXT } from '../applying';
import { linkStyles } from '../InlineLink';
import { useLegalBundle } from '../useLegalBundle';
import { type Applicant, isUnderage, missingFields } from './applicant';
import { createApplication } from './createApplication';
import { StatementWindows } from './StatementWindows';

interface SectionProps extends Applicant {
  membershipStatus: string;
  applicationStatus: string;
  /** Settles when the host has read the membership again. */
  onChanged?: () => Promise<unknown>;
}

/** Give it a `key` for each account: the acceptance and the request id are one person's. */
export default function MembershipApplicationSection({
  membershipStatus,
  applicationStatus,
  onChanged,
  ...applicant
}: SectionProps) {
  // The initializer runs once per mount, so later renders keep the same store, with its acceptance
  // and request id.
  const [application] = useState(createApplication);
  const state = useSyncExternalStore(application.subscribe, application.get);
  // Hooks have to run on every render, so this stands above the early returns. The flag is false
  // for a member, who gets no form.
  const bundle = useLegalBundle(application.bundle, membershipStatus !== 'member');

  // " Submitted " is read as "submitted". A status that matches none of the comparisons below, an
  // empty one included, leads to the form.
  const status = applicationStatus.trim().toLowerCase();
  // Membership outranks the application: a member sees nothing here even if the status still says
  // pending.
  if (membershipStatus === 'member') return null;
  if (status === 'submitted' || status === 'pending') {
    return (
      <Notice
        icon="clock-check-outline"
        title="Заявка отправлена"
        text="Заявление принято системой и ожидает рассмотрения. Членский кабинет появится после активации членства."
      />
    );
  }
  if (status === 'approved') {
    return (
      <Notice
        kind="success"
        icon="check-decagram-outline"
        title="Заявка одобрена"
        text="Обновите профиль — членский кабинет уже должен быть доступен."
      />
    );
  }

  // Worked out anew on each render, so the notices and the disabled button follow the profile as
  // it is edited. `submit` checks the same conditions again.
  const missing = missingFields(applicant);
  const underage = isUnderage(applicant);
  // Shared by the link and by the retry button in the statement window, so a retry uses the
  // applicant as last rendered.
  const openStatement = () => void application.openStatement(applicant);
  return (
    <View style={styles.form}>
      <View style={styles.acceptance}>
        <Checkbox
          label="Принять все условия"
          labelHidden
          checked={state.accepted}
          onChange={application.accept}
        />
        <Tappable role="link" style={styles.link} onPress={openStatement}>
          <AppText tone="accent" style={linkStyles.underlined}>
            Принял все условия
          </AppText>
        </Tappable>
      </View>
      {!!missing && <Notice text={`Сначала заполните: ${missing}.`} />}
      {underage && <Notice kind="warning" text={AGE_LIMIT_TEXT} />}
      {bundle.kind === 'loading' && <Notice kind="busy" text="Загружаем документы…" />}
      {bundle.kind === 'failed' && (
        <Notice
          kind="warning"
          text="Юридические документы не загрузились."
          action={{ label: 'Обновить документы', onPress: application.bundle.load }}
        />
      )}
      <Button
        variant="secondary"
        label={state.submitting ? 'Подтверждаем…' : 'Подтвердить'}
        busy={state.submitting}
        disabled={!!missing || underage || !state.accepted || bundle.kind !== 'ready'}
        onPress={() => void application.submit(applicant, onChanged)}
      />
      <StatementWindows application={application} state={state} onRetry={openStatement} />
    </View>
  );
}

const styles = StyleSheet.create({
  form: { gap: space.sm },
  acceptance: { flexDirection: 'row', alignItems: 'center' },
  link: { flexShrink: 1 },
});
