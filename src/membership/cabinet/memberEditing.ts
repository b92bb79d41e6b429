import { formatBirthDateInput } from '@/lib/birthDate';
import { heldProfile } from '@/lib/membership/heldMembership';
import { alerts } from '@/platform/alerts';
import { alertUnderage, REFUSALS } from '../applying';
import { failureMessage } from '../failureMessage';
import { type CabinetContact, saveContact } from './cabinetClient';
import { type CabinetData, formOf, isPersonUnknown, storedFormOf } from './cabinetData';
import { extractRuPhoneDigits, isCompletePhone, phoneAfterTyping } from './cabinetPhone';
import { birthDayOf, type MemberForm, objectionToAddress, objectionToPerson } from './memberForm';

export function createMemberEditing(data: CabinetData) {
  const type = (fields: Partial<MemberForm>) => data.patch({ typed: { ...data.get().typed, ...fields } });
  const stopEditing = () => data.patch({ editing: false, changingPhone: false, typed: {} });

  function startEditing() {
    const state = data.get();
    // The form holds still while it is edited, unless its fields are empty only for want of an answer.
    data.patch({ editing: true, typed: isPersonUnknown(state) ? state.typed : formOf(state) });
  }

  /** The phone's own save leaves the other fields as they are being typed. */
  function finishPhone() {
    const { phone: _, ...others } = data.get().typed;
    const stored = storedFormOf(data.get());
    const isTouched = Object.entries(others).some(
      ([name, value]) => value !== stored[name as keyof MemberForm],
    );
    if (isTouched) data.patch({ changingPhone: false, typed: others });
    else stopEditing();
  }

  function save(
    what: 'phone' | 'profile',
    contact: CabinetContact,
    success: readonly [title: string, text: string],
    failureTitle: string,
  ) {
    return data.write(
      what,
      async (isSameMember) => {
        const { userId } = data.get();
        const record = await saveContact(userId, contact);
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
      { phone: extractRuPhoneDigits(phone) },
      ['Сохранено', 'Контактный телефон обновлён.'],
      'Не удалось сохранить телефон',
    );
  }

  async function saveMemberProfileChanges() {
    const form = formOf(data.get());
    const objection = objectionToPerson(form) ?? objectionToAddress(form);
    if (objection) {
      const { field, title, text } = objection;
      return alerts.show(title, text, [{ text: 'Понятно', onPress: () => data.patch({ asked: { field } }) }]);
    }
    const contact = {
      full_name: form.fullName.trim(),
      phone: extractRuPhoneDigits(form.phone),
      email: form.email.trim(),
      birth_date: birthDayOf(form),
      address_line: form.addressLine.trim(),
      city: form.city.trim(),
      // Left out, it keeps a stored code that the member could not see.
      postal_code: form.postalCode.trim() || (isPersonUnknown(data.get()) ? undefined : null),
      country: form.country.trim(),
    };
    await save(
      'profile',
      contact,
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
    startPhoneChange: () => data.patch({ changingPhone: true }),
    saveMemberPhone,
    saveMemberProfileChanges,
  };
}
