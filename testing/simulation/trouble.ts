import { noor, robin } from '../service';
import type { Step } from './Hand';
import { TROUBLES } from './Line';
import { MINUTE } from './World';

const HOUR = 60 * MINUTE;

/** What happens to a device. */
export const trouble: Readonly<Record<string, Step>> = {
  async 'loses or finds the network'({ device }) {
    device.setConnected(device.line.isCut);
    return device.line.isCut ? 'offline' : 'online';
  },
  async 'has a bad line'({ device, chance }) {
    const kind = chance.pick(TROUBLES);
    const after = Math.floor(chance.between(0, 12));
    const times = Math.floor(chance.between(1, 4));
    device.line.trouble = { kind, after, times };
    return `after ${after} requests, ${times} ${kind}`;
  },
  async 'is restarted'({ device }) {
    device.end();
    await device.start();
    return '';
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
    const hours = chance.pick([-48, -2, 0, 0, 3, 72]);
    device.setClock(hours * HOUR);
    return `${hours} hours`;
  },
};
