import { createRequestIdKeeper } from './requestIdKeeper';

test('after an outage the same goes out under the same id; a refusal and other content get a new one', async () => {
  let made = 0;
  const send = createRequestIdKeeper(() => `id_${(made += 1)}`);
  const sent: string[] = [];
  const answered = (content: string, failure?: object) =>
    send(content, async (id) => {
      sent.push(id);
      if (failure) throw failure;
    }).catch(() => {});

  await answered('суп', { status: 504, payload: { _raw: '<html>' } });
  await answered('суп', new TypeError('Network request failed'));
  await answered('суп', { status: 409, payload: {} });
  await answered('суп', { status: 500 });
  await answered('каша');
  expect(sent).toEqual(['id_1', 'id_1', 'id_1', 'id_2', 'id_3']);
});
