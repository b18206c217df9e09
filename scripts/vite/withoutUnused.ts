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
  // Every screen has a header of its own.
  [/@react-navigation\/stack\/.*\/views\/Header\/Header\.js$/, 'export const Header = () => null;'],
];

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
  };
}
