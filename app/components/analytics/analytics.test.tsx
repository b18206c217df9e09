// @vitest-environment document
import { Container } from '@app/core/container/Container';
import { ContainerProvider } from '@app/core/container/ContainerProvider';
import type { SystemInfoProvider } from '@app/core/system/SystemInfoProvider';
import { NavigationContext } from '@react-navigation/native';
import { act, render } from '@testing-library/react';
import type { ComponentProps, ReactNode } from 'react';
import { expect, test, vi } from 'vitest';
import { Analytics } from './Analytics';
import { useSendScreenMainViewEvent, useSendScreenViewEvent } from './screenViewEvents';

/**
 * Both kinds of event land in one list, which therefore also shows their order: a screen view as
 * an array of one, a click as a name with its parameters.
 */
function makeAnalytics(isProduction: boolean) {
  const sent: unknown[][] = [];
  const analytics = new Analytics({ isProduction } as SystemInfoProvider, {
    logScreenView: async ({ screen_name }) => void sent.push([screen_name]),
    logEvent: async (name, parameters) => void sent.push([name, parameters]),
  });
  return { analytics, sent };
}

test('a click carries the screen that it happened on', async () => {
  const { analytics, sent } = makeAnalytics(true);
  await analytics.logScreenView('settings');
  await analytics.logClickEvent('training-plans');
  await analytics.logClickEvent('calendar');
  // Only the one special label is rewritten; `calendar` arrives unchanged.
  expect(sent).toEqual([
    ['settings'],
    ['click', { screen_name: 'settings', event_label: 'training_plans' }],
    ['click', { screen_name: 'settings', event_label: 'calendar' }],
  ]);
});

test('outside production nothing is sent, but the screen is known', async () => {
  const { analytics, sent } = makeAnalytics(false);
  await analytics.logScreenView('settings');
  await analytics.logClickEvent('calendar');
  expect(sent).toEqual([]);
  // The name is stored before the check for production, so it is known although the list stays
  // empty.
  expect(analytics.currentScreenName).toBe('settings');
});

test('a service that fails fails nobody', async () => {
  // Silences the warning and counts it: the failure must be logged once, while the promise given
  // to the caller still resolves.
  const report = vi.spyOn(console, 'warn').mockReturnValue();
  const fail = async () => Promise.reject(new Error('offline'));
  const analytics = new Analytics({ isProduction: true } as SystemInfoProvider, {
    logScreenView: fail,
    logEvent: fail,
  });
  await expect(analytics.logClickEvent('calendar')).resolves.toBeUndefined();
  expect(report).toHaveBeenCalledOnce();
});

test('a main screen is reported at each return, a panel only when its name changes', () => {
  const { analytics, sent } = makeAnalytics(true);
  const container = new Container();
  container.bind(Analytics).toConstant(analytics);
  // Holds one listener for each event name, and a later one replaces the earlier. That is enough
  // here, as only `Main` listens to the navigation.
  const listeners = new Map<string, () => void>();
  const navigation = {
    // Being in focus from the start makes `useFocusEffect` run on mount, without a focus event.
    isFocused: () => true,
    addListener: (event: string, listener: () => void) => {
      listeners.set(event, listener);
      return () => listeners.delete(event);
    },
  } as unknown as ComponentProps<typeof NavigationContext.Provider>['value'];

  // Wraps the panel, so that the two hooks run as parent and child within one render.
  const Main = ({ name, children }: { name: string; children: ReactNode }) => {
    useSendScreenMainViewEvent(name);
    return children;
  };
  const Panel = ({ name }: { name: string }) => {
    useSendScreenViewEvent(name);
    return null;
  };
  const screens = (main: string, panel: string) => (
    <NavigationContext.Provider value={navigation}>
      <ContainerProvider container={container}>
        {() => (
          <Main name={main}>
            <Panel name={panel} />
          </Main>
        )}
      </ContainerProvider>
    </NavigationContext.Provider>
  );

  const { rerender } = render(screens('calendar', 'plan_name'));
  // Renames the main screen alone, which must not be reported: its hook keeps the name of the
  // first render. The next render changes the panel name, which must be.
  rerender(screens('renamed', 'plan_name'));
  rerender(screens('renamed', 'plan_load'));
  // The panel comes first because React runs the effects of children before those of their parent.
  expect(sent).toEqual([['plan_name'], ['calendar'], ['plan_load']]);
  act(() => {
    // The blur is needed: `useFocusEffect` ignores a focus event while it still takes the screen
    // to be in focus.
    listeners.get('blur')!();
    listeners.get('focus')!();
  });
  // The return is reported as `calendar`, although the screen has been called `renamed` since.
  expect(sent.at(-1)).toEqual(['calendar']);
});
