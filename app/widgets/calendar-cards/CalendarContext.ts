import type { CalendarService } from '@app/domain/calendar/CalendarService';
import { createContext } from 'react';

/** What the cards need of the calendar screen. */
export interface CalendarOnScreen {
  readonly calendar: CalendarService;
}

/** Holds no view model where a card is shown outside the calendar. */
export const CalendarContext = createContext<{ readonly viewModel: CalendarOnScreen | null }>({ viewModel: null });
