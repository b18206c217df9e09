/*
 * Combines the application's build, its dependency optimisation and its tests in one
 * configuration. The shared `buildSettings` are spread at the top and again inside `worker`,
 * `build` and `rolldownOptions`, because a spread is shallow: a nested key that is named here
 * would otherwise drop the shared values below it. The test projects extend the root, so they take
 * over its plugins and limits and add their own choice of files.
 */
import react from '@vitejs/plugin-react';
import { defineConfig } from 'vitest/config';
import { messageCatalogs } from './scripts/i18n/messageCatalogs.ts';
import { buildSettings, extensions, minify } from './scripts/vite/buildSettings.ts';
import { chunks } from './scripts/vite/chunks.ts';
import { compiledForTests } from './scripts/vite/compiledForTests.ts';
import { compressed } from './scripts/vite/compressed.ts';
import { countedMigrations } from './scripts/vite/countedMigrations.ts';
import { offline } from './scripts/vite/offline.ts';
import { packagedData } from './scripts/vite/packagedData.ts';
import { preloadScripts } from './scripts/vite/preloadScripts.ts';
import { recentTimeZones } from './scripts/vite/recentTimeZones.ts';
import { unitTests } from './scripts/vite/unitTests.ts';
import { withoutUnused } from './scripts/vite/withoutUnused.ts';

/**
 * Vite doesn't apply the main plugins to worker bundles, so `withoutUnused` is listed there again.
 * With `isolate: false`, test files that run in one worker share module state, so what one leaves
 * behind can reach the next; `unit-alone` keeps the default isolation. A poll gives up after 30
 * seconds, well before the ten minutes of `testTimeout`, and so fails with its own message.
 */
export default defineConfig({
  ...buildSettings,
  plugins: [
    messageCatalogs(),
    recentTimeZones(),
    withoutUnused(),
    react(),
    packagedData(),
    countedMigrations(),
    preloadScripts(),
    offline(),
    compressed(),
  ],
  worker: { ...buildSettings.worker, plugins: () => [withoutUnused()] },
  publicDir: 'assets/public',
  build: {
    ...buildSettings.build,
    outDir: 'dist',
    rolldownOptions: {
      ...buildSettings.build.rolldownOptions,
      output: { minify, codeSplitting: { groups: [chunks()] } },
    },
  },
  optimizeDeps: {
    exclude: ['@sqlite.org/sqlite-wasm'],
    rolldownOptions: { shimMissingExports: true, resolve: { extensions } },
  },
  test: {
    // Component tests opt in to a document with "@vitest-environment document".
    environment: 'node',
    alias: { 'vitest-environment-document': '@testing/document' },
    experimental: { fsModuleCache: true, fsModuleCachePath: compiledForTests() },
    // What the application logs is of interest where a test fails.
    silent: 'passed-only',
    setupFiles: ['testing/setUpTests.ts'],
    // The limits only end a test that hangs; a busy machine must not reach them.
    testTimeout: 600_000,
    hookTimeout: 600_000,
    expect: { poll: { timeout: 30_000 } },
    server: { deps: { inline: [/react-native/, /@react-navigation/] } },
    projects: [
      {
        extends: true,
        test: { name: 'unit', include: unitTests('node'), isolate: false },
      },
      {
        extends: true,
        test: { name: 'unit-document', include: unitTests('document'), isolate: false },
      },
      {
        extends: true,
        test: { name: 'unit-alone', include: unitTests('alone') },
      },
      {
        extends: true,
        test: {
          name: 'journeys',
          include: ['e2e/**/*.e2e.ts'],
          isolate: false,
          // After the unit tests: riders don't share their machine with a hundred test files.
          maxWorkers: '65%',
          sequence: { groupOrder: 1 },
        },
      },
    ],
  },
});
