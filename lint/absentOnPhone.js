// Node, the browser and the compiler all have these, so nothing but the phone itself would object.
const message = "The phone's engine lacks this.";

const ITERATOR_HELPERS = 'map|filter|take|drop|flatMap|reduce|toArray|forEach|some|every|find';
const onIterator = [
  `MemberExpression[property.name=/^(${ITERATOR_HELPERS})$/]`,
  '[object.callee.property.name=/^(keys|values|entries|matchAll)$/]',
  '[object.callee.object.name!="Object"]',
].join('');

module.exports = {
  'no-restricted-properties': [
    'error',
    { property: 'toSorted', message: `${message} Sort a copy: [...list].sort().` },
    { object: 'Object', property: 'groupBy', message },
    { object: 'Map', property: 'groupBy', message },
    { object: 'Iterator', message },
  ],
  'no-restricted-syntax': [
    'error',
    { selector: onIterator, message: `${message} Make a list of the iterator first: [...map.values()].` },
  ],
};
