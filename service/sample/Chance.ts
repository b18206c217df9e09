/** Random numbers that are the same in every run with the same seed. */
export class Chance {
  constructor(private state: number) {}

  between(least: number, most: number): number {
    this.state = (Math.imul(this.state, 1_664_525) + 1_013_904_223) >>> 0;
    return least + (this.state / 2 ** 32) * (most - least);
  }

  /** Around 0, with about this standard deviation. */
  scatter(deviation: number): number {
    return (this.between(-1, 1) + this.between(-1, 1) + this.between(-1, 1)) * deviation;
  }

  /** A value that strays from 0 by about `deviation`, and takes about `seconds` to come back. Each call is a second. */
  wander(deviation: number, seconds: number): () => number {
    let value = 0;
    return () => (value += this.scatter(deviation * Math.sqrt(2 / seconds)) - value / seconds);
  }

  pick<Item>(items: readonly Item[]): Item {
    return items[Math.floor(this.between(0, items.length))]!;
  }

  id(): string {
    return 'xxxxxxxx-xxxx-4xxx-8xxx-xxxxxxxxxxxx'.replace(/x/g, () => Math.floor(this.between(0, 16)).toString(16));
  }
}
