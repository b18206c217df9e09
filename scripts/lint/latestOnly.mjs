/** Gives `this.calls` for a variable that began as `++this.calls` or as `this.calls += 1`. */
function counterOf(identifier, sourceCode) {
  let scope = sourceCode.getScope(identifier);
  while (scope && !scope.set.has(identifier.name)) scope = scope.upper;
  const start = scope?.set.get(identifier.name).defs[0]?.node.init;
  const isCount = start?.operator === '++' || start?.operator === '+=';
  return isCount ? sourceCode.getText(start.argument ?? start.left) : null;
}

/** Refuses to compare a call's own number with the latest one: that is what `LatestOnly` is for. */
export const latestOnly = {
  create({ sourceCode, report }) {
    const isOldNumber = (one, other) =>
      one.type === 'Identifier' && counterOf(one, sourceCode) === sourceCode.getText(other);
    return {
      BinaryExpression(node) {
        const { left, right, operator } = node;
        if (!['===', '!=='].includes(operator) || !(isOldNumber(left, right) || isOldNumber(right, left))) return;
        report({ node, message: 'Let LatestOnly tell whether an answer still counts.' });
      },
    };
  },
};
