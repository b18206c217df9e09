import { DAY } from '../server/input';
import { type Owner, tablePerMember } from '../store/Store';

const LATE = DAY / 24;

/** When a ride, an answer or a measurement arrived, if that was late. An answer has the id of its ride. */
const lateArrivalsOf = tablePerMember<string>('LateArrival');

/** `time` is when it happened. A device without a network sends it hours or weeks later. */
export function noteArrival(owner: Owner, id: string | number, time: number): void {
  if (Date.now() - time > LATE) lateArrivalsOf(owner).set(id, new Date().toISOString());
}

/** Since when the web service has known of something that happened on that date. */
export function knownSince(owner: Owner, id: string | number | null, date: string): string {
  const arrival = lateArrivalsOf(owner).get(id ?? '') ?? '';
  return arrival > date ? arrival : date;
}
