import { useContainer } from '@app/core/container/useContainer';
import { useFocusEffect } from '@react-navigation/native';
import { useCallback, useEffect, useState } from 'react';
import { Analytics } from './Analytics';

/** For the main destinations: reports the screen each time it comes into focus, under the name that it had at first. */
export function useSendScreenMainViewEvent(screenName: string): void {
  const analytics = useContainer(Analytics);
  const [firstName] = useState(screenName);
  useFocusEffect(useCallback(() => void analytics.logScreenView(firstName), [analytics, firstName]));
}

/** For all other screens and panels: reports the name when it is first shown and when it changes. */
export function useSendScreenViewEvent(screenName: string): void {
  const analytics = useContainer(Analytics);
  useEffect(() => void analytics.logScreenView(screenName), [analytics, screenName]);
}
