import type { Plugin } from 'vite';

/** Parts of libraries that nothing here uses, but that their own entry imports, and what stands in for each. */
const REPLACEMENTS: readonly (readonly [RegExp, string])[] = [
  // `Animated` brings React Native's virtualised lists. The kit has a list of its own.
  [/react-native-web\/.*\/Animated(Flat|Section)List\.js$/, 'export default undefined;'],
  // Requests go through XMLHttpRequest, which every browser has.
  [
    /axios\/lib\/adapters\/fetch\.js$/,
    'export default undefined; export const getFetch = () => undefined; export const isFetchAdapter = () => false;',
  ],
  // A moving screen asks only whether its background can be seen through, and how its shadow looks.
  [
    /node_modules\/color\/index\.js$/,
    `export default (color) => ({
      alpha: (opacity) =>
        opacity === undefined
          ? Number(color !== 'transparent')
          : \`color-mix(in srgb, \${color} \${100 * opacity}%, transparent)\`,
    });`,
  ],
  // The page has one address, whatever screen it shows.
  [
    /@react-navigation\/native\/.*\/useLinking\.js$/,
    `const initialState = { then: (use) => Promise.resolve(use?.(undefined)), catch() { return initialState; } };
    export const useLinking = () => ({ getInitialState: () => initialState });`,
  ],
  [/@react-navigation\/core\/.*\/getStateFromPath\.js$/, 'export const getStateFromPath = () => undefined;'],
  // Every screen has a header of its own.
  [/@react-navigation\/stack\/.*\/views\/Header\/Header\.js$/, 'export const Header = () => null;'],
];

/**
 * SQLite's library is one file, whose parts set themselves up one after the other. These serve other threads, virtual
 * tables, and three kinds of storage beside ours.
 */
const UNUSED_OF_SQLITE = [
  'sqlite3.initWorker1API = ',
  'sqlite3.vtab = ',
  'sqlite3.config.disable?.vfs?.kvvfs',
  'sqlite3.opfs = ',
  'sqlite3.config.disable?.vfs?.opfs)',
  'sqlite3.config.disable?.vfs?.["opfs-wl"]',
];
const PART_OF_SQLITE = /^(\t+)sqlite3ApiBootstrap\.initializers\.push\(function\(sqlite3\) \{\n[^]*?^\1\}\);\n/gm;

function withoutUnusedOfSqlite(code: string): string {
  const left = new Set(UNUSED_OF_SQLITE);
  const shorter = code.replace(PART_OF_SQLITE, (part) => {
    const mark = UNUSED_OF_SQLITE.find((text) => part.includes(text));
    return mark && left.delete(mark) ? '' : part;
  });
  if (left.size > 0) throw new Error(`SQLite's library has changed: it lacks ${[...left].join(' and ')}`);
  return shorter;
}

/** Keeps these parts out of the first download. */
export function withoutUnused(): Plugin {
  return {
    name: 'velantor:without-unused',
    apply: 'build',
    enforce: 'pre',
    load: {
      filter: { id: REPLACEMENTS.map(([file]) => file) },
      handler: (id) => REPLACEMENTS.find(([file]) => file.test(id))?.[1],
    },
    transform: {
      filter: { id: /sqlite3-bundler-friendly/ },
      handler: withoutUnusedOfSqlite,
    },
  };
}
