import { ROUTES, type RouteName } from '@app/navigation/routes';

export interface PrimaryEntry {
  /** The message id of its text. */
  readonly text: string;
  readonly route: RouteName;
}

/** The main sections, from top to bottom. */
export const primaryEntries: readonly PrimaryEntry[] = [
  { text: 'Getting Started', route: ROUTES.GETTING_STARTED },
  { text: 'Career', route: ROUTES.CAREER },
  { text: 'Calendar', route: ROUTES.CALENDAR },
  { text: 'Ondeck', route: ROUTES.ONDECK },
  { text: 'Workouts', route: ROUTES.WORKOUTS },
  { text: 'Training Plans', route: ROUTES.TRAINING_PLANS },
  { text: 'Devices', route: ROUTES.DEVICES },
  { text: 'Account', route: ROUTES.ACCOUNT },
];
