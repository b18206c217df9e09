import { Container } from './Container';

let container: Container | null = null;

/** The root container, for plain functions that can use neither `inject` nor `useContainer`. */
export function getContainer(): Container {
  return (container ??= new Container());
}
