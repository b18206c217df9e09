import Button from '@app/components/buttons/Button';
import { SidePanelService } from '@app/components/side-panel/SidePanelService';
import { useContainer } from '@app/core/container/useContainer';
import { tStr } from '@app/core/translation/tStr';
import { DeviceHelpPanel } from '@app/slots/devices';
import { observer } from 'mobx-react-lite';
import { StyleSheet } from 'react-native';

/** The right button of the devices screen's header. It loads with the shell, so it reaches its panel through the slot. */
export const DeviceHelpButton = observer(function DeviceHelpButton() {
  const panels = useContainer(SidePanelService);
  return (
    <Button
      type="basic"
      size="small"
      text={tStr('Help')}
      style={styles.button}
      onPress={() => panels.openPrimary(DeviceHelpPanel)}
    />
  );
});

const styles = StyleSheet.create({ button: { marginRight: 4 } });
