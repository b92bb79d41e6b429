/*
 * Checks that an outdated unregister function cannot remove a newer handler, and that a wrong kind
 * or a value that is no function is refused at registration.
 */
import { getMutationHandler, hasMutationHandler, registerMutationHandler } from './handlerRegistry';

const KIND = 'plan.recipe_patch.apply.v1';

test('unregistering a handler leaves its successor in place', () => {
  const successor = () => 'newer';
  const unregisterFirst = registerMutationHandler(KIND, () => 'older');
  const unregisterSuccessor = registerMutationHandler(KIND, successor);

  // The kind already holds `successor`, so this call finds another handler there and does nothing.
  unregisterFirst();
  expect(getMutationHandler(KIND)).toBe(successor);
  unregisterSuccessor();
  expect(hasMutationHandler(KIND)).toBe(false);
});

test('only functions can be registered, and only for known kinds', () => {
  expect(() => registerMutationHandler('other' as never, () => {})).toThrow('handler_kind_not_allowlisted');
  expect(() => registerMutationHandler(KIND, null as never)).toThrow('mutation_outbox_handler_required');
});
