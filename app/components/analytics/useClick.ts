import { useContainer } from '@app/core/container/useContainer';
import { Analytics } from './Analytics';

/** Gives press handlers that report the click under a label before they act. */
export function useClick(): (label: string, act: () => unknown) => () => void {
  const analytics = useContainer(Analytics);
  return (label, act) => () => {
    void analytics.logClickEvent(label);
    act();
  };
}
