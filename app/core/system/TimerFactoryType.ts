import type { Timers } from '@platform/timers/Timers';
import { Token } from '../container/Token';

/** Timers that keep their pace while the application is out of sight. */
export const TimerFactoryType = Token.for<Timers>('TimerFactory');
