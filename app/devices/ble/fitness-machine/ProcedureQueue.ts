import { FtmsControlPoint } from '../gatt/fitnessMachine';
import type { FitnessMachineService } from './FitnessMachineService';

/** Milliseconds after which a command counts as unanswered, and the next may go. */
export const ANSWER_TIMEOUT = 2000;
const { SetLoad, SetResistance, SetSimulation } = FtmsControlPoint.OpCode;
const TARGETS: readonly number[] = [SetLoad, SetResistance, SetSimulation];
export const isTarget = (opCode: number) => TARGETS.includes(opCode);

interface Procedure {
  readonly opCode: number;
  readonly bytes: Uint8Array;
  resolve(): void;
  reject(failure: unknown): void;
}

/** A fitness machine refuses a command while its answer to the last one is due, so commands wait their turn here. */
export class ProcedureQueue {
  private waiting: Procedure[] = [];
  private running: { readonly opCode: number; isObsolete: boolean; finish(): void } | null = null;
  private isDisposed = false;

  constructor(private readonly service: FitnessMachineService) {}

  /** Resolves when the command is written, or when it no longer needs to be: a target replaces one that still waits. */
  add(opCode: number, parameters: readonly number[]): Promise<void> {
    if (this.isDisposed) return Promise.resolve();
    if (isTarget(opCode)) this.dropTargets();
    return new Promise((resolve, reject) => {
      this.waiting.push({ opCode, bytes: Uint8Array.of(opCode, ...parameters), resolve, reject });
      this.runNext();
    });
  }

  /** Returns whether this is the answer to the latest command of its kind. */
  onAnswer(opCode: number): boolean {
    const { running } = this;
    if (running?.opCode !== opCode) return false;
    running.finish();
    return !running.isObsolete;
  }

  dropTargets(): void {
    this.drop(isTarget);
  }

  dispose(): void {
    this.isDisposed = true;
    this.drop(() => true);
    this.running?.finish();
  }

  private drop(isObsolete: (opCode: number) => boolean): void {
    if (this.running && isObsolete(this.running.opCode)) this.running.isObsolete = true;
    for (const procedure of this.waiting.filter(({ opCode }) => isObsolete(opCode))) procedure.resolve();
    this.waiting = this.waiting.filter(({ opCode }) => !isObsolete(opCode));
  }

  private runNext(): void {
    const procedure = this.running ? undefined : this.waiting.shift();
    if (procedure) void this.run(procedure);
  }

  private async run({ opCode, bytes, resolve, reject }: Procedure): Promise<void> {
    let finish = () => {};
    const answered = new Promise<void>((onAnswer) => (finish = onAnswer));
    this.running = { opCode, isObsolete: false, finish };
    try {
      const { controlPoint } = this.service;
      await controlPoint?.write(bytes);
      resolve();
      const timeout = setTimeout(finish, controlPoint ? ANSWER_TIMEOUT : 0);
      await answered;
      clearTimeout(timeout);
    } catch (failure) {
      reject(failure);
    }
    this.running = null;
    this.runNext();
  }
}
