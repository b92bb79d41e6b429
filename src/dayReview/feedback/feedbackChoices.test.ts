/*
 * Checks how a tapped choice becomes the patch that is sent, and that a rating or tone missing
 * from the tables is labelled with an empty string.
 */
import { feedbackPatchForSelection, feedbackToneLabel, feedbackValueLabel } from './feedbackChoices';

test.each([
  ['miss', { reason_code: 'data_gap' }, { reason_code: 'data_gap', accuracy: 'miss' }],
  ['want_more', undefined, { depth: 'deeper' }],
  ['too_hard', undefined, { tone: 'softer' }],
  ['sport', undefined, { tone: 'sport' }],
] as const)(
  'the choice "%s" is sent as what it changes, and as a new press each time',
  (choice, details, sent) => {
    const patch = feedbackPatchForSelection(choice, details);
    expect(patch).toEqual({
      ...sent,
      request_id: expect.stringMatching(/^day-review-feedback:\d+:[\da-z]{8}$/),
    });
    // Both calls may fall in one millisecond, so the random part must keep their ids apart.
    expect(feedbackPatchForSelection(choice, details).request_id).not.toBe(patch.request_id);
  },
);

test('a rating that only another version knows has no label', () => {
  expect([feedbackValueLabel('too_hard'), feedbackToneLabel('balanced')]).toEqual([
    'мягче',
    'сбалансированный тон',
  ]);
  // A lookup on a plain object would find the inherited `toString`; the label must be empty.
  expect([feedbackValueLabel('toString'), feedbackToneLabel('')]).toEqual(['', '']);
});
