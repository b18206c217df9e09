import { OneAtATime } from './OneAtATime';

/** Runs all work on the same thing in the order in which it was asked for. Work on other things does not wait for it. */
export class InTurnForEach {
  private readonly turns = new Map<string, OneAtATime>();

  run<Result>(id: string, work: () => Promise<Result>): Promise<Result> {
    const turns = this.turns.get(id) ?? new OneAtATime();
    this.turns.set(id, turns);
    return turns.run(work);
  }
}
