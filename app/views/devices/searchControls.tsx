/*
 * Provides the buttons that start a device search and the card for a remembered device that must
 * be chosen again. They share one search service, whose `busyRadio` says which radio is searching,
 * or null for none. That shared state is why a search begun in one place disables the search
 * buttons in the others. Results are not returned here: the components start the work and redraw
 * when the service changes.
 */
import Button, { type ButtonProps } from '@app/components/buttons/Button';
import { BodyText } from '@app/components/text/BodyText';
import { Heading } from '@app/components/text/Heading';
import { colors } from '@app/components/theme/colors';
import { useContainer } from '@app/core/container/useContainer';
import { tStr } from '@app/core/translation/tStr';
import type { RememberedDevice } from '@app/devices/transports/connectors';
import { observer } from 'mobx-react-lite';
import { StyleSheet, View, type ViewProps } from 'react-native';
import { DeviceFailures } from './DeviceFailures';
import { DeviceSearch, type Radio } from './DeviceSearch';

export interface SearchButtonProps extends Pick<ButtonProps, 'type' | 'size' | 'stretch'> {
  readonly radio: Radio;
}

/** Opens the browser's chooser. It is absent where that cannot help. */
export const SearchButton = observer(function SearchButton({ radio, ...look }: SearchButtonProps) {
  const search = useContainer(DeviceSearch);
  if (!search.canSearch(radio)) return null;
  const label = radio === 'ant' ? tStr('Add ANT+ Dongle') : tStr('Search for Devices');
  // The label and the lock use different tests. While Bluetooth is searching, its button alone
  // says so, but the ANT+ button is disabled too, so a second search cannot be started from here.
  return (
    <Button
      {...look}
      icon={radio}
      text={search.busyRadio === radio ? tStr('Searching...') : label}
      testID={`${radio}SearchButton`}
      isDisabled={search.busyRadio !== null}
      onPress={() => void search.search(radio)}
    />
  );
});

export const SearchButtons = observer(function SearchButtons({ style }: Pick<ViewProps, 'style'>) {
  const search = useContainer(DeviceSearch);
  // Each button already hides itself, but the surrounding view would remain and still take up its
  // parent's gap. Returning null when neither radio can search avoids that empty space.
  if (!search.canSearch('bluetooth') && !search.canSearch('ant')) return null;
  return (
    <View style={[styles.buttons, style]}>
      <SearchButton radio="bluetooth" size="small" />
      <SearchButton radio="ant" size="small" />
    </View>
  );
});

export interface ChooseAgainCardProps extends Pick<ViewProps, 'style'> {
  readonly device: RememberedDevice;
}

/**
 * A card for a device that the browser no longer offers without the rider's choice. It gives two
 * ways out: open the chooser again or forget the device.
 */
export const ChooseAgainCard = observer(function ChooseAgainCard({ device, style }: ChooseAgainCardProps) {
  const search = useContainer(DeviceSearch);
  const failures = useContainer(DeviceFailures);
  // The search is given a radio and no device id, so the rider has to pick this device in the
  // chooser. Forgetting does use the id, and its promise goes to the failure watcher so that a
  // rejection is handled there.
  return (
    <View role="group" aria-label={device.name} style={[styles.card, style]}>
      <Heading level="6" numberOfLines={2} text={device.name} />
      <BodyText
        level="small"
        color="grey10"
        text={tStr('Your browser needs you to choose this device again. Its name and settings are kept.')}
      />
      <View style={styles.buttons}>
        <Button
          type="primary"
          size="small"
          text={tStr('Choose Again')}
          isDisabled={search.busyRadio !== null}
          onPress={() => void search.search('bluetooth')}
        />
        <Button
          type="basic"
          size="small"
          text={tStr('Forget Device')}
          onPress={() => void failures.watch(search.forget(device.id))}
        />
      </View>
    </View>
  );
});

const styles = StyleSheet.create({
  buttons: { flexDirection: 'row', flexWrap: 'wrap', columnGap: 12, rowGap: 14 },
  card: { gap: 8, padding: 16, borderWidth: 1, borderRadius: 2, borderStyle: 'dashed', borderColor: colors.grey6 },
});
