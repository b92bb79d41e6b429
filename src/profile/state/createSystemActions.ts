import { eraseLocalData } from '@/lib/accountDeletion/purge';
import { createStore } from '@/lib/createStore';
import { failureText, isRefusal, messageOf } from '@/lib/failureText';
import { errorFields, log } from '@/lib/log';
import { memberStores } from '@/lib/memberStores';
import { clearPlanRequestCache } from '@/lib/planStore/planRequestCache';
import { clearPlanStoreForUser } from '@/lib/planStore/planStore';
import { profileOwner } from '@/lib/profile/profileRecord';
import { getCachedProfile } from '@/lib/profile/profileStore';
import { clearProgressSnapshot } from '@/lib/progress/progressSnapshotStore';
import { getAuthSession, ownIdentity, signedInUserId } from '@/lib/session/authSession';
import { watchMember } from '@/lib/session/memberTurn';
import { alerts } from '@/platform/alerts';
import { keyValueStore } from '@/platform/keyValueStore';
import type { FormStore } from './createFormStore';
import { eraseAccountOnService, resetPlanOnService } from './systemClient';

export type SystemActions = ReturnType<typeof createSystemActions>;

/** The two things that cannot be undone. Each asks first; the state names the one that is running. */
export function createSystemActions(forms: FormStore) {
  const running = createStore<'reset' | 'erasure' | null>(null);

  async function resetPlan() {
    const isSameMember = watchMember();
    const userId = profileOwner(await getCachedProfile());
    if (!userId) return alerts.show('Ошибка', 'Не удалось определить пользователя для сброса плана.');
    await resetPlanOnService(userId);
    await clearPlanStoreForUser(userId);
    if (!isSameMember()) return;
    await Promise.all([
      keyValueStore.removeMany([...memberStores.planStart.keys, ...memberStores.bodyFat.keys]),
      clearPlanRequestCache(),
      clearProgressSnapshot(userId),
    ]);
    forms.unlockWeight();
    alerts.show('План сброшен', 'Открой вкладку «План» — он вернётся к стартовому состоянию.');
  }

  async function eraseEverything() {
    const session = await getAuthSession();
    const userId = signedInUserId(session);
    const outcome = await eraseAccountOnService(session);
    log.debug('The account is gone from the service', { outcome });
    // Somebody else may have signed in while we waited, and the phone now holds their data.
    if (![userId, ''].includes(await ownIdentity())) return;

    forms.forget();
    await eraseLocalData(userId, 'has_seen_welcome').finally(forms.load);
    alerts.show(
      'Готово',
      outcome === 'erased'
        ? 'Все данные удалены. Профиль сброшен.'
        : 'Локальные данные очищены. Backend уже не видит эту учётную запись.',
    );
  }

  async function run(action: 'reset' | 'erasure') {
    running.set(action);
    try {
      await (action === 'reset' ? resetPlan() : eraseEverything());
    } catch (error) {
      log.warn('A system action failed', { action, ...errorFields(error) });
      const [refusal, otherwise] =
        action === 'reset'
          ? [String(error), 'Не удалось сбросить план.']
          : [messageOf(error), 'Не удалось удалить данные.'];
      alerts.show('Ошибка', isRefusal(error) ? refusal : failureText(error, otherwise));
    }
    running.set(null);
  }

  function handleResetPlan() {
    alerts.show(
      'Сбросить план к первому дню?',
      'Планер вернётся к старту недели. Профиль, членство и аккаунт не удаляются.',
      [
        { text: 'Отмена', style: 'cancel' },
        { text: 'Сбросить', style: 'destructive', onPress: () => void run('reset') },
      ],
    );
  }

  function handleHardDeleteEverything() {
    alerts.show(
      'Удалить все данные?',
      'Будут удалены профиль, анкета, замеры, прогресс, членство, заявки, доступы, платежные тестовые записи и локальные данные на этом устройстве. Действие нельзя отменить.',
      [
        { text: 'Нет', style: 'cancel' },
        { text: 'Да, удалить всё', style: 'destructive', onPress: () => void run('erasure') },
      ],
    );
  }

  return { get: running.get, subscribe: running.subscribe, handleResetPlan, handleHardDeleteEverything };
}
