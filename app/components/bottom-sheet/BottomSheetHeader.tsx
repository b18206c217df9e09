/*
 * Draws the top of a bottom sheet: a heading, a close button and a divider. Closing goes through
 * BottomSheetService, so the header needs no handle on the sheet that contains it. The heading
 * view carries the id from useLayerTitleId and the accessible name, whether the visible part is
 * the title or the children.
 */
import { useContainer } from '@app/core/container/useContainer';
import { tStr } from '@app/core/translation/tStr';
import type { ReactNode } from 'react';
import { StyleSheet, View } from 'react-native';
import Button from '../buttons/Button';
import { Divider } from '../feedback/Divider';
import { setAccessibilityFocus } from '../feedback/setAccessibilityFocus';
import { Icon } from '../icons/Icon';
import { useLayerTitleId } from '../layers/LayerTitle';
import { Heading } from '../text/Heading';
import { safeArea } from '../theme/safeArea';
import { useSubscribeToLanguageChanges } from '../translation/useSubscribeToLanguageChanges';
import { BottomSheetService } from './BottomSheetService';

export interface BottomSheetHeaderProps {
  readonly title?: string;
  readonly setAccessibilityFocusOnMount?: boolean;
  readonly accessibilityLabels?: { readonly heading?: string; readonly closeButton?: string };
  /** Called after the sheet was told to close. */
  readonly onClose?: () => void;
  /** In place of the title. */
  readonly children?: ReactNode;
}

export function BottomSheetHeader(props: BottomSheetHeaderProps) {
  useSubscribeToLanguageChanges();
  const { title, setAccessibilityFocusOnMount = false, accessibilityLabels = {}, onClose, children } = props;
  const sheet = useContainer(BottomSheetService);
  const close = () => {
    // The sheet closes first, so that an onClose which opens another sheet is not undone by this
    // close.
    sheet.close();
    onClose?.();
  };
  // The ref callback is an imported function with a stable identity, so React does not call it
  // again on each render. The outer view has the heading role, and the inner Heading is
  // presentational, so the role is not given twice. When children replace the title, title still
  // serves as the label unless a heading label is given.
  return (
    <View>
      <View style={safeArea('Left', 'Right')}>
        <View style={styles.row}>
          <View
            ref={setAccessibilityFocusOnMount ? setAccessibilityFocus : undefined}
            id={useLayerTitleId()}
            role="heading"
            aria-level={2}
            aria-label={accessibilityLabels.heading ?? title}
            style={styles.heading}
          >
            {children ?? <Heading level="8" role="presentation" text={title} />}
          </View>
          <Button
            type="basic"
            size="small"
            accessibilityLabel={accessibilityLabels.closeButton ?? tStr('close')}
            onPress={close}
          >
            <Icon name="close" size={20} testID="closeButton" />
          </Button>
        </View>
      </View>
      <Divider color="grey5" />
    </View>
  );
}

const styles = StyleSheet.create({
  row: {
    flexDirection: 'row',
    alignItems: 'center',
    justifyContent: 'space-between',
    paddingVertical: 8,
    paddingLeft: 16,
    paddingRight: 4,
  },
  heading: { flexShrink: 1 },
});
