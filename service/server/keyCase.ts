/**
 * Changes the first letter of object keys and leaves the rest of each key alone, either throughout
 * nested lists and objects or, with `capitaliseKeys`, at the top level only.
 */
type Rename = (key: string) => string;

export const capitalise: Rename = (key) => key.charAt(0).toUpperCase() + key.slice(1);

function renameKeys(value: unknown, rename: Rename): unknown {
  if (Array.isArray(value)) return value.map((element) => renameKeys(element, rename));
  if (typeof value !== 'object' || value === null) return value;
  // Where two keys become the same, as "id" and "Id", the later one wins.
  return Object.fromEntries(Object.entries(value).map(([key, inner]) => [rename(key), renameKeys(inner, rename)]));
}

export const toCamelCase = (value: unknown) => renameKeys(value, (key) => key.charAt(0).toLowerCase() + key.slice(1));
export const toPascalCase = (value: unknown) => renameKeys(value, capitalise);

/** Only the object's own keys. */
export const capitaliseKeys = (model: object): object =>
  Object.fromEntries(Object.entries(model).map(([key, value]) => [capitalise(key), value]));
