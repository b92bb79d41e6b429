import { birthDateToIso } from '@/lib/birthDate';
import { CHANGED_ELSEWHERE, changedFields } from '@/lib/changedFields';
import { createStore } from '@/lib/createStore';
import { getKnownFamily } from '@/lib/family/knownFamily';
import {
  familyPlanStoreQuery,
  familyWeekExpectations,
  hasActiveNutritionFamilyFromState,
} from '@/lib/family/nutritionFamily';
import { errorFields, log } from '@/lib/log';
import { heldProfile } from '@/lib/membership/heldMembership';
import { upsertMembershipProfile } from '@/lib/membership/membershipClient';
import { normalizeRussianPhoneE164 } from '@/lib/phone';
import { normalizedAvoidFoods } from '@/lib/plan/planQuery';
import { notePlanChanged } from '@/lib/planStore/notePlanChanged';
import { refreshPlanSnapshotAnew } from '@/lib/planStore/planRefresh';
import { getCachedProfile, saveProfile } from '@/lib/profile/profileStore';
import { ownIdentity } from '@/lib/session/authSession';
import { watchMember } from '@/lib/session/memberTurn';
import { clearAllShoppingListSnapshots } from '@/lib/shoppingListStore/shoppingListStore';
import { alerts } from '@/platform/alerts';
import { findFault } from '../form/findFault';
import {
  dietaryPatch,
  emptyForm,
  type FormChanges,
  type FormField,
  PERSONAL_FIELDS,
  profileChanges,
  restrictionsOf,
} from '../form/profileForm';
import { changesIn, type FormStore } from './createFormStore';
import type { TabView } from './tabView';

/** The new menu has to be on the phone before the member is in a kitchen without a signal. */
async function fetchFamilyMenu(userId: string) {
  const family = await getKnownFamily(userId);
  const { expectedFamilyId } = familyWeekExpectations(family, userId);
  if (hasActiveNutritionFamilyFromState(family))
    await refreshPlanSnapshotAnew(familyPlanStoreQuery(userId, expectedFamilyId));
}

export function createSaving(forms: FormStore, view: TabView, promptEmailConfirmation: () => void) {
  const saving = createStore(false);

  async function handleSave({ acceptsFewDays = false } = {}): Promise<void> {
    if (saving.get()) return;
    if (!forms.get().email) {
      await forms.keepDraft().catch(() => {});
      return promptEmailConfirmation();
    }
    if (!passesChecks(acceptsFewDays)) return;
    const isSameMember = watchMember();
    saving.set(true);
    try {
      const { elsewhere } = forms.get();
      await forms.load();
      const news = changedFields(forms.get().elsewhere, elsewhere);
      if (!isSameMember()) return;
      if (Object.keys(news).length > 0) alerts.show(...CHANGED_ELSEWHERE);
      // Only now is it known what the record really lacks.
      else if (passesChecks(acceptsFewDays)) await save(isSameMember);
    } catch (error) {
      log.warn('The profile was not saved', errorFields(error));
      await reportFailure(isSameMember());
    } finally {
      saving.set(false);
    }
  }

  function passesChecks(acceptsFewDays: boolean): boolean {
    const { form, isRecordRead, replaced } = forms.get();
    // Whoever opened the tab offline has no phone and no birth date in the form, and should not have to type them.
    const isUnknown = (field: FormField) => !isRecordRead && !(field in replaced);
    const fault = findFault(form, { acceptsFewDays, unknown: PERSONAL_FIELDS.filter(isUnknown) });
    if (fault?.field === 'trainingDaysPref') {
      alerts.show('Velmo рекомендует 3+ тренировок', fault.message, [
        { text: 'Изменить', style: 'cancel' },
        { text: 'Сохранить', onPress: () => void handleSave({ acceptsFewDays: true }) },
      ]);
    } else if (fault) {
      view.reveal(fault.field);
      alerts.show('Ошибка', fault.message, [{ text: 'Понятно', onPress: () => view.focus(fault.field) }]);
    }
    return !fault;
  }

  async function save(isSameMember: () => boolean) {
    const { form, userId, replaced } = forms.get();
    if (!userId || userId !== (await ownIdentity())) throw new Error('user_auth_required');
    const sent = changesIn(forms.get());
    const avoidedBefore = normalizedAvoidFoods(await getCachedProfile());
    const [profile, record] = await Promise.allSettled([
      saveProfile((newest) => profileChanges(form, replaced, newest)),
      saveContact(userId, sent, isSameMember),
    ]);
    if (profile.status === 'rejected') throw profile.reason;
    // In a shop without a signal, a kept list would still say to buy what the member must not eat any more.
    if (normalizedAvoidFoods(profile.value).some((food) => !avoidedBefore.includes(food)))
      await clearAllShoppingListSnapshots().catch(() => {});
    void notePlanChanged({ userId }).then(() => fetchFamilyMenu(userId));
    if (record.status === 'rejected') throw record.reason;
    if (!isSameMember()) return;

    forms.markSaved(sent);
    await forms.updateDraft();
    view.showSaved();
  }

  async function saveContact(userId: string, sent: FormChanges, isSameMember: () => boolean) {
    const { name, phone, birthDate, correspondenceAddress } = sent;
    const { email, isRecordRead, standing } = forms.get();
    const contact = {
      full_name: name?.trim(),
      phone: phone && normalizeRussianPhoneE164(phone),
      birth_date: birthDate && birthDateToIso(birthDate),
      correspondence_address: correspondenceAddress?.trim(),
      // An application needs the confirmed address. Members may have given another one in their cabinet.
      email: isRecordRead && !standing.isMember ? email : undefined,
    };
    if (Object.values(contact).every((value) => value === undefined)) return;
    const record = await upsertMembershipProfile(userId, contact);
    // Or a look at the tab without a connection would bring the old phone and address back.
    if (isSameMember()) await heldProfile.replace(userId, record);
  }

  async function reportFailure(isSameMember: boolean) {
    const isKept =
      isSameMember &&
      (await forms.keepDraft().then(
        () => true,
        () => false,
      ));
    alerts.show(
      'Не удалось сохранить профиль',
      `Проверьте соединение и попробуйте ещё раз.${isKept ? ' Черновик на устройстве сохранён.' : ''}`,
    );
  }

  async function resetDietary(): Promise<void> {
    const isSameMember = watchMember();
    const before = restrictionsOf(forms.get().form);
    const none = restrictionsOf(emptyForm());
    forms.edit(none);
    try {
      await saveProfile({ dietary: dietaryPatch(none) });
      if (!isSameMember()) return;
      const { userId } = forms.get();
      if (userId) void notePlanChanged({ userId });
      forms.markSaved(none);
      await forms.updateDraft().catch(() => {});
    } catch {
      if (isSameMember()) forms.edit(before);
      alerts.show('Не удалось сохранить', 'Ограничения не изменены. Попробуй ещё раз.');
    }
  }

  return { get: saving.get, subscribe: saving.subscribe, handleSave, resetDietary };
}
