/*
 * Supplies the steps that disturb a device during a simulation. Each step draws its choices from
 * `chance`, acts on the device it is handed and returns a short text with the details, or null
 * where it left the device alone.
 */
import { noor, robin } from '../service';
import type { Step } from './Hand';
import { REFUSALS, TROUBLES } from './Line';
import { MINUTE } from './World';

const HOUR = 60 * MINUTE;

/** What happens to a device. */
export const trouble: Readonly<Record<string, Step>> = {
  async 'loses or finds the network'({ device }) {
    // Passing the present cut state as the new connected state makes this a toggle; the text is
    // read after the switch.
    device.setConnected(device.line.isCut);
    return device.line.isCut ? 'offline' : 'online';
  },
  async 'has a bad line'({ device, chance }) {
    const kind = chance.pick(TROUBLES);
    const after = Math.floor(chance.between(0, 12));
    const times = Math.floor(chance.between(1, 4));
    const status = chance.pick(REFUSALS);
    device.line.trouble = { kind, status, after, times };
    return `after ${after} requests, ${times} ${kind}${kind === 'is refused' ? ` with ${status}` : ''}`;
  },
  async 'is restarted'({ device }) {
    device.end();
    await device.start();
    return '';
  },
  async 'starts in a strict network'({ device, chance }) {
    const status = chance.pick(REFUSALS);
    device.end();
    // Set between the end and the start, with `after` at 0, so that the refusals meet the first
    // requests of the new run.
    device.line.trouble = { kind: 'is refused', status, after: 0, times: 3 };
    await device.start();
    return `which answers ${status}`;
  },
  async 'is put away'({ device, chance }) {
    const minutes = chance.pick([1, 30]);
    await device.rest(minutes * MINUTE);
    return `${minutes} minutes`;
  },
  async 'changes hands'({ device }) {
    await device.signIn(device.rider === robin ? noor : robin);
    return device.rider.member.Username;
  },
  async 'gets a wrong clock'({ device, chance }) {
    // A ride that is sent under another clock than it was ridden under cannot be dated.
    if ((await device.unsentRides()).length > 0) return null;
    // The largest offset is 200 * 24 = 4800 hours, or 200 days; 0 means no offset.
    const hours = chance.pick([-48, -2, 0, 0, 3, 200 * 24]);
    device.setClock(hours * HOUR);
    device.setConnected(chance.pick([true, false]));
    return `${hours} hours${device.line.isCut ? ', and no network to correct it' : ''}`;
  },
};
