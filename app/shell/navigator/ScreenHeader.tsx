import { onDemand } from '@app/components/feedback/onDemand';
import { Header } from '@app/components/headers/Header';
import { ROUTES } from '@app/navigation/routes';
import type { StackHeaderProps } from '@react-navigation/stack';

const WorkoutsHeader = onDemand(async () => (await import('@app/views/workouts/WorkoutsHeader')).WorkoutsHeader, null);

/** The header of every screen of the stack. The workout library has one to search with. */
export function ScreenHeader(props: StackHeaderProps) {
  return props.route.name === ROUTES.WORKOUTS ? <WorkoutsHeader /> : <Header {...props} />;
}
