import { posix, relative, sep } from 'node:path';
import { fileURLToPath } from 'node:url';

const root = fileURLToPath(new URL('../..', import.meta.url));

/** The floors from top to bottom. Folders in one row may import each other. */
const FLOORS = [
  ['app/shell'],
  ['app/views'],
  ['app/widgets'],
  ['app/slots'],
  ['app/components'],
  ['app/navigation'],
  ['app/player'],
  ['app/devices'],
  ['app/sync'],
  ['app/domain'],
  ['app/api'],
  ['app/data'],
  ['app/formats'],
  ['app/core', 'app/i18n', 'app/assets'],
  ['platform'],
];

/** Those of the web service. The files in its own folder lie above all of them. */
const SERVICE_FLOORS = [
  ['service/bridge', 'service/logs', 'service/watch'],
  ['service/sample'],
  ['service/detection'],
  ['service/workouts'],
  ['service/scheduling'],
  ['service/plans/adaptation'],
  ['service/plans'],
  ['service/activities'],
  ['service/surveys'],
  ['service/calendar'],
  ['service/levels'],
  ['service/tables'],
  ['service/catalogue', 'service/settings', 'service/synchronisation'],
  ['service/accounts', 'service/server'],
  ['service/store'],
];

/**
 * The service and the catalogues share the application's arithmetic, so that a ride is computed one way, and the columns
 * of what devices send, so that the service drops none.
 */
const SHARED = ['app/data/tables', 'app/formats', 'app/core', 'assets/workouts', 'assets/plans'];

const isIn = (path, ...folders) => folders.some((folder) => path.startsWith(`${folder}/`));
const floorOf = (path, floors = FLOORS) => floors.findIndex((folders) => isIn(path, ...folders));
const featureOf = (path) => /^app\/views\/([^/]+)\//.exec(path)?.[1];

/** Says why the file may not import the target, or returns null. Both paths are relative to the repository. */
function objection(file, target) {
  if (/\.test\.tsx?$/.test(file) || !isIn(file, 'app', 'platform', 'service', 'assets', 'packaging')) return null;
  if (isIn(target, 'testing', 'e2e')) return 'Only tests may import a test harness.';
  if (isIn(file, 'packaging') || target === 'package.json') return null;
  if (isIn(file, 'service', 'assets')) {
    const open = isIn(file, 'service') ? ['service', ...SHARED] : SHARED;
    if (!isIn(target, ...open)) return `This file may import only ${open.join(', ')}.`;
    const stray = [file, target].find((path) => /^service\/.+\//.test(path) && floorOf(path, SERVICE_FLOORS) < 0);
    if (stray) return `${stray} is on none of the web service's floors.`;
    const isUphill = isIn(target, 'service') && floorOf(target, SERVICE_FLOORS) < floorOf(file, SERVICE_FLOORS);
    return isUphill ? `${posix.dirname(target)} is on a floor above this file.` : null;
  }
  const [from, to] = [floorOf(file), floorOf(target)];
  if (from < 0 || to < 0) return `${from < 0 ? file : target} is on none of the application's floors.`;
  if (to < from) return `${FLOORS[from][0]} may not import ${FLOORS[to][0]}, a floor above it. Declare a token.`;
  if (featureOf(target) && featureOf(file) && featureOf(target) !== featureOf(file)) {
    return 'A feature may not import another feature. Use a slot, or share a widget.';
  }
  return null;
}

/** Returns null for a package. */
function resolve(file, specifier) {
  if (specifier.startsWith('.')) return posix.join(posix.dirname(file), specifier);
  return /^@(app|platform|service|testing)\//.test(specifier) ? specifier.slice(1) : null;
}

export const floors = {
  create(context) {
    const file = relative(root, context.filename).replaceAll(sep, '/');
    const check = ({ source }) => {
      const target = typeof source?.value === 'string' && resolve(file, source.value);
      const message = target && objection(file, target);
      if (message) context.report({ node: source, message });
    };
    return {
      ImportDeclaration: check,
      ImportExpression: check,
      ExportAllDeclaration: check,
      ExportNamedDeclaration: check,
      TSImportType: check,
    };
  },
};
