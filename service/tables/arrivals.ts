import { type Owner, tablePerMember } from '../store/Store';

/**
 * When a ride or a measurement arrived. A device without a network sends it hours or weeks later. Data of earlier releases
 * has only those that were late, hence the name.
 */
export const arrivalsOf = tablePerMember<string>('LateArrival');
/** By ride: when the rider's answer arrived. That is no news of the ride itself. */
export const answerArrivalsOf = tablePerMember<string>('AnswerArrival');

/** Since when the web service has known of something that happened on that date. */
export function knownSince(owner: Owner, id: string | number | null, date: string): string {
  const arrival = arrivalsOf(owner).get(id ?? '') ?? '';
  return arrival > date ? arrival : date;
}
