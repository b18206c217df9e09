import { observable, runInAction } from 'mobx';

const timeZone = observable.box<string | null>(null);

/** The IANA name of the zone that the rider's dates are shown in, or null for the machine's. Observable. */
export const displayTimeZone = (): string | null => timeZone.get();

export function setDisplayTimeZone(name: string | null): void {
  runInAction(() => timeZone.set(name));
}
