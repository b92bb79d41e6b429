import { refusalText } from '@/lib/failureText';
import { profileOwner } from '@/lib/profile/profileRecord';
import type { SessionCheck } from '@/lib/session/authSessionService';
import { watchMember } from '@/lib/session/memberTurn';
import { alerts } from '@/platform/alerts';
import {
  attachPickupPoint,
  buildEnrollmentDraft,
  createEnrollmentDraft,
  saveFivepostPoint,
} from './itemClient';
import { choiceIn, enrollmentIn, parcelIn, type SupplyItemState } from './itemView';
import { signInParamsIn, type SupplySignInParams } from './openParams';

export interface SubmissionWays {
  /** Whoever did not wait stays where they went. */
  isInView(): boolean;
  /** To "/auth/email", which comes back to the item with the same choice. */
  openSignIn(params: SupplySignInParams): void;
  openMembershipEntry(): void;
  /** To the checkout. The item stays beneath it. */
  openConfirmation(enrollmentId: string): void;
  /** Scrolls to the list of what is missing. */
  showConditions(): void;
}

interface Item {
  get(): SupplyItemState;
  patch(changes: Partial<SupplyItemState>): void;
  checkSignIn(): Promise<SessionCheck | null>;
}

/** What a press is for, whatever it costs. */
const choiceOf = (state: SupplyItemState) =>
  [
    state.selectedFlavorId,
    state.selectedTierId,
    state.selectedPaymentId,
    state.carrier,
    state.chosenPointIds[state.carrier],
  ].join();

/** Gives the new enrollment's id, or null when something that it needs is not chosen. */
async function enroll(state: SupplyItemState): Promise<string | null> {
  const { detail, payment, carriers } = choiceIn(state);
  const { option, point } = carriers[state.carrier];
  const parcel = parcelIn(state);
  if (!detail || !parcel || !payment || !option || !point || !state.profile) return null;

  const userId = profileOwner(state.profile);
  const isUnsaved = point.pickup_point_id.startsWith('fivepost:');
  const place =
    state.carrier === 'ozon'
      ? { map_point_id: point.provider_point_id }
      : { pickup_point_id: isUnsaved ? await saveFivepostPoint(userId, point) : point.pickup_point_id };
  const choice = {
    ...parcel,
    delivery_option_id: option.id,
    payment_option_id: payment.id,
    rules_version: detail.rules.version,
  };
  const enrollmentId = await createEnrollmentDraft(buildEnrollmentDraft(choice, state.profile));
  await attachPickupPoint(enrollmentId, userId, place);
  return enrollmentId;
}

/** What the button does: sign-in first, then membership, then the conditions, and at last the enrollment. */
export function createEnrollmentSubmission(item: Item, ways: SubmissionWays) {
  let isPressed = false;

  async function isSignedIn(pressed: SupplyItemState): Promise<boolean> {
    const check = await item.checkSignIn();
    if (!check) return false;
    const { status } = check;
    if (status === 'unavailable') {
      alerts.show('Не удалось проверить вход', 'Проверьте соединение с сервером и повторите попытку.');
    } else if (status !== 'valid') {
      alerts.show('Нужно войти', 'Для оформления участия и оплаты войдите по email.', [
        { text: 'Отмена', style: 'cancel' },
        { text: 'Войти', onPress: () => ways.openSignIn(signInParamsIn(pressed)) },
      ]);
    }
    return status === 'valid';
  }

  async function createEnrollmentDraftAndGo(pressed: SupplyItemState) {
    const isSameMember = watchMember();
    const isWaiting = () => isSameMember() && ways.isInView() && choiceOf(item.get()) === choiceOf(pressed);
    item.patch({ submitting: true });
    try {
      const enrollmentId = await enroll(pressed);
      // The button stays busy until the item is seen again: a press while the checkout slides in would enroll twice.
      if (enrollmentId && isWaiting()) return ways.openConfirmation(enrollmentId);
    } catch (error) {
      if (isWaiting()) {
        alerts.show('Не удалось продолжить', refusalText(error, 'Не удалось создать черновик участия'));
      }
    }
    item.patch({ submitting: false });
  }

  /**
   * Goes by what the member saw when they pressed. While the sign-in is checked another price may arrive, or a dead
   * session be ended and the choice with it.
   */
  async function handlePrimaryButtonPress(pressed: SupplyItemState) {
    if (!(await isSignedIn(pressed)) || !ways.isInView()) return;
    // What is chosen now, by the member or by a new catalogue, takes another press.
    if (choiceOf(item.get()) !== choiceOf(pressed)) return;
    const { lockedForGuest, gates } = enrollmentIn(pressed);
    if (lockedForGuest || pressed.membership === 'checking') return ways.openMembershipEntry();
    item.patch({ showGateErrors: !gates.ready });
    if (!gates.first) return createEnrollmentDraftAndGo(pressed);
    ways.showConditions();
    alerts.show('Проверьте условия подключения', gates.first.label);
  }

  async function submit() {
    if (isPressed || item.get().submitting) return;
    isPressed = true;
    await handlePrimaryButtonPress(item.get()).finally(() => (isPressed = false));
  }

  /** When the item comes back into view. */
  function onReturn() {
    if (!isPressed) item.patch({ submitting: false });
  }

  return { submit, onReturn };
}
