/*
 * Draws nothing itself: while mounted, it copies state from two services to the device's status
 * bar. The `autorun` runs once at mount and again when a value it read changes, without a render
 * of this component.
 */
import { useContainer } from '@app/core/container/useContainer';
import { setStatusBar } from '@platform/device/setStatusBar';
import { isAndroid } from '@platform/device/startFlags';
import { autorun } from 'mobx';
import { useEffect } from 'react';
import { BannerService } from '../banners/BannerService';
import { getBackgroundColorOr } from '../banners/getBackgroundColorOr';
import { colors } from '../theme/colors';
import { StatusBarService } from './StatusBarService';

/** Gives the device's status bar the colour of the open banner, else black. */
export function StatusBar() {
  const statusBar = useContainer(StatusBarService);
  const banners = useContainer(BannerService);
  // The effect returns the disposer of `autorun`, so unmounting or a new service ends the old
  // subscription.
  useEffect(
    () =>
      autorun(() =>
        setStatusBar({
          color: getBackgroundColorOr(colors.black, banners.firstOpenBannerIntent),
          style: isAndroid ? 'light-content' : statusBar.barStyle,
          isHidden: statusBar.isHidden,
        }),
      ),
    [statusBar, banners],
  );
  return null;
}
