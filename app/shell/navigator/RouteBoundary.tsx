import { ErrorBoundary } from '@app/components/failures/ErrorBoundary';
import { useContainer } from '@app/core/container/useContainer';
import { NavigationService } from '@app/navigation/NavigationService';
import { ROUTES } from '@app/navigation/routes';
import type { ReactNode } from 'react';

/** Keeps the failure of a screen or its header from the routes beneath it. */
export function RouteBoundary({ children }: { readonly children: ReactNode }) {
  const navigation = useContainer(NavigationService);
  const leave = () =>
    navigation.canGoBack ? navigation.goBack() : navigation.navigateToRootRoute(ROUTES.INITIAL_URL_CHECK);
  return <ErrorBoundary onClose={leave}>{children}</ErrorBoundary>;
}
