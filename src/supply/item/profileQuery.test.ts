/*
 * Checks what of a member's profile reaches the service, in the catalogue query and in the
 * enrollment draft. The two word it differently: the query sends the goal in the member's own
 * words in lower case, the draft as a code such as "gain".
 */
import { normalizeProfile } from '@/lib/profile/profileRecord';
import { buildEnrollmentDraft } from './itemClient';
import { supplyProfileQuery } from './profileQuery';

const CHOICE = {
  ...{ program_id: 'p', item_id: 'i', tier_id: 'm', flavor_id: null },
  ...{ delivery_option_id: 'ozon_pickup', payment_option_id: 'sbp', rules_version: 'module-v1' },
};

test('the catalogue is told what the profile holds, and nothing about what it does not', () => {
  const profile = normalizeProfile({
    basic: { user_id: 'usr_solo', weight: '82.5' },
    goal: { goal: ' Набор массы ' },
    dietary: { noPork: true, kosher: true, allergies: ['Орехи и рыба'] },
    avoid_foods: 'pork, soy',
    food: { religion: 'Ислам', allergies: [' мёд ', ''] },
  });
  // toEqual passes over keys that hold undefined, so the unknown experience counts as left out.
  expect(supplyProfileQuery(profile)).toEqual({
    ...{ user_id: 'usr_solo', weight_kg: 82.5, goal: 'набор массы', religion: 'Ислам' },
    avoid_foods: ['pork', 'seafood', 'fish', 'nuts', 'soy'],
    allergies: ['мёд'],
  });
  // A weight of 0 is not sent, but the two lists are, even when empty.
  expect(supplyProfileQuery(normalizeProfile({ basic: { weight: 0 } }))).toEqual({
    avoid_foods: [],
    allergies: [],
  });
});

// An unknown goal becomes null, while an unknown experience goes out as written. A weight with a
// decimal comma gives null.
test.each([
  ['82.5', 'Набор массы', 'Опытный', [82.5, 'gain', 'advanced']],
  ['', 'Рекомпозиция тела', 'Новичок (1–2 года)', [null, null, 'Новичок (1–2 года)']],
  ['82,5', ' CUT ', 'Beginner', [null, 'cut', 'beginner']],
])(
  'a draft words the weight %p, the goal %p and the experience %p for the service',
  (weight, goal, experience, sent) => {
    const profile = normalizeProfile({ basic: { weight }, goal: { goal, experience } });
    const draft = buildEnrollmentDraft(CHOICE, profile);
    expect([draft.weight_kg, draft.goal, draft.experience]).toEqual(sent);
  },
);
