/*
 * Lets a member close the membership or delete the whole profile, after one confirmation for the
 * first and two for the second. The last button starts the work through data.write, so it does
 * nothing while another write of the cabinet is running. A closing also empties the held records
 * and reloads the data before it reports success.
 */
import { heldProfile, heldStatus } from '@/lib/membership/heldMembership';
import { alerts } from '@/platform/alerts';
import { failureMessage } from '../failureMessage';
import { requestClosing } from './cabinetClient';
import type { CabinetData } from './cabinetData';
import { requestAccountDeletion } from './requestAccountDeletion';

/**
 * The first label only dismisses the alert; the second one runs onPress.
 */
function confirm(title: string, text: string, [no, yes]: [string, string], onPress: () => void) {
  alerts.show(title, text, [
    { text: no, style: 'cancel' },
    { text: yes, style: 'destructive', onPress },
  ]);
}

export function createLeaving(data: CabinetData) {
  const close = () =>
    data.write(
      'closing',
      async (isSameMember) => {
        const { userId } = data.get();
        await requestClosing(userId);
        // Or a connection that dies just now would bring the closed membership back.
        await Promise.all([heldStatus.replace(userId, null), heldProfile.replace(userId, null)]);
        await data.load();
        // Has to follow the load, which writes a status of its own. With the status null the
        // earlier application's id is gone too, while the record stays as the load left it.
        data.patch({ status: null, editing: false, typed: {} });
        // The closing is done either way, but the news is only for the member who asked for it.
        if (isSameMember()) alerts.show('Готово', 'Членство закрыто.');
      },
      (error) => alerts.show('Ошибка', failureMessage(error, 'Не удалось закрыть членство')),
    );

  const deleteProfilePermanently = () =>
    data.write(
      'deletion',
      () => requestAccountDeletion(data.get().userId),
      (error) => alerts.show('Не удалось удалить профиль', failureMessage(error)),
    );

  function closeMembership() {
    confirm(
      'Закрыть членство',
      'Членство будет закрыто. Номер пайщика и активный статус будут сняты, но аккаунт и история останутся.',
      ['Отмена', 'Закрыть членство'],
      close,
    );
  }

  // The second question opens from the button of the first, so declining either one leaves
  // everything as it was.
  function confirmProfileDeletion() {
    confirm(
      'Удалить профиль?',
      'Будут удалены профиль, фото, замеры, история, достижения и локальные данные. Запрос на закрытие членства будет принят автоматически. Юридическая история и минимальный обязательный юридико-финансовый след сохранятся.',
      ['Отмена', 'Продолжить'],
      () =>
        confirm(
          'Последнее подтверждение',
          'Восстановить профиль и историю после удаления будет невозможно.',
          ['Не удалять', 'Удалить всё'],
          deleteProfilePermanently,
        ),
    );
  }

  return { closeMembership, confirmProfileDeletion };
}
