import type { Plugin } from 'vite';

const ANIMATED_LISTS = /react-native-web\/.*\/Animated(Flat|Section)List\.js$/;

/** `Animated` would bring React Native's virtualised lists into the first download. The kit has a list of its own. */
export function withoutAnimatedLists(): Plugin {
  return {
    name: 'velantor:without-animated-lists',
    apply: 'build',
    enforce: 'pre',
    load: { filter: { id: ANIMATED_LISTS }, handler: () => 'export default undefined;' },
  };
}
