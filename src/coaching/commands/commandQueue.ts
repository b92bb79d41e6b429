import { type CommandSlot, createCommandSlot } from './createCommandSlot';

/** A slot of the secure store, in which nothing but the waiting command itself can be sent again. */
export function commandQueue<Command extends { request_id: string }, Reply>(
  name: 'food.v1' | 'research.v1' | 'bank.v1' | 'return.v1',
  send: (command: Command, owner: string) => Promise<Reply>,
): CommandSlot<Command, Reply> {
  return createCommandSlot({
    key: `coaching.${name}.`,
    isSecret: true,
    standsFor: (waiting, given) => waiting.request_id === given.request_id,
    finalStatuses: [400, 403, 404, 409, 412, 422],
    send,
    texts: { refusals: { 409: 'Данные изменились. Обновите экран и проверьте их заново.' } },
  });
}
