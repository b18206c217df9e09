import { flag, record, text, textId } from '../server/input';
import { NO_CONTENT, type Resource } from '../server/Resource';
import { memberTable } from '../store/Store';

const readRegistration = record({ hub: text(), isDisabled: flag, pushChannel: text(1000) });

/** Where each of a member's devices receives notifications. This service keeps them and sends none. */
export const pushRegistrationsOf = memberTable<ReturnType<typeof readRegistration>>('PushRegistration');

export const watchResources: readonly Resource[] = [
  // The phone takes the watch's workouts from its own calendar, so this service adds none.
  { path: 'v1/externalworkouts/apple', get: () => ({ body: [] }) },
  {
    path: 'v1/notifications/devices/apple/:deviceId',
    post: (request) => {
      pushRegistrationsOf(request).set(textId(request.parameters.deviceId, 'deviceId'), readRegistration(request.body));
      return NO_CONTENT;
    },
  },
];
