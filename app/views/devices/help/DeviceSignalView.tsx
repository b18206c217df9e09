/*
 * Shows the state of one radio and how to get it working. The search reports the obstacle, if
 * there is one, and that decides both the status line and the remedy; the device model is asked
 * only when there is none. Below the remedy come the search button and, for ANT+, the phone's
 * requirements or the key form.
 */
import { UrlService } from '@app/api/UrlService';
import { useSendScreenViewEvent } from '@app/components/analytics/screenViewEvents';
import { Divider } from '@app/components/feedback/Divider';
import { FormNotification } from '@app/components/forms/FormNotification';
import { BasicSidePanel } from '@app/components/side-panel/blocks/BasicSidePanel';
import type { FooterButton } from '@app/components/side-panel/blocks/Footer';
import { BodyText } from '@app/components/text/BodyText';
import { CapsLabel } from '@app/components/text/CapsLabel';
import { Heading } from '@app/components/text/Heading';
import { useContainer, useOptionalService } from '@app/core/container/useContainer';
import { tStr } from '@app/core/translation/tStr';
import { IAntAvailabilityCheckerType } from '@app/devices/ant/plugin/pluginModules';
import { Devices } from '@app/devices/Devices';
import type { RadioObstacle } from '@app/devices/transports/connectors';
import { onWindowFocus } from '@platform/app-state/browserAppState';
import { openLink } from '@platform/links/openLink';
import { observer } from 'mobx-react-lite';
import { useEffect } from 'react';
import { StyleSheet, View } from 'react-native';
import { DeviceSearch, type Radio } from '../DeviceSearch';
import { SearchButton } from '../searchControls';
import { AntNetworkKeyForm } from './AntNetworkKeyForm';
import { PhoneAntRequirements } from './PhoneAntRequirements';

/**
 * The advice for one obstacle. The steps double as React keys, so no two in one remedy may be
 * equal.
 */
interface Remedy {
  readonly heading: string;
  readonly steps: readonly string[];
}

/** The side panel of one radio: whether it works, and what this browser or machine lacks for it. */
export const DeviceSignalView = observer(function DeviceSignalView({ type }: { readonly type: Radio }) {
  useSendScreenViewEvent(type);
  const { model } = useContainer(Devices);
  const search = useContainer(DeviceSearch);
  const urls = useContainer(UrlService);
  // Decides how the ANT+ panel ends: with a checker it shows the phone's requirements, without one
  // the key form. The form is left out in an unsupported browser, which cannot use a dongle
  // whatever key is entered.
  const phoneAnt = useOptionalService(IAntAvailabilityCheckerType);
  // A remedy may send the user to the system settings, so the radio is checked again when the
  // window regains focus. The arrow function returns the result of onWindowFocus for React to run
  // as the cleanup when the panel closes or the radio changes.
  useEffect(() => onWindowFocus(() => search.checkAgain(type)), [search, type]);

  const isAnt = type === 'ant';
  const name = isAnt ? 'ANT+' : 'Bluetooth';
  const obstacle = search.obstacleOf(type);
  // Test devices make Bluetooth count as available, which must not hide that real ones cannot be reached.
  const isConnected = !obstacle && (isAnt ? model.antAvailable : model.bluetoothAvailable);
  // Without an obstacle there is no remedy, even if the status is an error: ANT+ with no obstacle
  // but antAvailable false shows 'ANT+ Disconnected' and no steps. With 'no-hardware' on Bluetooth
  // the status is an error whatever the model says, and the steps appear.
  const remedy = obstacle && (isAnt ? antRemedy(obstacle) : bluetoothRemedy(obstacle));
  // The spoken label writes the plus sign out as a word, unlike the visible name.
  const accessibilityLabel = tStr({
    id: 'Learn more about pairing {0} devices on the Velantor website. This leaves the app.',
    values: { 0: isAnt ? 'ant plus' : 'bluetooth' },
  });
  const learnMore: FooterButton = {
    text: tStr('Learn More'),
    onPress: () => void openLink(isAnt ? urls.antDeviceHelpUrl() : urls.bluetoothHelpUrl()),
    props: { icon: 'web-link', accessibilityLabel },
  };
  return (
    <BasicSidePanel title={name} titleIcon={type} scroll footer={{ type: 'success-only', button2: learnMore }}>
      <View style={styles.column}>
        <FormNotification
          type={isConnected ? 'success' : 'error'}
          isAnimated={false}
          text={`${name} ${isConnected ? tStr('Connected') : tStr('Disconnected')}`}
        />
        <Heading level="6" text={`${tStr('Pairing')} ${name} devices`} style={styles.apart} />
        <BodyText level="small">
          {isAnt
            ? tStr(
                'To pair ANT+ training devices you need a mobile device that is ANT+ compatible. If your device is not compatible natively you can enable ANT+ using a USB ANT+ dongle.',
              )
            : tStr(
                'To pair your Bluetooth training devices you will need a mobile device that is Bluetooth 4.0 compatible.',
              )}
        </BodyText>
        {remedy && (
          <>
            <Divider color="grey5" style={styles.apart} />
            <CapsLabel
              color="grey9"
              text={isAnt ? tStr('ANT+ Device Requirements') : tStr('Bluetooth Requirements')}
              style={styles.apart}
            />
            <Heading level="7" text={remedy.heading} />
            {remedy.steps.map((step) => (
              <BodyText key={step} level="small" selectable text={step} />
            ))}
          </>
        )}
        <SearchButton radio={type} stretch />
        {isAnt && phoneAnt && <PhoneAntRequirements checker={phoneAnt} />}
        {isAnt && !phoneAnt && obstacle !== 'unsupported-browser' && <AntNetworkKeyForm />}
      </View>
    </BasicSidePanel>
  );
});

/**
 * Shared by both radios, and a function so that the text is translated when a remedy is built.
 */
const supportedBrowsers = () =>
  tStr(
    'Open Velantor in Chrome or Edge on Android, Windows, macOS, ChromeOS or Linux. Browsers on an iPhone or iPad, Safari and Firefox cannot reach training devices.',
  );

/**
 * The switch has no default, so under strict null checks a new kind of obstacle fails to compile
 * until it gets a case here and in antRemedy.
 */
function bluetoothRemedy(obstacle: RadioObstacle): Remedy | null {
  switch (obstacle) {
    // The network key concerns ANT+ only. Null hides the whole requirements block.
    case 'no-network-key':
      return null;
    case 'unsupported-browser':
      // The browser option is a step of its own and stays out of tStr, because it must be entered
      // exactly as it stands. Steps are rendered as selectable text, so it can be copied.
      return {
        heading: tStr('This browser has no Bluetooth'),
        steps: [
          supportedBrowsers(),
          tStr('On Linux, start the browser with this option:'),
          '--enable-features=WebBluetooth',
        ],
      };
    case 'no-hardware':
      return {
        heading: tStr('Bluetooth is turned off'),
        steps: [
          tStr('Turn Bluetooth on in the system settings. A computer without Bluetooth needs a USB Bluetooth adapter.'),
        ],
      };
    case 'access-denied':
      return {
        heading: tStr('The browser may not use Bluetooth'),
        steps: [
          tStr(
            "Allow Bluetooth for this site in the browser's settings, and for the browser in the system settings. Android calls this Nearby devices.",
          ),
        ],
      };
  }
}

/**
 * Unlike its Bluetooth counterpart this gives a remedy for each obstacle, so an ANT+ obstacle is
 * never shown without steps.
 */
function antRemedy(obstacle: RadioObstacle): Remedy {
  switch (obstacle) {
    case 'unsupported-browser':
      return { heading: tStr('This browser cannot use a USB dongle'), steps: [supportedBrowsers()] };
    // 'Enter it once' refers to the key form, which the panel shows below these steps when there
    // is no phone checker.
    case 'no-network-key':
      return {
        heading: tStr('The ANT+ network key is missing'),
        steps: [
          tStr(
            'A dongle hears no sensors without it. The key is licensed, so Velantor does not include it: the ANT+ organisation gives it to those who register.',
          ),
          tStr('Enter it once. It stays on this device.'),
        ],
      };
    case 'no-hardware':
      return {
        heading: tStr('ANT+ Dongle'),
        steps: [tStr('Device requires ANT+ dongle to be connected via USB.'), tStr('Plug it in, then choose it here.')],
      };
    // The dongle may be held by another program or lack the system's permission, so the steps
    // cover both.
    case 'access-denied':
      return {
        heading: tStr('The dongle is not free'),
        steps: [
          tStr('Close other training apps, plug the dongle in again and retry.'),
          tStr('On Windows the dongle needs the WinUSB driver. On Linux it needs a udev rule for the USB vendor 0fcf.'),
        ],
      };
  }
}

/**
 * The margin adds to the gap of the column: an element with apart sits 12 + 8 = 20 below the one
 * before it.
 */
const styles = StyleSheet.create({
  column: { gap: 12 },
  apart: { marginTop: 8 },
});
