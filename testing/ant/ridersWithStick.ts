import type { Container } from '@app/core/container/Container';
import { SecureStoreType, UsbType } from '@app/core/system/platformTokens';
import { AntNetworkKey } from '@app/devices/ant/raw/AntNetworkKey';
import { iOSANTConnector } from '@app/devices/ant/raw/iOSANTConnector';
import { Devices } from '@app/devices/Devices';
import { pass, ridersForFile } from '../controlledRides';
import { connect } from '../devices';
import { ScriptedStick, TEST_NETWORK_KEY } from './ScriptedStick';
import type { ScriptedAntSensor } from './sensors';

/** Signed-in riders with a scripted ANT stick, under fake timers. Pairings outlast a test, so give each sensor a number of its own. */
export function ridersWithStick() {
  const { mount } = ridersForFile();

  /** The stick is plugged in, but it has not been chosen, and there is no network key. */
  async function unprepared(stick = new ScriptedStick(), install?: (container: Container) => void) {
    const application = await mount({
      configure(container) {
        install?.(container);
        container.rebind(UsbType).toConstant(stick);
        void container.get(SecureStoreType).remove('ant-network-key');
      },
    });
    const { container } = application;
    const { service, model } = container.get(Devices);
    await service.startANT();

    /** Lets a sensor broadcast, pairs it, and waits until all its details have arrived. */
    async function pair(sensor: ScriptedAntSensor) {
      stick.add(sensor);
      await pass(1);
      const device = await connect(container, String(sensor.number));
      await pass(5);
      return device;
    }
    return {
      ...application,
      stick,
      service,
      model,
      ant: container.get(iOSANTConnector),
      networkKey: container.get(AntNetworkKey),
      pair,
    };
  }

  async function searching(...options: Parameters<typeof unprepared>) {
    const rider = await unprepared(...options);
    await rider.networkKey.save(TEST_NETWORK_KEY);
    await Promise.all([rider.ant.chooseDevice(), pass(2)]);
    return rider;
  }
  return { unprepared, searching };
}
