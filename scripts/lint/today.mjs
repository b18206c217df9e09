const MAKERS = ['utcNow', 'getLocalNow'];
/** What moves an instant or shows it elsewhere, and leaves it an instant. */
const MOVES = ['add', 'subtract', 'clone', 'tz', 'utc', 'local', 'locale'];
const ROUNDINGS = ['startOf', 'endOf'];
const COMPARISONS = ['isSame', 'isBefore', 'isAfter', 'isSameOrBefore', 'isSameOrAfter', 'isBetween'];
const DAY_OR_LONGER = /^(day|date|week|isoWeek|month|year)s?$/;

const isWholeDays = (node) => node.type === 'Literal' && DAY_OR_LONGER.test(node.value);
const isDayFormat = (node) => node?.value === 'YYYY-MM-DD' || node?.name === 'DATE_ID_FORMAT';

function startOfVariable(identifier, sourceCode) {
  let scope = sourceCode.getScope(identifier);
  while (scope && !scope.set.has(identifier.name)) scope = scope.upper;
  return scope?.set.get(identifier.name).defs[0]?.node.init;
}

/** Such as `moment()` or `moment.tz(zone)`. The compiler would compare it with a stored day. */
function isUntypedNow({ callee, arguments: given }) {
  if (callee.name === 'moment') return !given.length;
  if (callee.object?.name !== 'moment') return false;
  return { utc: 0, tz: 1 }[callee.property.name] === given.length;
}

/** Refuses to take the present instant for a day: the rider's may be another one than the device's and that of UTC. */
export const today = {
  create({ sourceCode, report }) {
    const isNow = (node) => {
      if (node?.type === 'Identifier') return isNow(startOfVariable(node, sourceCode));
      if (node?.type === 'LogicalExpression') return isNow(node.left) || isNow(node.right);
      if (node?.type !== 'CallExpression') return false;
      const { callee } = node;
      if (callee.type === 'Identifier') return MAKERS.includes(callee.name);
      return MOVES.includes(callee.property?.name) && isNow(callee.object);
    };
    const takesNowForDay = ({ callee, arguments: given }) => {
      if (callee.type === 'Identifier') return callee.name === 'toStoredDay' && isNow(given[0]);
      const name = callee.property?.name;
      if (name === 'format') return isDayFormat(given[0]) && isNow(callee.object);
      if (!given.some(isWholeDays)) return false;
      if (ROUNDINGS.includes(name)) return isNow(callee.object);
      return COMPARISONS.includes(name) && [callee.object, ...given].some(isNow);
    };
    return {
      CallExpression(node) {
        if (isUntypedNow(node)) report({ node, message: 'The present is utcNow() or getLocalNow(zone).' });
        if (takesNowForDay(node)) report({ node, message: 'This is an instant. Today is todayOf(member).' });
      },
    };
  },
};
