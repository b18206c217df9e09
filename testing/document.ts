import { builtinEnvironments, type Environment } from 'vitest/runtime';

/**
 * Gives a test file a document, which stays until its worker ends. The runner would take it away a moment earlier, and
 * fail if the application still reached for it.
 */
export default {
  ...builtinEnvironments.jsdom,
  async setup(global, options) {
    await builtinEnvironments.jsdom.setup(global, options);
    return { teardown: () => {} };
  },
} satisfies Environment;
