import { Token } from '@app/core/container/Token';

/** The planned FTP test that a detection would replace. */
export interface ReplacedTest {
  readonly workoutId: number;
  readonly name: string;
  readonly activityId: string;
}

export interface KestrelWorkflow {
  initKestrelWorkflow(source: 'career' | 'calendar-card', test?: ReplacedTest): void;
}

/** No card offers FTP detection while this is unbound. */
export const KestrelWorkflowType = Token.for<KestrelWorkflow>('KestrelWorkflowOrchestrator');
