import { withoutForeignChoices } from './withoutForeignChoices';

const ITEM = 'velmolab://supply/protein_module/item/i1?flavorMode=plain';

test.each([
  ['its own name', 'rulesAccepted=1&selectedPickupPointId=ozon:77'],
  ['other names', 'retainedPickupPointsJson=[]&userId=usr_solo'],
  ['an encoded name', '%72ulesAccepted=1'],
  ['a name with a gap that the router closes', 'rules%09Accepted=1'],
  ['a name inside a value', 'from=a%26rulesAccepted%3D1'],
  ['one that is wrapped twice, behind a broken code', 'from=%GG%2526selectedTierId=m'],
  ['a link inside a link', 'url=velmolab%3A%2F%2Fsupply%2Fp%2Fitem%2Fi%3FrulesAccepted%3D1'],
  ['endless layers', `from=%${'25'.repeat(50_000)}26rulesAccepted=1`],
])('a link cannot choose for the member by %s', (_, choice) => {
  expect(withoutForeignChoices(`${ITEM}&${choice}#top`)).toBe(`${ITEM}#top`);
});

test.each([
  '/supply',
  'velmolab://plan/meal-detail?title=%D0%A1%D1%8B%D1%80%20100%25%20%26%20%D1%85%D0%BB%D0%B5%D0%B1&t=',
])('the link %s is left as it is', (link) => {
  expect(withoutForeignChoices(link)).toBe(link);
});
