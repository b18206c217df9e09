import { Header } from '@app/components/headers/Header';
import { useContainer, useNearestContainer } from '@app/core/container/useContainer';
import { NavigationService } from '@app/navigation/NavigationService';
import { ROUTES } from '@app/navigation/routes';
import { IWorkoutSearchType, WorkoutsHeader } from '@app/views/workouts/WorkoutsHeader';
import type { StackHeaderProps } from '@react-navigation/stack';
import { observer } from 'mobx-react-lite';

/** The header of every screen of the stack. The workout library has one to search with, as soon as there is a library. */
export const ScreenHeader = observer(function ScreenHeader(props: StackHeaderProps) {
  const { currentRoute } = useContainer(NavigationService);
  const hasLibrary = useNearestContainer().isBound(IWorkoutSearchType);
  return currentRoute === ROUTES.WORKOUTS && hasLibrary ? <WorkoutsHeader /> : <Header {...props} />;
});
