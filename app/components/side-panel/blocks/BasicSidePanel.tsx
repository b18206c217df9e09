/*
 * Lays out a side panel from top to bottom: header, content that may scroll, and footer. It looks
 * up the panel's key in the side panel service and passes the variant it finds to both header and
 * footer, so that the footer's back button leaves the right column.
 */
import { useContainer } from '@app/core/container/useContainer';
import type { ReactNode } from 'react';
import { ScrollView, type StyleProp, StyleSheet, View, type ViewStyle } from 'react-native';
import { dismissesKeyboardByDrag } from '../../forms/KeyboardDismissArea';
import { ISidePanelServiceType } from '../ISidePanelService';
import { Footer, type FooterDescription, type SubmissionStatus } from './Footer';
import { SidePanelContent, SidePanelContentWrapper } from './SidePanelContent';
import { SidePanelHeader, type SidePanelHeaderProps } from './SidePanelHeader';

type HeaderProps = Pick<
  SidePanelHeaderProps,
  | 'title'
  | 'subtitle'
  | 'titleIcon'
  | 'titleIconNode'
  | 'headerComponent'
  | 'primaryHeaderButton'
  | 'secondaryHeaderButton'
  | 'isWorkoutDetails'
>;

export interface BasicSidePanelProps extends HeaderProps {
  /** Below the header's row. */
  readonly headerChildren?: ReactNode;
  readonly headerStyle?: StyleProp<ViewStyle>;
  /** The key under which the panel was opened. */
  readonly sidePanelKey?: string;
  /**
   * Off by default; the content then has to fit or scroll by itself.
   */
  readonly scroll?: boolean;
  /**
   * While this is true the footer is not rendered at all, so its buttons are out of reach.
   */
  readonly loading?: boolean;
  /** The content reaches the panel's edges. */
  readonly fullSize?: boolean;
  readonly footer?: FooterDescription;
  readonly submissionStatus?: SubmissionStatus;
  readonly children?: ReactNode;
}

/** A panel's header, content and footer. */
export function BasicSidePanel(props: BasicSidePanelProps) {
  const {
    headerChildren,
    headerStyle,
    sidePanelKey,
    scroll = false,
    loading = false,
    fullSize = false,
    footer,
    submissionStatus,
    children,
    ...header
  } = props;
  // Without a key, or with one that neither the slide-over nor the slide-out holds, this is
  // primary. It is primary on a phone as well, where going back ignores the variant.
  const { panelType } = useContainer(ISidePanelServiceType).getSidePanelMeta(sidePanelKey);
  const content = <SidePanelContent style={fullSize && styles.fullSize}>{children}</SidePanelContent>;
  return (
    <View style={styles.panel}>
      <SidePanelHeader {...header} style={headerStyle} panelType={panelType}>
        {headerChildren}
      </SidePanelHeader>
      <SidePanelContentWrapper loading={loading}>
        {scroll ? (
          <ScrollView
            testID="sidePanelScrollView"
            tabIndex={0}
            {...dismissesKeyboardByDrag}
            contentContainerStyle={styles.scrolled}
          >
            {content}
          </ScrollView>
        ) : (
          content
        )}
      </SidePanelContentWrapper>
      {!loading && <Footer footer={footer} submissionStatus={submissionStatus} panelType={panelType} />}
    </View>
  );
}

/**
 * flexGrow lets short content fill the height of the scroll view, while long content can still
 * grow beyond it.
 */
const styles = StyleSheet.create({
  panel: { flex: 1 },
  scrolled: { flexGrow: 1 },
  fullSize: { padding: 0 },
});
