import { Analytics } from '@app/components/analytics/Analytics';
import { useContainer } from '@app/core/container/useContainer';

/** Makes press handlers that report the click under a label before they act. */
export function useLoggedPress(): (label: string, act: () => void) => () => void {
  const analytics = useContainer(Analytics);
  return (label, act) => () => {
    void analytics.logClickEvent(label);
    act();
  };
}
