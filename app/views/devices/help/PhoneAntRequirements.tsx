/*
 * Shows what keeps a phone from using ANT+, and vanishes once the checker reports that ANT+ is
 * available. The checker plays two parts: its flags decide which rows appear, and its install
 * methods run when a row's button is pressed. Services that can be downloaded and the dongle that
 * must be plugged in form two separate lists, drawn with the same row component. The component
 * observes the checker, so a flag that changes as MobX state redraws the lists.
 */
import { UrlService } from '@app/api/UrlService';
import Button from '@app/components/buttons/Button';
import { Divider } from '@app/components/feedback/Divider';
import { BodyText } from '@app/components/text/BodyText';
import { CapsLabel } from '@app/components/text/CapsLabel';
import { Heading } from '@app/components/text/Heading';
import { colors } from '@app/components/theme/colors';
import { useContainer } from '@app/core/container/useContainer';
import { logFailureOf } from '@app/core/logging/failures';
import { tStr } from '@app/core/translation/tStr';
import type { IAntAvailabilityChecker } from '@app/devices/ant/plugin/pluginModules';
import { openLink } from '@platform/links/openLink';
import { observer } from 'mobx-react-lite';
import { StyleSheet, View } from 'react-native';

/** What a phone lacks for its own ANT+ services, with a way to get it. */
export const PhoneAntRequirements = observer(function PhoneAntRequirements({
  checker,
}: {
  readonly checker: IAntAvailabilityChecker;
}) {
  const urls = useContainer(UrlService);
  // The hook call has to stay above this return, since React needs the same hooks in the same
  // order on every render.
  if (checker.isAvailable) return null;
  // These are the names under which the applications are listed, in every language.
  const missing = [
    !checker.hasAntRadioService && { name: 'ANT+ Radio Service', install: () => checker.installAntRadioService() },
    !checker.hasAntUsbService && { name: 'ANT+ USB Service', install: () => checker.installAntUsbService() },
    !checker.hasAntPlusPlugins && { name: 'ANT+ Plugins Service', install: () => checker.installAntPlusPlugins() },
  ].filter((service) => service !== false);
  // The two lists are independent. With the three services installed but no hardware, `missing` is
  // empty, so the download text and its caption disappear and just the dongle row is left.
  return (
    <>
      <Divider color="grey5" style={styles.apart} />
      <Heading level="7" text={tStr('ANT+ Device Requirements')} />
      {missing.length > 0 && (
        <>
          <BodyText
            level="small"
            text={tStr('You need to install the following extensions before pairing your devices.')}
          />
          <CapsLabel color="grey9" text={tStr('REQUIRED DOWNLOADS')} />
          {missing.map(({ name, install }) => (
            <Requirement
              key={name}
              name={name}
              icon="download"
              onPress={() => logFailureOf(install(), `The installation of ${name} did not open`)}
            />
          ))}
        </>
      )}
      {!checker.hasHardwareAvailable && (
        <>
          <CapsLabel color="grey9" text={tStr('OTHER REQUIREMENTS')} />
          <Requirement
            name={tStr('ANT+ Dongle')}
            icon="information"
            onPress={() => void openLink(urls.antDeviceHelpUrl())}
          />
          <BodyText level="small" text={tStr('Device requires ANT+ dongle to be connected via USB.')} />
        </>
      )}
    </>
  );
});

/**
 * The button has an icon and no text, so the name is also given to it as its accessibility label.
 * Without that, a screen reader could not tell one download button from the next.
 */
function Requirement(props: {
  readonly name: string;
  readonly icon: 'download' | 'information';
  readonly onPress: () => void;
}) {
  const { name, icon, onPress } = props;
  return (
    <View style={styles.requirement}>
      <BodyText color="grey15" text={name} style={styles.name} />
      <Button type="basic" size="medium" isSquare icon={icon} accessibilityLabel={name} onPress={onPress} />
    </View>
  );
}

const styles = StyleSheet.create({
  apart: { marginTop: 8 },
  requirement: { flexDirection: 'row', alignItems: 'center', borderBottomWidth: 1, borderColor: colors.grey5 },
  name: { flex: 1 },
});
