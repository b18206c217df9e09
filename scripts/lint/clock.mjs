/** Refuses to read the device's clock, which may be months off. The application has one of its own. */
export const clock = {
  create({ report }) {
    const refuse = (node) =>
      report({ node, message: 'The present is presentTime() or utcNow(). Measure a duration with performance.now().' });
    return {
      MemberExpression(node) {
        if (node.object.name === 'Date' && node.property.name === 'now') refuse(node);
      },
      NewExpression(node) {
        if (node.callee.name === 'Date' && node.arguments.length === 0) refuse(node);
      },
    };
  },
};
