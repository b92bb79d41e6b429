import { createStore } from '@/lib/createStore';
import { failureText } from '@/lib/failureText';
import {
  createFamilyGroup,
  joinFamily,
  leaveFamily,
  previewFamilyInvite,
  regenerateFamilyInvite,
  removeFamilyMember,
} from '@/lib/family/familyGroupClient';
import { noteFamilyChanged } from '@/lib/family/knownFamily';
import { readWholeNumber } from '@/lib/read';
import { alerts } from '@/platform/alerts';
import { clipboard } from '@/platform/clipboard';
import type { ShoppingList } from '../list/createShoppingList';
import { inviteCodeOf } from './groupSummary';

type GroupAction = 'load' | 'create' | 'check' | 'join' | 'renew' | 'dissolve' | 'leave' | `remove ${string}`;

export type GroupPanelState = {
  expanded: boolean;
  /** The one action that is under way. */
  busy: GroupAction | null;
  message: string;
  messageAbout: GroupAction | 'copy' | null;
  code: string;
  /** The group that the code in the field leads to. */
  preview: { activeCount: number | null } | null;
};

export type GroupPanelStore = ReturnType<typeof createGroupPanel>;

const NOT_LOADED = 'Не удалось загрузить семейную группу.';

export function createGroupPanel({ list }: { list: ShoppingList }) {
  const store = createStore<GroupPanelState>({
    expanded: false,
    busy: null,
    message: '',
    messageAbout: null,
    code: '',
    preview: null,
  });
  const say = (messageAbout: GroupPanelState['messageAbout'], message: string) =>
    store.patch({ messageAbout, message });
  const typedCode = () => store.get().code.trim();

  async function run(action: GroupAction, fallback: string, task: () => Promise<unknown>) {
    if (store.get().busy) return;
    store.patch({ busy: action, message: '' });
    await task().catch((error: unknown) => {
      say(action, failureText(error, fallback));
      // Without an answer the group may have changed all the same.
      void list.askFamily();
    });
    store.patch({ busy: null });
  }

  /** Has a text of its own: the change before it has been made, and must not be reported as failed. */
  const reload = () =>
    list.reloadFamily().catch((error: unknown) => say(store.get().busy, failureText(error, NOT_LOADED)));

  /** For the changes that decide whose menu the member eats. */
  async function reloadMembers() {
    await noteFamilyChanged();
    await reload();
  }

  function runWithCode(action: GroupAction, fallback: string, task: (code: string) => Promise<void>) {
    const code = typedCode();
    return code ? run(action, fallback, () => task(code)) : say(action, 'Введи код группы.');
  }

  const deleteHeadCode = () =>
    run('dissolve', 'Не удалось удалить код главы.', async () => {
      await leaveFamily();
      store.patch({ code: '', preview: null, expanded: true });
      await reloadMembers();
    });

  return {
    get: store.get,
    subscribe: store.subscribe,
    toggle: () => store.patch({ expanded: !store.get().expanded, message: '' }),
    setCode: (code: string) => store.patch({ code, preview: null, message: '' }),

    /** For when the screen opened without an answer about the group. */
    load: () => run('load', NOT_LOADED, reload),

    create: () =>
      run('create', 'Не удалось создать группу.', async () => {
        await createFamilyGroup();
        await reload();
        store.patch({ expanded: true });
      }),

    checkCode: () =>
      runWithCode('check', 'Группа по коду не найдена.', async (code) => {
        store.patch({ preview: null });
        const answer = await previewFamilyInvite(code);
        // Else one group would be shown as found, and the button under it would join another.
        if (code !== typedCode()) return;
        store.patch({ preview: { activeCount: readWholeNumber(answer?.active_members_count) } });
      }),

    join: () =>
      runWithCode('join', 'Не удалось войти в группу.', async (code) => {
        await joinFamily(code);
        await reloadMembers();
        store.patch({ code: '', preview: null, expanded: true });
      }),

    async copyCode() {
      const code = inviteCodeOf(list.get().family);
      if (!code) return say('copy', 'Код группы пока недоступен.');
      await clipboard.write(code).then(
        () => say('copy', 'Код скопирован.'),
        () => say('copy', 'Не удалось скопировать код.'),
      );
    },

    renewCode: () => run('renew', 'Не удалось обновить код.', () => regenerateFamilyInvite().then(reload)),

    confirmHeadCodeDeletion: () =>
      alerts.show(
        'Удалить код главы?',
        'Старый код перестанет действовать. История группы сохранится. После этого можно ввести код другого главы.',
        [
          { text: 'Отмена', style: 'cancel' },
          { text: 'Удалить код', style: 'destructive', onPress: deleteHeadCode },
        ],
      ),

    leave: () => run('leave', 'Не удалось выйти из группы.', () => leaveFamily().then(reloadMembers)),

    async removeMember(id: string) {
      if (!id) return say(`remove ${id}`, 'Не удалось определить участника.');
      await run(`remove ${id}`, 'Не удалось удалить участника.', () =>
        removeFamilyMember(id).then(reloadMembers),
      );
    },
  };
}
