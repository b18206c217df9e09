import Button from '@app/components/buttons/Button';
import { CloseControl } from '@app/components/modal/BasicModal';
import { BodyText } from '@app/components/text/BodyText';
import { colors } from '@app/components/theme/colors';
import { useContainer } from '@app/core/container/useContainer';
import { tStr } from '@app/core/translation/tStr';
import type { RememberedDevice } from '@app/devices/transports/connectors';
import { observer } from 'mobx-react-lite';
import { useState } from 'react';
import { StyleSheet, View } from 'react-native';
import { DeviceSearch } from '../DeviceSearch';

/**
 * Tells during a ride that a device, or the ANT+ dongle, has dropped out, or that the trainer refuses to be controlled. If
 * only the rider can bring a device back, one press opens the browser's chooser.
 */
export const ChooseDeviceNotice = observer(function ChooseDeviceNotice() {
  const search = useContainer(DeviceSearch);
  // After a reload nobody remembers which devices the ride had, so all that the rider has paired may be missed.
  const [hasBegunWithout] = useState(() => !search.hasConnectedDevices);
  const [waved, setWaved] = useState<readonly string[]>([]);
  const missed = hasBegunWithout ? search.devicesToChooseAgain : search.devicesMissed;
  // The last one was chosen most recently. The first may be a trainer that the rider has sold.
  const latestOf = (devices: readonly RememberedDevice[]) => devices.filter(({ id }) => !waved.includes(id)).at(-1);
  const toChoose = latestOf(missed);
  const dongle = search.isDongleMissed ? { id: 'ANT+ dongle', name: tStr('ANT+ Dongle') } : null;
  // Closing this notice leaves the one that tells when the same trainer drops out.
  const trainer = search.trainerRefusingControl;
  const refusing = trainer && { id: `control of ${trainer.id}`, name: trainer.name };
  const others = [refusing, ...search.devicesReturning, dongle].filter((each) => each !== null);
  const device = toChoose ?? latestOf(others);
  if (!device) return null;
  const explain = () => {
    if (toChoose) return tStr('Your browser needs you to choose this device again. Its name and settings are kept.');
    if (device === dongle) return tStr('Device requires ANT+ dongle to be connected via USB.');
    if (device === refusing)
      return tStr(
        "Velantor can't set this trainer's resistance. Check that no other app or bike computer is controlling it.",
      );
    return `${tStr('Disconnected')}. ${tStr('Pairing Device')}...`;
  };
  return (
    <View role="alert" aria-label={device.name} style={styles.notice}>
      <View style={styles.text}>
        <BodyText level="large" weight="bold" color="grey15" numberOfLines={1} text={device.name} />
        <BodyText text={explain()} />
      </View>
      {toChoose && (
        <Button
          type="primary"
          text={tStr('Choose Again')}
          isDisabled={search.busyRadio !== null}
          onPress={() => void search.search('bluetooth')}
        />
      )}
      <View style={styles.close}>
        <CloseControl hasText={false} onPress={() => setWaved([...waved, device.id])} />
      </View>
    </View>
  );
});

const styles = StyleSheet.create({
  notice: {
    flexDirection: 'row',
    flexWrap: 'wrap',
    alignItems: 'center',
    gap: 12,
    paddingVertical: 10,
    paddingLeft: 16,
    paddingRight: 52,
    backgroundColor: colors.grey4,
    borderTopWidth: 2,
    borderColor: colors.yellow2,
  },
  text: { flexGrow: 1, flexShrink: 1, flexBasis: 180 },
  close: { position: 'absolute', top: 0, right: 0 },
});
