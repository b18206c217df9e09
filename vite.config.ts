import react from '@vitejs/plugin-react';
import { fileURLToPath } from 'node:url';
import { defineConfig } from 'vitest/config';
import { messageCatalogs } from './scripts/i18n/messageCatalogs.ts';
import { compressed } from './scripts/vite/compressed.ts';
import { offline } from './scripts/vite/offline.ts';
import { packagedData } from './scripts/vite/packagedData.ts';
import { preloadScripts } from './scripts/vite/preloadScripts.ts';
import { recentTimeZones } from './scripts/vite/recentTimeZones.ts';
import { startChunks } from './scripts/vite/startChunks.ts';
import { withoutAnimatedLists } from './scripts/vite/withoutAnimatedLists.ts';

const here = (path: string) => fileURLToPath(new URL(path, import.meta.url));

const extensions = ['.web.tsx', '.web.ts', '.web.jsx', '.web.js', '.tsx', '.ts', '.jsx', '.js', '.mjs', '.json'];

/** Log lines name the classes that wrote them. */
const keepNames = { class: true, function: false };
export const minify = { mangle: { keepNames }, compress: { keepNames }, codegen: true };

export default defineConfig({
  plugins: [
    messageCatalogs(),
    recentTimeZones(),
    withoutAnimatedLists(),
    react(),
    packagedData(),
    preloadScripts(),
    offline(),
    compressed(),
  ],
  base: './',
  publicDir: 'assets/public',
  resolve: {
    alias: [
      { find: /^react-native$/, replacement: 'react-native-web' },
      // Tests would take the CommonJS copies of these two, which ask for the native toolkit.
      { find: /^react-native-svg$/, replacement: 'react-native-svg/lib/module/index.js' },
      { find: /^react-native-safe-area-context$/, replacement: 'react-native-safe-area-context/lib/module/index.js' },
      // The library's locale files extend this copy, not the one that bundlers prefer.
      { find: /^moment$/, replacement: 'moment/moment.js' },
      { find: '@app', replacement: here('./app') },
      { find: '@platform', replacement: here('./platform') },
      { find: '@service', replacement: here('./service') },
      { find: '@testing', replacement: here('./testing') },
    ],
    extensions,
  },
  define: { global: 'globalThis', __DEV__: JSON.stringify(process.env.NODE_ENV !== 'production') },
  build: {
    target: 'es2023',
    outDir: 'dist',
    modulePreload: { polyfill: false },
    // Some React Native libraries import names that the web port lacks.
    rolldownOptions: {
      shimMissingExports: true,
      output: {
        minify,
        codeSplitting: { groups: [startChunks()] },
      },
    },
  },
  worker: { format: 'es' },
  optimizeDeps: {
    exclude: ['@sqlite.org/sqlite-wasm'],
    rolldownOptions: { shimMissingExports: true, resolve: { extensions } },
  },
  test: {
    // Component tests opt in to a document with "@vitest-environment jsdom".
    environment: 'node',
    // What the application logs is of interest where a test fails.
    silent: 'passed-only',
    setupFiles: ['testing/setUpTests.ts'],
    // The limits only end a test that hangs; a busy machine must not reach them.
    testTimeout: 120_000,
    hookTimeout: 120_000,
    expect: { poll: { timeout: 30_000 } },
    server: { deps: { inline: [/react-native/, /@react-navigation/] } },
    projects: [
      {
        extends: true,
        test: { name: 'unit', include: ['{app,platform,service,testing,scripts,assets}/**/*.test.{ts,tsx}'] },
      },
      {
        extends: true,
        test: {
          name: 'journeys',
          include: ['e2e/**/*.e2e.ts'],
          // After the unit tests, three at a time: riders don't share their machine with a hundred test files.
          maxWorkers: 3,
          sequence: { groupOrder: 1 },
        },
      },
    ],
  },
});
