import type { PendingNotice } from './listState';

/** The two notices that ask something of the member have a title; the others are one line, with an empty title. */
export function noticeText(notice: PendingNotice): { title: string; text: string } {
  switch (notice.kind) {
    case 'problem':
      return {
        title: 'Есть несохранённые изменения',
        text: 'Сервер не подтвердил одно из действий. Список может показывать последнее локальное состояние — повтори отправку или отмени операцию.',
      };
    case 'awaitingSignIn':
      return {
        title: 'Изменение ждёт авторизации',
        text: `Оно сохранено на устройстве и будет отправлено после повторного входа · ${notice.count}`,
      };
    case 'noAnswer':
      return { title: '', text: `Нет ответа от сервера · повторю автоматически · ${notice.count}` };
    case 'sending':
      return { title: '', text: `Отправляю изменение · ${notice.count}` };
  }
}
