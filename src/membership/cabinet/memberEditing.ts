import { birthDateToIso, formatBirthDateInput } from '@/lib/birthDate';
import { CHANGED_ELSEWHERE, changedFields } from '@/lib/changedFields';
import { failureText, messageOf } from '@/lib/failureText';
import { heldProfile } from '@/lib/membership/heldMembership';
import { alerts } from '@/platform/alerts';
import { alertUnderage, REFUSALS, UNKNOWN_FAILURE } from '../applying';
import { saveContact } from './cabinetClient';
import { type CabinetData, changedElsewhere, formOf, isPersonUnknown, storedValues } from './cabinetData';
import {
  extractRuPhoneDigits,
  isCompletePhone,
  normalizeRuPhoneInput,
  phoneAfterTyping,
} from './cabinetPhone';
import {
  EDITED_FIELDS,
  type EditedField,
  type MemberForm,
  objectionsToAddress,
  objectionsToPerson,
} from './memberForm';
import { typedMemberData } from './typedMemberData';

const isEmpty = (fields: object) => Object.keys(fields).length === 0;

/** Holds only what was typed: of all other fields the service may have something newer than this phone. */
const contactOf = (typed: Partial<MemberForm>) => ({
  full_name: typed.fullName?.trim(),
  phone: typed.phone && extractRuPhoneDigits(typed.phone),
  email: typed.email?.trim(),
  birth_date: typed.birthDate && birthDateToIso(typed.birthDate),
  address_line: typed.addressLine?.trim(),
  city: typed.city?.trim(),
  postal_code: typed.postalCode === undefined ? undefined : typed.postalCode.trim() || null,
  country: typed.country?.trim(),
});

export function createMemberEditing(data: CabinetData) {
  function type(fields: Partial<MemberForm>) {
    const state = data.get();
    data.patch({
      typed: { ...state.typed, ...fields },
      replaced: { ...storedValues(fields, state), ...state.replaced },
    });
    keep();
  }

  function keep() {
    const { editing, userId, typed, replaced } = data.get();
    if (!editing) return;
    const changes = changedFields(typed, replaced);
    if (isEmpty(changes)) typedMemberData.drop(userId);
    else typedMemberData.keep(userId, { changes, replaced });
  }

  function startEditing() {
    const state = data.get();
    // Pressed again below an open form, which is no new beginning.
    if (state.editing) return;
    const { changes, replaced } = state.unsaved;
    // A save whose answer was lost may have reached the service after all.
    const typed = changedFields(changes, storedValues(changes, state));
    data.patch({ editing: true, typed, replaced, isRecalled: !isEmpty(typed) });
  }

  function discardDraft() {
    typedMemberData.drop(data.get().userId);
    data.patch({ typed: {}, replaced: {}, unsaved: { changes: {}, replaced: {} }, isRecalled: false });
  }

  function stopEditing() {
    discardDraft();
    data.patch({ editing: false, changingPhone: false });
  }

  /** From the confirmed number on, whatever else was shown. */
  function startPhoneChange() {
    type({ phone: normalizeRuPhoneInput(data.get().status?.user.phone ?? '') });
    data.patch({ changingPhone: true });
  }

  /** The phone's own save leaves the other fields as they are being typed. */
  function finishPhone() {
    const { phone: _typed, ...typed } = data.get().typed;
    const { phone: _replaced, ...replaced } = data.get().replaced;
    if (isEmpty(changedFields(typed, replaced))) return stopEditing();
    data.patch({ changingPhone: false, typed, replaced });
    keep();
  }

  const wayTo = (field: EditedField) => [
    { text: 'Понятно', onPress: () => data.patch({ asked: { field } }) },
  ];

  function save(
    what: 'phone' | 'profile',
    changes: Partial<MemberForm>,
    success: readonly [title: string, text: string],
    failureTitle: string,
  ) {
    return data.write(
      what,
      async (isSameMember) => {
        const { userId } = data.get();
        const known = changedElsewhere(data.get());
        await data.load();
        if (!isSameMember()) return;
        const news = changedFields(changedElsewhere(data.get()), known);
        const field = EDITED_FIELDS.find((name) => name in news && name in changes);
        if (field) return alerts.show(...CHANGED_ELSEWHERE, wayTo(field));
        const record = await saveContact(userId, contactOf(changes));
        // Or a refresh without an answer would bring the old values back, and the next save would store them.
        if (isSameMember()) await heldProfile.replace(userId, record);
        await data.load();
        if (what === 'phone') finishPhone();
        else stopEditing();
        if (isSameMember()) alerts.show(...success);
      },
      (error) =>
        messageOf(error).includes(REFUSALS.underage)
          ? alertUnderage()
          : alerts.show(failureTitle, failureText(error, UNKNOWN_FAILURE)),
    );
  }

  async function saveMemberPhone() {
    const { phone } = formOf(data.get());
    if (!isCompletePhone(phone))
      return alerts.show('Некорректный телефон', 'Укажите корректный номер телефона.');
    await save(
      'phone',
      { phone },
      ['Сохранено', 'Контактный телефон обновлён.'],
      'Не удалось сохранить телефон',
    );
  }

  async function saveMemberProfileChanges() {
    const state = data.get();
    const form = formOf(state);
    // Whose data can't be read just now isn't asked for them again.
    const objection = [...objectionsToPerson(form), ...objectionsToAddress(form)].find(
      ({ field }) => field in state.typed || !isPersonUnknown(state),
    );
    if (objection) {
      const { field, title, text } = objection;
      return alerts.show(title, text, wayTo(field));
    }
    const changes = changedFields(state.typed, state.replaced);
    if (isEmpty(changes)) return stopEditing();
    await save(
      'profile',
      changes,
      ['Данные обновлены', 'Профиль членства сохранён.'],
      'Не удалось сохранить профиль',
    );
  }

  return {
    type,
    typePhone: (text: string) => type({ phone: phoneAfterTyping(formOf(data.get()).phone, text) }),
    typeBirthDate: (text: string) => type({ birthDate: formatBirthDateInput(text) }),
    startEditing,
    stopEditing,
    discardDraft,
    startPhoneChange,
    saveMemberPhone,
    saveMemberProfileChanges,
  };
}
