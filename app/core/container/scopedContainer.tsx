import { type ComponentType, useEffect, useState } from 'react';
import { type Container, createScopedContainer } from './Container';
import { ContainerProvider } from './ContainerProvider';
import { Token } from './Token';
import { useNearestContainer } from './useContainer';

/** The function that binds each scope's own services. The composition root provides it. */
export const ScopeConfigurationType = Token.for<(scope: Container) => void>('ScopeConfiguration');

/** The container of one screen. `register` binds the services that only this screen has. */
export function createScreenScope(parent: Container, register?: (scope: Container) => void): Container {
  const scope = createScopedContainer(parent);
  parent.get(ScopeConfigurationType)(scope);
  register?.(scope);
  return scope;
}

/** Renders the component with a container of its own, released with everything it made when the component goes away. */
export function scopedContainer<Props extends object>(
  Component: ComponentType<Props>,
  register?: (scope: Container) => void,
): ComponentType<Props> {
  function Scoped(props: Props) {
    const parent = useNearestContainer();
    const [scope] = useState(() => createScreenScope(parent, register));
    useEffect(() => () => scope.dispose(), [scope]);
    return <ContainerProvider container={scope}>{() => <Component {...props} />}</ContainerProvider>;
  }
  Scoped.displayName = `scoped(${Component.displayName ?? Component.name})`;
  return Scoped;
}
