/*
 * Leads the user from a kind of device to a help text. The first panel lists the categories, and
 * picking one opens a searchable list of its devices, from which a row opens the text. Speedwatt
 * skips that list. The panels share no state here: each passes what the next one needs through
 * openPrimary.
 */
import { useSendScreenViewEvent } from '@app/components/analytics/screenViewEvents';
import Button from '@app/components/buttons/Button';
import TextField from '@app/components/inputs/TextField';
import { BasicSidePanel } from '@app/components/side-panel/blocks/BasicSidePanel';
import { SidePanelService } from '@app/components/side-panel/SidePanelService';
import { BodyText } from '@app/components/text/BodyText';
import { CapsLabel } from '@app/components/text/CapsLabel';
import { Heading } from '@app/components/text/Heading';
import { useContainer } from '@app/core/container/useContainer';
import { SensorType } from '@app/core/enumerations';
import { tStr } from '@app/core/translation/tStr';
import { useLoaded } from '@app/core/view-models/useLoaded';
import { type DeviceDetail, DeviceDetailService } from '@app/devices/naming/DeviceDetailService';
import { isAndroid } from '@platform/device/startFlags';
import { observer } from 'mobx-react-lite';
import { useState } from 'react';
import { StyleSheet, View } from 'react-native';
import { DeviceSignalView } from './DeviceSignalView';
import { GetHelpLink, HelpRow } from './helpLinks';
import { PairingHelpPanel } from './helpTexts';

const SPEEDWATT_NAME = 'Speedwatt';

interface DeviceCategory {
  readonly sensorType: SensorType;
  readonly displayName: string;
  /** The general help text, under the id that the web service gives it. */
  readonly pairingHelpId: number;
}

/**
 * A function rather than a constant, so that tStr runs on each render instead of once when the
 * module loads. The sensor type is also the React key of its row, so it must not occur twice.
 */
const DeviceCategories = (): DeviceCategory[] => [
  { sensorType: SensorType.HeartRate, displayName: tStr('Heart Rate Monitors'), pairingHelpId: 8 },
  { sensorType: SensorType.Power, displayName: tStr('Power Meters'), pairingHelpId: 263 },
  { sensorType: SensorType.Trainer, displayName: tStr('Smart Trainers'), pairingHelpId: 259 },
  { sensorType: SensorType.SpeedCadence, displayName: tStr('Speed & Cadence Sensors'), pairingHelpId: 6 },
  { sensorType: SensorType.Speedwatt, displayName: tStr('Speedwatt'), pairingHelpId: 98 },
];

/** The first panel of the pairing help: the kinds of device. */
export const DeviceHelpPanel = observer(function DeviceHelpPanel() {
  useSendScreenViewEvent('support_device_connectivity');
  const panels = useContainer(SidePanelService);
  const open = (category: DeviceCategory) => {
    // The list panel takes the whole category as its props. The text panel takes a name and a help
    // id, so Speedwatt opens it directly with the fixed name and id 98.
    if (category.sensorType !== SensorType.Speedwatt) panels.openPrimary(DeviceHelpListPanel, category);
    else panels.openPrimary(PairingHelpPanel, { name: SPEEDWATT_NAME, pairingHelpId: category.pairingHelpId });
  };
  return (
    <BasicSidePanel title={tStr('Device Help')} scroll footer={{ type: 'back-only' }}>
      <CapsLabel text={tStr('Select Device Type')} color="grey9" />
      <View style={styles.list}>
        {DeviceCategories().map((category) => (
          <HelpRow key={category.sensorType} label={category.displayName} onPress={() => open(category)} />
        ))}
      </View>
      {isAndroid && (
        <GetHelpLink
          question={tStr('Having trouble with ANT+?')}
          onPress={() => panels.openPrimary(DeviceSignalView, { type: 'ant' })}
        />
      )}
    </BasicSidePanel>
  );
});

const DeviceHelpListPanel = observer(function DeviceHelpListPanel(category: DeviceCategory) {
  const { sensorType, displayName: categoryDisplayName } = category;
  const panels = useContainer(SidePanelService);
  const details = useContainer(DeviceDetailService);
  // Until the load gives a value there are no rows and the list is empty, but the general help
  // below it can already be opened.
  const { value: rows } = useLoaded(sensorType, (type) => details.devicesBySensor(type));
  const [searchText, setSearch] = useState('');
  // Device rows and the general button both open the text here. A device's id may be null and is
  // passed on as such, while the button gives the category's own id, such as 263 for power meters.
  const open = (name: string, pairingHelpId: number | null) =>
    panels.openPrimary(PairingHelpPanel, { name, pairingHelpId });
  return (
    <BasicSidePanel title={categoryDisplayName} scroll footer={{ type: 'back-only' }}>
      <View>
        <TextField
          label={tStr('Search')}
          placeholder={tStr('Type Search Here')}
          icon="search"
          autoCorrect={false}
          value={searchText}
          onChangeText={setSearch}
        />
      </View>
      <View style={styles.list}>
        {matching(rows ?? [], searchText).map(({ id, name, pairingHelpId }) => (
          <HelpRow key={id} label={name} onPress={() => open(name, pairingHelpId)} />
        ))}
      </View>
      <View style={styles.general}>
        <Heading level="7" text={tStr('Not Seeing Your Device?')} />
        <BodyText level="small" color="grey10">
          {tStr('We recommend trying these common')}{' '}
          {tStr({ id: 'pairing solutions for {categoryDisplayName}.', values: { categoryDisplayName } })}
        </BodyText>
        <Button
          size="small"
          text={tStr('General Pairing Help')}
          onPress={() => open(categoryDisplayName, category.pairingHelpId)}
        />
      </View>
    </BasicSidePanel>
  );
});

/** A row without a name cannot be listed. */
function matching(rows: readonly DeviceDetail[], searchText: string) {
  // Both sides are upper-cased, so 'pol' finds 'Apollo'. An empty search matches every row that
  // has a name.
  const wanted = searchText.toLocaleUpperCase();
  // flatMap drops a row by giving an empty array, and its result is a new array, so the in-place
  // sort leaves the loaded rows alone. For 'Alpha' against 'Beta' the comparator gives 0 - 1 = -1,
  // and for equal names 0. It compares character codes, so 'Zeta' comes before 'alpha'.
  return rows
    .flatMap(({ name, ...row }) => (name?.toLocaleUpperCase().includes(wanted) ? [{ ...row, name }] : []))
    .sort((a, b) => Number(a.name > b.name) - Number(a.name < b.name));
}

const styles = StyleSheet.create({
  list: { marginTop: 8, marginBottom: 24 },
  general: { gap: 10 },
});
