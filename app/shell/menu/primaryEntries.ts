/*
 * Holds the main sections as plain data, each a message id with its route. The menu translates the
 * ids while rendering, and useMenuEntries filters the list without sorting it, so the order here
 * is the order on the screen.
 */
import { type MessageId, messageId } from '@app/core/translation/tStr';
import { ROUTES, type RouteName } from '@app/navigation/routes';

/**
 * The menu uses the route as the React key, so no two entries may share one.
 */
export interface PrimaryEntry {
  readonly text: MessageId;
  readonly route: RouteName;
}

/** The main sections, from top to bottom. */
export const primaryEntries: readonly PrimaryEntry[] = [
  { text: messageId('Getting Started'), route: ROUTES.GETTING_STARTED },
  { text: messageId('Career'), route: ROUTES.CAREER },
  { text: messageId('Calendar'), route: ROUTES.CALENDAR },
  { text: messageId('Ondeck'), route: ROUTES.ONDECK },
  { text: messageId('Workouts'), route: ROUTES.WORKOUTS },
  { text: messageId('Training Plans'), route: ROUTES.TRAINING_PLANS },
  { text: messageId('Devices'), route: ROUTES.DEVICES },
  { text: messageId('Account'), route: ROUTES.ACCOUNT },
];
