import type { Container } from './Container';
import type { ConcreteClass } from './Token';

/** Binds each class to itself, with one instance for the life of the container. */
export function bindSingletons(container: Container, ...classes: readonly ConcreteClass<object>[]): void {
  for (const type of classes) container.bind(type).toSelf().asSingleton();
}
