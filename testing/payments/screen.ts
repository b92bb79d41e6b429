/*
 * Plays the part of the confirmation screen's components: it passes presses and typed values to
 * the stores and reads back what the member would see. It starts on the confirmation store alone;
 * when a draft enrollment has loaded and a cart is found for it, sums, errors and the main button
 * are taken from the cart instead. Subscriptions to both stores drive the automatic steps, such as
 * entering a recipient, and the returned methods drive the rest. A press that returns a boolean
 * gives false when it had nothing to do.
 */
import type { CartCheckout } from '@/checkout/cart/createCartCheckout';
import type { App } from './stage';

const RECIPIENT = { fullName: 'Анна Иванова', phone: '+7 999 123-45-67' };

export type Screen = ReturnType<typeof openScreen>;

/** What the confirmation screen's components do between the stores and the member, without drawing anything. */
export function openScreen(app: App, enrollmentId: string) {
  const screen = { isAtShipments: false, isOpen: true };
  const confirmation = app.createConfirmation(enrollmentId, {
    openShipments: () => (screen.isAtShipments = true),
  });
  let cart: CartCheckout | null = null;
  let isChecking = false;
  let wasReady = false;
  let hasCard = false;

  // Enters a recipient each time the cart goes from locked to unlocked, not at each change.
  // hasCard holds the previous state, so locking and unlocking again enters it anew, with the
  // cart's own recipient preferred over RECIPIENT.
  function followCart() {
    if (!cart) return;
    const { isLocked } = app.cartSteps(cart.get());
    const isNew = !isLocked && !hasCard;
    // Set before onRecipient() is called: if that notifies subscribers at once, the nested run
    // already finds hasCard true and doesn't enter the recipient again.
    hasCard = !isLocked;
    if (isNew) cart.onRecipient(cart.get().recipient ?? RECIPIENT);
  }

  async function lookForCart() {
    isChecking = true;
    const { context, isInDoubt } = await app.findCart(enrollmentId);
    isChecking = false;
    // The screen may have closed, or its content stopped being ready, during the await. A cart
    // created after close() would miss the run through stops and stay open.
    if (!screen.isOpen || !wasReady) return;
    if (isInDoubt) confirmation.doubtCart();
    if (!context) return;
    cart = app.createCartCheckout({ enrollmentId, userId: app.knownUserId(), context });
    stops.push(cart.subscribe(followCart), cart.close);
    // Opened only after followCart has been subscribed, so that changes made by opening and
    // entering reach it.
    cart.open();
    cart.enter();
  }

  // Acts on the change to ready only. Content that stops being ready and becomes so again counts
  // as new.
  function follow() {
    const { content } = confirmation.get();
    const isNew = content.kind === 'ready' && !wasReady;
    wasReady = content.kind === 'ready';
    if (!isNew) return;
    confirmation.changeRecipient(RECIPIENT);
    if (content.enrollment.status === 'draft') void lookForCart();
  }

  const stops = [confirmation.subscribe(follow), confirmation.close];
  void confirmation.loadEnrollment();
  confirmation.enter();

  const order = () => {
    const { content } = confirmation.get();
    return content.kind === 'ready' ? content.enrollment : null;
  };

  function totalMinor(): number | null {
    if (cart) return app.cartSteps(cart.get()).totalMinor;
    const { offer } = confirmation.promotion.get();
    const { totalPayableRub } = app.paymentStateIn(confirmation.get());
    // The offer is in minor units already, the payment state in rubles. Rounding matters: 19.99 *
    // 100 gives 1998.9999999999998, which becomes 1999. An unknown total stays null rather than 0.
    return offer?.amount_minor ?? (totalPayableRub === null ? null : Math.round(totalPayableRub * 100));
  }

  return {
    enrollmentId,
    totalMinor,
    isPaid: () =>
      screen.isAtShipments || order()?.status === 'active' || (!!cart && app.cartSteps(cart.get()).isPaid),

    /** Something could not be read or asked for, and waits for a press to try again. */
    isInTheDark: () => (cart ? cart.get().restoring : !order()),

    /** False when the button is disabled. */
    main(): boolean {
      if (cart) {
        // The tick comes before cartSteps() is asked, so that canPay and canPrepare are worked out
        // from the accepted state.
        if (cart.get().offer) cart.setAccepted(true);
        const { canPay, canPrepare } = app.cartSteps(cart.get());
        if (canPay) void cart.pay();
        else if (canPrepare) void cart.prepare();
        return canPay || canPrepare;
      }
      if (confirmation.get().content.kind === 'failed') {
        void confirmation.loadEnrollment();
        return true;
      }
      const isBlocked =
        confirmation.promotion.get().blocked || app.paymentStateIn(confirmation.get()).paymentBlocked;
      if (!order() || isChecking || isBlocked) return false;
      confirmation.handlePay();
      return true;
    },
    cancel() {
      const can = !!cart && app.cartSteps(cart.get()).canCancel;
      if (can) void cart?.cancel();
      return can;
    },
    forgetCode: () => cart?.setCode(''),
    requote() {
      const can = !!cart && app.cartSteps(cart.get()).canRetryQuote;
      if (can) cart?.retryQuote();
      return can;
    },
    check: () => void (cart && app.cartSteps(cart.get()).canCheckPayment && cart.checkPayment()),
    quantity: (by: number) => cart?.setQuantity(cart.get().quantity + by),
    recipient(isWhole: boolean) {
      const recipient = { ...RECIPIENT, ...(!isWhole && { phone: '+7 999 12' }) };
      if (cart && !app.cartSteps(cart.get()).isLocked && !cart.get().acting) cart.onRecipient(recipient);
      if (!cart && order() && !confirmation.get().paying) confirmation.changeRecipient(recipient);
    },
    code(text: string, isApplied: boolean) {
      const { busy, locked } = confirmation.promotion.get();
      if (cart) return cart.setCode(text);
      if (!order() || busy || locked || confirmation.get().paying) return;
      confirmation.promotion.type(text);
      // Empty text is only typed here; applying it is what remove() does.
      if (text && isApplied) void confirmation.promotion.apply(text);
    },
    apply() {
      const { busy, text } = confirmation.promotion.get();
      const can = !cart && !!order() && !busy && !confirmation.get().paying && text.trim() !== '';
      if (can) void confirmation.promotion.apply(text);
      return can;
    },
    remove() {
      const { busy, blocked, text, offer, locked } = confirmation.promotion.get();
      const isShown = (text !== '' || offer || blocked) && !locked;
      const can = !cart && !!order() && isShown && !busy && !confirmation.get().paying;
      if (can) void confirmation.promotion.apply('');
      return can;
    },
    /** For a failure's report. */
    describe: () => ({
      order: order()?.status ?? confirmation.get().content,
      paying: confirmation.get().paying,
      promotion: confirmation.promotion.get(),
      cart: cart?.get(),
      isChecking,
    }),
    error: () => (cart ? cart.get().error : confirmation.promotion.get().error),
    close() {
      // Comes before the stops, so that a lookForCart() still waiting finds the screen closed and
      // creates no cart.
      screen.isOpen = false;
      stops.forEach((stop) => stop());
    },
  };
}
