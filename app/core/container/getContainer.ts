import { Container } from './Container';

let container: Container | null = null;

/** The application's own container, for functions that no container builds and that stand in no screen. */
export function getContainer(): Container {
  return (container ??= new Container());
}
