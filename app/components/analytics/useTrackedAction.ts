import { useContainer } from '@app/core/container/useContainer';
import { MessageBus } from '@app/core/messages/MessageBus';
import { trackedAction } from '@app/core/messages/trackedAction';

/** Returns a function that records the named action of the rider. */
export function useTrackedAction(action: string): (value?: unknown) => void {
  const bus = useContainer(MessageBus);
  return (value) => void bus.publish(trackedAction(action, value));
}
