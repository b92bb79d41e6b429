import { refusalText } from '@/lib/failureText';
import { createNewestRun, type Run } from '@/lib/newestRun';
import { profileOwner } from '@/lib/profile/profileRecord';
import { createRequestIdKeeper, type RequestIdKeeper } from '@/lib/requestIdKeeper';
import type { SessionCheck } from '@/lib/session/authSessionService';
import { alerts } from '@/platform/alerts';
import { crypto } from '@/platform/crypto';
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

/** Gives the new enrollment's id, or null when something that it needs is not chosen. */
async function enroll(state: SupplyItemState, withRequestId: RequestIdKeeper): Promise<string | null> {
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
  const draft = buildEnrollmentDraft(choice, state.profile);
  return withRequestId(draft, async (requestId) => {
    const enrollmentId = await createEnrollmentDraft(draft, requestId);
    await attachPickupPoint(enrollmentId, userId, place);
    return enrollmentId;
  });
}

/** What the button does: sign-in first, then membership, then the conditions, and at last the enrollment. */
export function createEnrollmentSubmission(item: Item, ways: SubmissionWays) {
  const runs = createNewestRun();
  const withRequestId = createRequestIdKeeper(crypto.randomUuid);

  async function isSignedIn(pressed: SupplyItemState, { signal }: Run): Promise<boolean> {
    const check = await item.checkSignIn();
    if (!check || signal.aborted) return false;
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

  /** Whether the checkout opens. */
  async function createEnrollmentDraftAndGo(pressed: SupplyItemState, run: Run): Promise<boolean> {
    const isWaiting = () => run.isCurrent() && ways.isInView();
    try {
      const enrollmentId = await enroll(pressed, withRequestId);
      if (!enrollmentId || !isWaiting()) return false;
      ways.openConfirmation(enrollmentId);
      return true;
    } catch (error) {
      if (isWaiting()) {
        alerts.show('Не удалось продолжить', refusalText(error, 'Не удалось создать черновик участия'));
      }
      return false;
    }
  }

  /**
   * Goes by what the member saw when they pressed. While the sign-in is checked another price may arrive, or a dead
   * session be ended and the choice with it.
   */
  async function handlePrimaryButtonPress(pressed: SupplyItemState, run: Run): Promise<boolean> {
    if (!(await isSignedIn(pressed, run)) || !ways.isInView()) return false;
    const { lockedForGuest, gates } = enrollmentIn(pressed);
    if (lockedForGuest) {
      ways.openMembershipEntry();
      return false;
    }
    item.patch({ showGateErrors: !gates.ready });
    if (!gates.first) return createEnrollmentDraftAndGo(pressed, run);
    ways.showConditions();
    alerts.show('Проверьте условия подключения', gates.first.label);
    return false;
  }

  async function submit() {
    const pressed = item.get();
    if (pressed.submitting || enrollmentIn(pressed).isChecking) return;
    const run = runs.begin();
    item.patch({ submitting: true });
    const isOpening = await handlePrimaryButtonPress(pressed, run);
    // Else the button stays busy until the item is seen again: a press while the checkout slides in would enroll twice.
    if (!isOpening && !run.signal.aborted) item.patch({ submitting: false });
  }

  /** For another choice, and when the item comes back into view: the button is as it says again. */
  function cancel() {
    runs.cancel();
    item.patch({ submitting: false });
  }

  return { submit, cancel };
}
