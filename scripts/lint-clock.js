/**
 * Lint plugin with one rule, which reports reads of the device's clock in the syntax tree and
 * points to `trueNow()` instead.
 */
const message = 'The phone’s clock may be wrong: ask trueNow() of core/time/true-time, or new Date(trueNow()).';

/** Forbids what asks the device for the time. */
export default {
  meta: { name: 'clock' },
  rules: {
    'true-now': {
      create: (context) => ({
        // Matches the member itself, so `Date.now` handed on as a function is reported too.
        MemberExpression(node) {
          if (node.object.name === 'Date' && node.property.name === 'now') context.report({ node, message });
        },
        // `new Date(value)` passes, since it only converts a time already known.
        NewExpression(node) {
          if (node.callee.name === 'Date' && node.arguments.length === 0) context.report({ node, message });
        },
      }),
    },
  },
};
