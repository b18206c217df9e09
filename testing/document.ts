import { builtinEnvironments, type Environment } from 'vitest/runtime';

/**
 * Gives the test files of a worker a document, which stays until the worker ends. The runner would take it away a moment
 * earlier, and fail if the application still reached for it.
 */
export default {
  ...builtinEnvironments.jsdom,
  async setup(global, options) {
    const { Uint8Array } = global;
    // Newer versions of Node have one of their own, which stores nothing and would take the place of the document's.
    delete global.localStorage;
    await builtinEnvironments.jsdom.setup(global, options);
    // The database and the requests stay Node's: jsdom's bytes are of another realm, and its requests need CORS.
    Object.assign(global, { Uint8Array, XMLHttpRequest: undefined });
    // Nothing is laid out, so nothing scrolls.
    Object.assign(global.Element.prototype, { scroll() {}, scrollIntoView() {} });
    return { teardown: () => {} };
  },
} satisfies Environment;
