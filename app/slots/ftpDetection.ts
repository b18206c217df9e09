import { Token } from '@app/core/container/Token';
import { slot } from './slot';

/** The planned FTP test that a detection would replace. */
export interface ReplacedTest {
  readonly workoutId: number;
  readonly name: string;
  readonly activityId: string;
}

export interface KestrelWorkflow {
  initKestrelWorkflow(source: 'career' | 'calendar-card', test?: ReplacedTest): void;
  /** Whether the member has ridden enough for a detection. False when the check fails. */
  hasSufficientRidesCheck(): Promise<boolean>;
}

/** No card offers FTP detection while this is unbound. */
export const KestrelWorkflowType = Token.for<KestrelWorkflow>('KestrelWorkflowOrchestrator');

export interface EnableKestrelModalProps {
  readonly primaryAction: () => void;
  readonly secondaryAction: () => void;
}

/** Asks whether automatic FTP detection may be switched on. */
export const EnableKestrelModal = slot<EnableKestrelModalProps>('EnableKestrelModal');
