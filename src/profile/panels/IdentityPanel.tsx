/*
 * Shows the personal data of the member or guest, with the membership application below it. The
 * form, account and standing come from `state`, while the typed email and its warning flag come
 * from the `access` store, which this panel subscribes to itself. Edits to personal fields leave
 * through `onEdit`; phone and birth date are put through their input masks first. The application
 * section gets the current form values, saved or not.
 */
import { useSyncExternalStore } from 'react';
import { birthDateToIso, formatBirthDateInput } from '@/lib/birthDate';
import { formatRussianPhoneInput } from '@/lib/phone';
import MembershipApplicationSection from '@/membership/application/MembershipApplicationSection';
import { Button } from '@/ui/Button';
import { Card } from '@/ui/Card';
import { Notice } from '@/ui/Notice';
import { TextField, type TextFieldProps } from '@/ui/TextField';
import { tones } from '@/ui/theme';
import type { FormChanges, Personal } from '../form/profileForm';
import { Badge } from '../screen/Badge';
import type { Chain } from '../screen/useTabView';
import type { EmailAccess } from '../state/createEmailAccess';
import type { FormState } from '../state/createFormStore';
import { FoldHeader, StepHeader } from './SectionHeader';

/** The draft keeps both in one entry of the secure store, and some phones refuse an entry over 2 KB. */
const MAX_NAME_LENGTH = 120;
const MAX_ADDRESS_LENGTH = 500;

/** The browser's word, which React Native translates for Android although its types don't list it. */
const BIRTH_DATE_HINT = 'bday' as TextFieldProps['autoComplete'];

/**
 * Shared by the folding and the plain header, so the block reads the same when the standing
 * changes.
 */
const HEADER = { title: 'Личные данные', text: 'Данные профиля и доступ' };

interface FieldsProps {
  state: FormState;
  /**
   * Knows the four personal fields only; `unlessLocked` decides whether a field asks for its link.
   */
  field: Chain<keyof Personal>;
  onEdit: (changes: FormChanges) => void;
}

interface IdentityPanelProps extends FieldsProps {
  access: EmailAccess;
  /**
   * Adds a notice about finishing the profile, and only while the block is open.
   */
  isRegistering: boolean;
  /** A member of the cooperative finds the block folded. */
  unfolded: boolean;
  onUnfold: (unfolded: boolean) => void;
  onSignIn: () => void;
  onApplied: () => Promise<void>;
}

export function IdentityPanel(props: IdentityPanelProps) {
  const { state, access, isRegistering, unfolded, onUnfold, field, onEdit, onSignIn, onApplied } = props;
  // An empty `userId` means that no email is confirmed yet. Then the sign-in button shows, and the
  // application gets the typed `input`, marked as unverified, in place of `email`.
  const { form, userId, email, standing, hasPersonalChanges } = state;
  const { input, needsAttention } = useSyncExternalStore(access.subscribe, access.get);
  // Folding is for members only. Anyone else has a plain header without a toggle, so the block
  // must stay open whatever `unfolded` says.
  const isOpen = unfolded || !standing.isMember;

  // The application section is keyed by the account's `email`, so a switch to another account
  // mounts it afresh and drops whatever state it held. Keying it by the typed `input` would do
  // that at every keystroke.
  return (
    <>
      {!userId && (
        <Button
          variant="secondary"
          compact
          style={{ alignSelf: 'stretch' }}
          label="Подтвердить почту для регистрации →"
          onPress={onSignIn}
        />
      )}
      <Card variant="rail" contentStyle={needsAttention && { borderColor: tones.warning }}>
        {standing.isMember ? (
          <FoldHeader
            {...HEADER}
            badge={<Badge text={hasPersonalChanges ? 'Изменено' : 'Сохранено'} good={!hasPersonalChanges} />}
            open={isOpen}
            onToggle={onUnfold}
          />
        ) : (
          <StepHeader {...HEADER} />
        )}
        {isOpen && isRegistering && (
          <Notice text="Чтобы мы могли принимать от вас платежи, заполните профиль до конца. Можно сделать это позже: во вкладке «План» уже доступен персональный план." />
        )}
        {isOpen && <PersonalFields state={state} field={field} onEdit={onEdit} />}
      </Card>
      <MembershipApplicationSection
        key={email}
        membershipStatus={standing.isMember ? 'member' : 'guest'}
        applicationStatus={standing.applicationStatus}
        fullName={form.name}
        email={userId ? email : input}
        emailVerified={Boolean(userId)}
        phone={form.phone}
        birthDateIso={birthDateToIso(form.birthDate)}
        correspondenceAddress={form.correspondenceAddress}
        onChanged={onApplied}
      />
    </>
  );
}

function PersonalFields({ state: { form, lockedFields }, field, onEdit }: FieldsProps) {
  // A locked field becomes read-only with a lock icon and never asks for its link, so the chain
  // isn't told of it. Only name and birth date go through this; phone and address stay editable
  // whatever `lockedFields` holds.
  const unlessLocked = (name: keyof Personal) =>
    lockedFields.includes(name) ? ({ readOnly: true, icon: 'lock-outline' } as const) : field(name);
  // The address has several lines, so Enter must start a new line there and not move on or submit.
  // Its three overrides have to stand after the spread of `field(...)`, or the chain's own props
  // would win.
  return (
    <>
      <TextField
        {...unlessLocked('name')}
        label="ФИО"
        placeholder="Фамилия Имя Отчество"
        autoComplete="name"
        autoCapitalize="words"
        autoCorrect={false}
        maxLength={MAX_NAME_LENGTH}
        value={form.name}
        onChangeText={(name) => onEdit({ name })}
      />
      {/* The mask bounds the length. A `maxLength` would cut a pasted "+7 (900) 123-45-67" before the mask saw it. */}
      <TextField
        {...field('phone')}
        label="Номер телефона"
        placeholder="+7 900 000-00-00"
        inputMode="tel"
        autoComplete="tel"
        value={form.phone}
        onChangeText={(text) => onEdit({ phone: formatRussianPhoneInput(text) })}
      />
      <TextField
        {...unlessLocked('birthDate')}
        label="Дата рождения"
        placeholder="ДД.ММ.ГГГГ"
        inputMode="numeric"
        autoComplete={BIRTH_DATE_HINT}
        value={form.birthDate}
        onChangeText={(text) => onEdit({ birthDate: formatBirthDateInput(text) })}
      />
      <TextField
        {...field('correspondenceAddress')}
        enterKeyHint="enter"
        submitBehavior="newline"
        onSubmitEditing={undefined}
        label="Адрес"
        placeholder="Регион, город, улица, дом, квартира"
        autoComplete="street-address"
        multiline
        maxLength={MAX_ADDRESS_LENGTH}
        value={form.correspondenceAddress}
        onChangeText={(text) => onEdit({ correspondenceAddress: text })}
      />
    </>
  );
}
