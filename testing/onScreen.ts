import { autorun } from 'mobx';

/** What a screen that renders now gets from values that load lazily. Outside of a reaction they refuse to be read early. */
export function onScreen<Value>(read: () => Value): Value {
  const shown: Value[] = [];
  autorun(() => void shown.push(read()))();
  return shown[0]!;
}
