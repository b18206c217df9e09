/*
 * Reads the device type and orientation from the observable screen info and limits the width of
 * its children when both call for it. As an observer, it renders again when the device turns.
 */
import { useContainer } from '@app/core/container/useContainer';
import { observer } from 'mobx-react-lite';
import type { ReactNode } from 'react';
import { type StyleProp, StyleSheet, View, type ViewStyle } from 'react-native';
import { UIStore } from '../screen-info/UIStore';

/**
 * On a screen 1200 wide, an unpadded column leaves 150 free on either side.
 */
export const LAYOUT_MAX_WIDTH = 900;

export interface MaxWidthLayoutProps {
  readonly style?: StyleProp<ViewStyle>;
  /**
   * When centred, true puts `style` on the column as well as on the outer view, so a padding of 16
   * applies twice.
   */
  readonly applyContainerStyleToChildren?: boolean;
  readonly children?: ReactNode;
}

/** Centres its content in a column on a tablet in landscape. Turning the device keeps the content's state. */
export const MaxWidthLayout = observer(function MaxWidthLayout(props: MaxWidthLayoutProps) {
  const { style, applyContainerStyleToChildren = true, children } = props;
  const { isTablet, isLandscape } = useContainer(UIStore).screenInfo;
  const isCentred = isTablet && isLandscape;
  // Both cases render the same two views, since a different tree would mount the children anew.
  // Uncentred, the inner view has `display: 'contents'` and so no box of its own.
  return (
    <View style={[style, isCentred && styles.centring]}>
      <View style={isCentred ? [applyContainerStyleToChildren && style, styles.column] : styles.transparent}>
        {children}
      </View>
    </View>
  );
});

const styles = StyleSheet.create({
  centring: { flexDirection: 'row', justifyContent: 'center' },
  column: { flex: 1, maxWidth: LAYOUT_MAX_WIDTH },
  transparent: { display: 'contents' },
});
