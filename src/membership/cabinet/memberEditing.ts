import { formatBirthDateInput } from '@/lib/birthDate';
import { changedFields } from '@/lib/changedFields';
import { heldProfile } from '@/lib/membership/heldMembership';
import { alerts } from '@/platform/alerts';
import { alertUnderage, REFUSALS } from '../applying';
import { failureMessage } from '../failureMessage';
import { type CabinetContact, saveContact } from './cabinetClient';
import { type CabinetData, formOf, isPersonUnknown, storedFormOf } from './cabinetData';
import {
  extractRuPhoneDigits,
  isCompletePhone,
  normalizeRuPhoneInput,
  phoneAfterTyping,
} from './cabinetPhone';
import { birthDayOf, type MemberForm, objectionToAddress, objectionToPerson } from './memberForm';

const isEmpty = (fields: object) => Object.keys(fields).length === 0;

export function createMemberEditing(data: CabinetData) {
  /** What the form has begun with. */
  let opened: Partial<MemberForm> = {};

  function type(fields: Partial<MemberForm>) {
    data.patch({ typed: { ...data.get().typed, ...fields } });
  }

  function startEditing() {
    const state = data.get();
    // Pressed again below an open form, which is no new beginning.
    if (state.editing && !isEmpty(state.typed)) return;
    // The form holds still while it is edited, unless its fields are empty only for want of an answer.
    opened = isPersonUnknown(state) ? state.typed : formOf(state);
    data.patch({ editing: true, typed: opened });
  }

  const stopEditing = () => data.patch({ editing: false, changingPhone: false, typed: {} });

  /** From the confirmed number on, whatever else was shown. */
  function startPhoneChange() {
    type({ phone: normalizeRuPhoneInput(data.get().status?.user.phone ?? '') });
    data.patch({ changingPhone: true });
  }

  /** The phone's own save leaves the other fields as they are being typed. */
  function finishPhone() {
    const { phone: _, ...others } = data.get().typed;
    if (isEmpty(changedFields(others, storedFormOf(data.get())))) stopEditing();
    else data.patch({ changingPhone: false, typed: others });
  }

  function save(
    what: 'phone' | 'profile',
    readContact: () => CabinetContact | Promise<CabinetContact>,
    success: readonly [title: string, text: string],
    failureTitle: string,
  ) {
    return data.write(
      what,
      async (isSameMember) => {
        const { userId } = data.get();
        const record = await saveContact(userId, await readContact());
        // Or a refresh without an answer would bring the old values back, and the next save would store them.
        if (isSameMember()) await heldProfile.replace(userId, record);
        await data.load();
        if (what === 'phone') finishPhone();
        else stopEditing();
        if (isSameMember()) alerts.show(...success);
      },
      (error) => {
        const message = failureMessage(error);
        return message.includes(REFUSALS.underage) ? alertUnderage() : alerts.show(failureTitle, message);
      },
    );
  }

  async function saveMemberPhone() {
    const { phone } = formOf(data.get());
    if (!isCompletePhone(phone))
      return alerts.show('Некорректный телефон', 'Укажите корректный номер телефона.');
    await save(
      'phone',
      () => ({ phone: extractRuPhoneDigits(phone) }),
      ['Сохранено', 'Контактный телефон обновлён.'],
      'Не удалось сохранить телефон',
    );
  }

  /** The whole form is sent, and another phone may have changed what was left alone here. */
  async function latestContact(): Promise<CabinetContact> {
    const changes = changedFields(data.get().typed, opened);
    await data.load();
    const state = data.get();
    const form = state.offline ? formOf(state) : { ...storedFormOf(state), ...changes };
    return {
      full_name: form.fullName.trim(),
      phone: extractRuPhoneDigits(form.phone),
      email: form.email.trim(),
      birth_date: birthDayOf(form),
      address_line: form.addressLine.trim(),
      city: form.city.trim(),
      // Left out, it keeps a stored code that the member could not see.
      postal_code: form.postalCode.trim() || (isPersonUnknown(state) ? undefined : null),
      country: form.country.trim(),
    };
  }

  async function saveMemberProfileChanges() {
    const form = formOf(data.get());
    const objection = objectionToPerson(form) ?? objectionToAddress(form);
    if (objection) {
      const { field, title, text } = objection;
      return alerts.show(title, text, [{ text: 'Понятно', onPress: () => data.patch({ asked: { field } }) }]);
    }
    await save(
      'profile',
      latestContact,
      ['Данные обновлены', 'Профиль членства сохранён.'],
      'Не удалось сохранить профиль',
    );
  }

  return {
    type,
    typePhone: (text: string) => type({ phone: phoneAfterTyping(formOf(data.get()).phone, text) }),
    typeBirthDate: (text: string) =>
      type({ birthDate: formatBirthDateInput(text), isBirthDateGuessed: false }),
    startEditing,
    stopEditing,
    startPhoneChange,
    saveMemberPhone,
    saveMemberProfileChanges,
  };
}
