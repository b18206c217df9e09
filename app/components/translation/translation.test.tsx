// @vitest-environment document
import { Container } from '@app/core/container/Container';
import { ContainerProvider } from '@app/core/container/ContainerProvider';
import { setDisplayTimeZone } from '@app/core/dates/displayTimeZone';
import { Locale } from '@app/core/enumerations';
import { activateLanguage, loadLanguage } from '@app/core/translation/activeLanguage';
import { tStr } from '@app/core/translation/tStr';
import { TranslationService } from '@app/domain/language/TranslationService';
import { act, cleanup, render } from '@testing-library/react';
import { observer } from 'mobx-react-lite';
import moment from 'moment';
import { afterEach, expect, it, vi } from 'vitest';
import { FormattedNumber } from './FormattedNumber';
import { Trans } from './Trans';
import { TranslationProvider } from './TranslationProvider';
import { useDateFormatter } from './useDateFormatter';
import { useSubscribeToLanguageChanges } from './useSubscribeToLanguageChanges';

/**
 * The language is loaded before `act` begins, so that only the switch itself, and the redraw it
 * causes, run inside it.
 */
const use = async (locale: Locale) => {
  const language = await loadLanguage(locale);
  act(() => activateLanguage(language));
};

afterEach(async () => {
  // The trees go first. Otherwise the resets below would still redraw what the last test mounted.
  cleanup();
  setDisplayTimeZone(null);
  await use(Locale.English);
});

/**
 * The provider asks for the service but ignores what it gets, so a plain object will do. The tests
 * switch the language themselves.
 */
function containerWithLanguage(): Container {
  const container = new Container();
  container.bind(TranslationService).toConstant({ selectedLanguage: Locale.English } as TranslationService);
  return container;
}

/**
 * The "#" is written in the active language's number style, so 1500 shows as "1,500" in English
 * and "1.500" in German.
 */
const SECONDS = '{powerSmoothingPeriod, plural, one {# Second} other {# Seconds}}';
const lateEvening = moment.utc('2024-05-01T23:30:00Z');

/**
 * These three pieces follow the language in different ways. `Observing` relies on being an
 * observer, `Dated` on the hook it calls, and `Plain` on the provider, which calls its child
 * function again and so creates new elements.
 */
const Observing = observer(() => <p>{tStr({ id: SECONDS, values: { powerSmoothingPeriod: 1500 } })}</p>);
const Plain = () => <p>{tStr('Calendar')}</p>;
const Dated = () => <p>{useDateFormatter().withLocaleAndTz(lateEvening)}</p>;

it('draws texts, plurals, numbers and dates again in a new language', async () => {
  // 23:30 UTC on 1 May is 01:30 on 2 May in Berlin, so the expected day also shows that the zone
  // is applied.
  setDisplayTimeZone('Europe/Berlin');
  const { container } = render(
    <ContainerProvider container={containerWithLanguage()}>
      {() => (
        <TranslationProvider>
          {() => (
            <>
              <Observing />
              <Plain />
              <Dated />
              <FormattedNumber value={2.5} format={{ minimumFractionDigits: 2 }} />
            </>
          )}
        </TranslationProvider>
      )}
    </ContainerProvider>,
  );
  await use(Locale.English);
  expect(container.textContent).toBe('1,500 SecondsCalendar2 May 20242.50');
  await use(Locale.German);
  expect(container.textContent).toBe('1.500 SekundenKalender2. Mai 20242,50');
  // In New York the same moment is 19:30 on 1 May. The language stays German, so this redraw comes
  // from the time zone alone.
  act(() => setDisplayTimeZone('America/New_York'));
  expect(container.textContent).toContain('1. Mai 2024');
  // The formatter works on clones, so the shared moment is still in UTC.
  expect(lateEvening.format()).toBe('2024-05-01T23:30:00Z');
});

it('redraws a subscribed piece once for each change, until it is removed', async () => {
  const draw = vi.fn();
  const Subscribed = () => {
    useSubscribeToLanguageChanges();
    draw();
    return null;
  };
  const { unmount } = render(<Subscribed />);
  await use(Locale.French);
  // One draw is the first render and the other is the switch to French.
  expect(draw).toHaveBeenCalledTimes(2);
  unmount();
  await use(Locale.German);
  expect(draw).toHaveBeenCalledTimes(2);
});

it('puts elements around tagged words and in place of values', () => {
  const tagged = 'Not yet? <0>Sign <1>up</1></0> now <2>';
  const { container } = render(<Trans id={tagged} components={[<b key="0" />, <u key="1" />]} />);
  // No component has index 2, so "<2>" stays text, and the markup shows it escaped.
  expect(container.innerHTML).toBe('Not yet? <b>Sign <u>up</u></b> now &lt;2&gt;');
  render(<Trans id="Search {0} Workouts" values={{ 0: <i>12</i> }} />, { container });
  expect(container.innerHTML).toBe('Search <i>12</i> Workouts');
});
