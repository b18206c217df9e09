import { useContainer } from '@app/core/container/useContainer';
import { onDimensionsChange, readDimensions } from '@platform/device/dimensions';
import { lockToPortrait, onOrientationChange, readOrientation } from '@platform/device/orientation';
import { isAndroid, isTablet } from '@platform/device/startFlags';
import { useEffect } from 'react';
import { StyleSheet, View, type ViewProps } from 'react-native';
import { UIStore } from './UIStore';

const styles = StyleSheet.create({ fill: { flex: 1 } });

/** The outermost view of the root screen: keeps the screen information current while it is shown. */
export function ScreenInfoContainer({ style, ...rest }: ViewProps) {
  const store = useContainer(UIStore);

  useEffect(() => {
    if (!(isAndroid && isTablet)) void lockToPortrait();
  }, []);

  useEffect(() => {
    // The window may have changed between the creation of the store and this moment.
    store.updateScreenInfo(readDimensions());
    store.updateOrientationInfo(readOrientation());
    const stops = [onOrientationChange(store.updateOrientationInfo), onDimensionsChange(store.updateScreenInfo)];
    return () => stops.forEach((stop) => stop());
  }, [store]);

  return <View {...rest} style={[styles.fill, style]} />;
}
