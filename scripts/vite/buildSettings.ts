import { fileURLToPath } from 'node:url';
import type { UserConfig } from 'vite';

const here = (path: string) => fileURLToPath(new URL(`../../${path}`, import.meta.url));

export const extensions = ['.web.tsx', '.web.ts', '.web.jsx', '.web.js', '.tsx', '.ts', '.jsx', '.js', '.mjs', '.json'];

/** Log lines name the classes that wrote them. */
const keepNames = { class: true, function: false };
export const minify = { mangle: { keepNames }, compress: { keepNames }, codegen: true };

/** How our code is compiled, for the application and for the pages of the benchmark. */
export const buildSettings = {
  base: './',
  resolve: {
    alias: [
      { find: /^react-native$/, replacement: 'react-native-web' },
      // Tests would take the CommonJS copies of these two, which ask for the native toolkit.
      { find: /^react-native-svg$/, replacement: 'react-native-svg/lib/module/index.js' },
      { find: /^react-native-safe-area-context$/, replacement: 'react-native-safe-area-context/lib/module/index.js' },
      // The library's locale files extend this copy, not the one that bundlers prefer.
      { find: /^moment$/, replacement: 'moment/moment.js' },
      { find: '@app', replacement: here('app') },
      { find: '@platform', replacement: here('platform') },
      { find: '@service', replacement: here('service') },
      { find: '@testing', replacement: here('testing') },
    ],
    extensions,
  },
  define: { global: 'globalThis', __DEV__: JSON.stringify(process.env.NODE_ENV !== 'production') },
  build: {
    target: 'es2023',
    modulePreload: { polyfill: false },
    // Some React Native libraries import names that the web port lacks.
    rolldownOptions: { shimMissingExports: true, output: { minify } },
  },
  worker: { format: 'es' },
} satisfies UserConfig;
