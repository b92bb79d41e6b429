/*
 * Holds the state of the family panel and carries out its actions. Requests pass through `run`,
 * which sets the busy flag, turns a failure into text and ignores the end of a run if the account
 * has changed meanwhile. Actions that alter the family go through `change`, which also writes the
 * new family into the tab, while a preview stays in the panel's own state. Steps that cannot be
 * lightly undone are put behind `confirm`, and those that need a code behind `withCode`.
 */
import { refusalText } from '@/lib/failureText';
import {
  createFamilyGroup,
  joinFamily,
  leaveFamily,
  previewFamilyInvite,
  regenerateFamilyInvite,
  removeFamilyMember,
} from '@/lib/family/familyGroupClient';
import type { FamilyAnswer } from '@/lib/family/familyRequest';
import { noteFamilyChanged } from '@/lib/family/knownFamily';
import { isRecord, type JsonRecord, readText, readWholeNumber } from '@/lib/read';
import { alerts } from '@/platform/alerts';
import { clipboard } from '@/platform/clipboard';
import type { PanelsPlanTab } from '../planTab';

/** The group that a code leads to. */
export interface FamilyInvitePreview {
  title: string;
  activeCount: number | null;
}

export interface FamilyPanelState {
  isOpen: boolean;
  isBusy: boolean;
  errorText: string;
  code: string;
  preview: FamilyInvitePreview | null;
}

/**
 * Taken from the returned object, so an action added there is known to the panel and its form at
 * once.
 */
export type FamilyPanelStore = ReturnType<typeof createFamilyPanel>;

const CODE_TITLE = 'Код семьи';

/** Changes who eats together, and hands the tab the new family. Its menu and its lists follow from that. */
export function createFamilyPanel(tab: PanelsPlanTab) {
  const state = tab.createState<FamilyPanelState>({
    isOpen: false,
    isBusy: false,
    errorText: '',
    code: '',
    preview: null,
  });

  // Never rejects because of a failed task: the error becomes text, with `fallback` handed to
  // `refusalText` for it. It does not look at `isBusy` before it starts; the panel's disabled
  // buttons keep a second request from being sent.
  async function run(fallback: string, task: (isSameAccount: () => boolean) => Promise<void>) {
    // Has to be taken before the first await, since it marks the account for which the request is
    // made.
    const isSameAccount = tab.holdAccount();
    state.patch({ isBusy: true, errorText: '' });
    const errorText = await task(isSameAccount).then(
      () => '',
      (error: unknown) => refusalText(error, fallback),
    );
    if (isSameAccount()) state.patch({ isBusy: false, errorText });
  }

  /** `then` is what the panel shows with the new family. */
  function change(
    fallback: string,
    send: () => Promise<FamilyAnswer>,
    { leaves = false, then = {} }: { leaves?: boolean; then?: Partial<FamilyPanelState> } = {},
  ) {
    // With `leaves`, the tab gets `has_family: false` and no family. Otherwise an answer without a
    // family record still gives `has_family: true` with a null family, which `familyFacts` treats
    // as no family because it asks for both.
    return run(fallback, async (isSameAccount) => {
      const answer = await send();
      // The other screens must give up the former menu too. This also drops a check that was begun before the change.
      await noteFamilyChanged();
      // Stands after `noteFamilyChanged`, as the request has gone through by then whoever is
      // signed in. What follows would write one account's family into another's tab.
      if (!isSameAccount()) return;
      const family = !leaves && isRecord(answer?.family) ? answer.family : null;
      tab.set({
        familyState: { ok: true, has_family: !leaves, family },
        familyStateResolved: true,
        familyStateError: '',
      });
      state.patch(then);
    });
  }

  // Reads the code at the moment of the press and trims it, so " AB12 " is sent as "AB12". A blank
  // field brings up a request for the code and sends nothing.
  function withCode(action: (code: string) => Promise<void>) {
    const code = state.get().code.trim();
    return code ? action(code) : alerts.show(CODE_TITLE, 'Введите код главы группы.');
  }

  // After joining or leaving, the typed code and its preview have served their purpose, but the
  // panel stays open to show the outcome.
  const moved = { code: '', preview: null, isOpen: true };
  const leave = (fallback: string) => change(fallback, leaveFamily, { leaves: true, then: moved });

  tab.watch(
    ({ familyStateLoading }) => [familyStateLoading],
    () => {
      // An action's error outranks the loading error in the panel, so if it stayed through a new
      // load it would hide what that load reports.
      if (tab.get().familyStateLoading) state.patch({ errorText: '' });
    },
  );

  return {
    get: state.get,
    openFamilyPanel: () => state.patch({ isOpen: true }),
    closeFamilyPanel: () => state.patch({ isOpen: false }),
    setCode: (code: string) => state.patch({ code, preview: null }),
    dropPreview: () => state.patch({ preview: null }),

    createFamilyInline: () =>
      change('Не удалось создать семью.', () => createFamilyGroup('Моя семья'), { then: { isOpen: true } }),

    previewFamilyJoinInline: () =>
      withCode((code) =>
        run('Код семьи не найден.', async (isSameAccount) => {
          // Clears the earlier find before asking, so a check that fails does not leave a group on
          // show with its join button.
          state.patch({ preview: null });
          const found = (await previewFamilyInvite(code))?.family_preview;
          // Else one group would be shown as found, and the button under it would join another.
          if (!isRecord(found) || !isSameAccount() || code !== state.get().code.trim()) return;
          const activeCount = readWholeNumber(found.active_members_count);
          state.patch({ preview: { title: readText(found.title), activeCount } });
        }),
      ),

    joinFamilyInline: () =>
      withCode((code) =>
        change('Не удалось присоединиться к семье.', () => joinFamily(code), { then: moved }),
      ),

    // Leaving and deleting the head's code below send the same `leaveFamily` request; the
    // questions and the failure texts differ.
    leaveFamilyInline: () =>
      confirm(
        'Покинуть семью?',
        'Ваш рацион больше не будет синхронизироваться с общей семейной группой.',
        'Покинуть',
        () => leave('Не удалось покинуть семью.'),
      ),

    regenerateFamilyInviteInline: () =>
      confirm(
        'Обновить код семьи?',
        'Старый код перестанет работать. Новый код нужно будет передать участникам заново.',
        'Обновить',
        () => change('Не удалось обновить код семьи.', regenerateFamilyInvite),
      ),

    deleteOwnerInviteInline: () =>
      confirm(
        'Удалить код главы?',
        'Старый код перестанет действовать. История группы сохранится. После этого можно ввести код другого главы.',
        'Удалить код',
        () => leave('Не удалось удалить код главы.'),
      ),

    removeFamilyMemberInline(member: JsonRecord) {
      // The request takes the membership's `id`, not the `user_id` that `familyFacts` compares. It
      // is read before the question, so nobody confirms a removal that cannot be sent.
      const id = readText(member.id);
      if (!id) return alerts.show('Ошибка', 'Не удалось определить участника.');
      confirm(
        'Удалить участника?',
        'Участник больше не будет участвовать в общем рационе и списке продуктов.',
        'Удалить',
        () => change('Не удалось удалить участника.', () => removeFamilyMember(id)),
      );
    },
  };
}

/**
 * If the clipboard refuses, the alert still shows the code under another title, so it can be read
 * and passed on by hand.
 */
export async function copyFamilyInviteCode(code: string) {
  const text = code.trim();
  if (!text) return;
  await clipboard.write(text).then(
    () => alerts.show('Код скопирован', text),
    () => alerts.show(CODE_TITLE, text),
  );
}

export function showFamilyCodeHelp() {
  alerts.show(
    CODE_TITLE,
    'Код главы группы. Передайте его человеку, с которым у вас будет общий рацион и общий список продуктов.',
  );
}

/**
 * The alert does not wait for `act`, so its promise is dropped. That loses no error, because the
 * actions given here end in `run`, which stores the failure as text.
 */
function confirm(title: string, message: string, verb: string, act: () => unknown) {
  alerts.show(title, message, [
    { text: 'Отмена', style: 'cancel' },
    { text: verb, style: 'destructive', onPress: () => void act() },
  ]);
}
