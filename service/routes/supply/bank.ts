/*
 * Plays the bank: shows a page for a payment, takes the choice made there and sends the browser
 * back to the app. Opening the page changes nothing by itself, while a choice is posted, passed to
 * decideAtBank and answered with a redirect to the payment's return address. Both routes look the
 * payment up by id in the bank of the world, and both show the same short page when there is none.
 */
import { z } from 'zod';
import { formatKopecks } from '@/lib/money';
import { Answer } from '../../frame/answer';
import { text } from '../../frame/fields';
import { openRoute, type Area } from '../../frame/route';
import { bankOf, bankStatus, decideAtBank, type BankPayment } from '../../world/supply/bank';
import type { World } from '../../world/world';

/**
 * The status is what the bank is told, and null tells it nothing; the result is what the app reads
 * from the return address. Paying later therefore returns as 'fail' with the payment untouched.
 * Keep pay first, since the page colours the first form's button, and keep the keys equal to the
 * choices that the POST route accepts.
 */
const CHOICES = {
  pay: { label: 'Оплатить', status: 'paid', result: 'success' },
  refuse: { label: 'Отказаться', status: 'cancelled', result: 'fail' },
  later: { label: 'Оплатить позже', status: null, result: 'fail' },
} as const;

/**
 * Turns each of the four characters into a numeric reference, & into &#38; for instance. One pass
 * does them all, so the & of a new reference is not replaced again.
 */
const escaped = (value: string) => value.replace(/[&<>"]/g, (character) => `&#${character.charCodeAt(0)};`);

/**
 * Inserts the content as it stands, so callers escape what they put into it.
 */
function page(content: string): Answer {
  const html = `<!doctype html>
<html lang="ru">
<meta charset="utf-8">
<meta name="viewport" content="width=device-width, initial-scale=1">
<link rel="icon" href="data:,">
<title>Учебный банк</title>
<style>
  body { margin: 0; font: 1rem/1.5 system-ui, sans-serif; background: #eef1f5; color: #17202b }
  main { max-width: 24rem; margin: 10vh auto 0; padding: 2rem 1.5rem; background: #fff; border-radius: 1.25rem }
  h1 { margin: 0 0 1.5rem; font-size: 1rem; font-weight: 600; color: #52606f }
  strong { display: block; margin-bottom: .25rem; font-size: 2.25rem; line-height: 1.2 }
  p { margin: 0 0 2rem; color: #52606f }
  form { margin-top: .75rem }
  button, a { display: block; box-sizing: border-box; width: 100%; padding: .875rem; border: 0; border-radius: .875rem;
    font: inherit; font-weight: 600; text-align: center; text-decoration: none; background: #e4e9ef; color: inherit }
  form:first-of-type button { background: #1c6b4a; color: #fff }
</style>
<main><h1>Учебный банк</h1>${content}</main>
</html>`;
  return new Answer(200, html, { 'Content-Type': 'text/html; charset=utf-8' });
}

function paymentPage(world: World, payment: BankPayment | undefined) {
  if (!payment) return page('<p>Такого платежа нет.</p>');
  const status = bankStatus(world, payment);
  // Either sign is enough: a recorded outcome of 'paid' counts even while bankStatus still says
  // something else.
  const isTaken = status === 'paid' || payment.outcome?.status === 'paid';
  const sum = `<strong>${formatKopecks(payment.amountMinor)}</strong>`;
  // Buttons are offered only while the payment is pending and not taken. Otherwise the page has
  // just a link back, with the result in its address.
  if (isTaken || status !== 'pending') {
    const back = escaped(`${payment.returnTo}?status=${isTaken ? 'success' : 'fail'}`);
    const told = isTaken ? 'Деньги уже приняты.' : 'По этой ссылке больше нельзя заплатить.';
    return page(`${sum}<p>${told}</p><a href="${back}">Вернуться в приложение</a>`);
  }
  // One plain form for each choice, so the page needs no script.
  const buttons = Object.entries(CHOICES).map(
    ([choice, { label }]) =>
      `<form method="post" action="/bank/payments/${payment.id}/${choice}"><button>${label}</button></form>`,
  );
  return page(`${sum}<p>Целевой взнос и доставка. Настоящие деньги не спишутся.</p>${buttons.join('')}`);
}

const findPayment = (world: World, id: string) => bankOf(world).payments.find((each) => each.id === id);

const open = openRoute('GET /bank/payments/:id', { params: { id: text } }, ({ world, params }) =>
  paymentPage(world, findPayment(world, params.id)),
);

const choose = openRoute(
  'POST /bank/payments/:id/:choice',
  { params: { id: text, choice: z.enum(['pay', 'refuse', 'later']) } },
  ({ world, params }) => {
    const payment = findPayment(world, params.id);
    // Nothing to decide on: paymentPage says that there is no such payment.
    if (!payment) return paymentPage(world, payment);
    const { status, result } = CHOICES[params.choice];
    if (status) decideAtBank(world, payment, status);
    // Shows what has become of the payment when the bank could not do as it was told.
    if (status && payment.outcome?.status !== status) return paymentPage(world, payment);
    // After a 303 the browser fetches the address with GET, so reloading the app's page does not
    // post the choice again.
    return new Answer(303, undefined, { Location: `${payment.returnTo}?status=${result}` });
  },
);

export const bankArea: Area = { routes: [open, choose] };
