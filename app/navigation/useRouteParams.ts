import { useRoute } from '@react-navigation/native';
import type { RouteName, RouteParams } from './routes';

/** The parameters of the route that shows the calling screen. */
export function useRouteParams<Name extends RouteName>(name: Name): RouteParams[Name] {
  const route = useRoute();
  if (route.name !== name) throw new Error(`A screen of the route "${name}" is shown on the route "${route.name}"`);
  return (route.params ?? {}) as RouteParams[Name];
}
