/*
 * Draws the top bar of a side panel and decides which buttons it offers. A caller's button wins on
 * its side; otherwise a phone gets a back arrow on the left, and a tablet gets on the right what
 * the panel's variant calls for. Built-in buttons act through the panel service, a caller's button
 * through its own `onPress`. Both kinds pass through `HeaderAction`, which puts the keyboard away
 * before the action runs.
 */
import { useContainer } from '@app/core/container/useContainer';
import { tStr } from '@app/core/translation/tStr';
import { isTablet } from '@platform/device/startFlags';
import { type ReactNode, useState } from 'react';
import { Keyboard, StyleSheet, View, type ViewProps } from 'react-native';
import { useClick } from '../../analytics/useClick';
import { Divider } from '../../feedback/Divider';
import { Shadow } from '../../feedback/Shadow';
import { Icon } from '../../icons/Icon';
import type { GlyphName } from '../../icons/unicodes';
import { useLayerTitleId } from '../../layers/LayerTitle';
import { BodyText } from '../../text/BodyText';
import { colors } from '../../theme/colors';
import { safeArea } from '../../theme/safeArea';
import { useSubscribeToLanguageChanges } from '../../translation/useSubscribeToLanguageChanges';
import { ISidePanelServiceType, type SidePanelVariant } from '../ISidePanelService';
import { HeaderContainer } from './HeaderContainer';
import { HeaderIconButton } from './HeaderIconButton';
import { testIdParser } from './labelParsers';

/**
 * Pads the children below the bar, and indents the title when no leading button stands before it.
 */
export const SIDE_PANEL_HEADER_PADDING = 16;

/** What a screen reader says for the glyphs that mean the same in every panel. */
const glyphLabels = {
  'arrow-left': () => tStr('Back'),
  'arrow-right': () => tStr('Close'),
  // The labels are functions so that the translation is looked up during render. A string made
  // here would keep the language in use when the module loaded.
  close: () => tStr('Close'),
  copy: () => tStr('Copy'),
  delete: () => tStr('Delete'),
  edit: () => tStr('Edit'),
  filter: () => tStr('Filters'),
  information: () => tStr('Details'),
  more: () => tStr('More'),
  search: () => tStr('Search'),
  settings: () => tStr('Settings'),
  share: () => tStr('Share'),
  support: () => tStr('Help'),
} satisfies Partial<Record<GlyphName, () => string>>;

/** A button with any other glyph brings its own translated label. */
export type HeaderButton = { readonly onPress: () => void } & (
  | { readonly icon: keyof typeof glyphLabels; readonly label?: undefined }
  | { readonly icon: GlyphName; readonly label: string }
);

export interface SidePanelHeaderProps extends ViewProps {
  readonly title?: string;
  readonly subtitle?: string;
  readonly titleIcon?: GlyphName;
  readonly titleIconNode?: ReactNode;
  readonly headerComponent?: ReactNode;
  readonly primaryHeaderButton?: HeaderButton;
  readonly secondaryHeaderButton?: HeaderButton;
  /**
   * Replaces the label of the caller's primary button and of the tablet's built-in close button.
   * The phone's back arrow keeps its own label.
   */
  readonly primaryBtnAccessibilityLabel?: string;
  readonly secondaryBtnAccessibilityLabel?: string;
  readonly isWorkoutDetails?: boolean;
  readonly panelType?: SidePanelVariant;
  /** Accepted and ignored. */
  readonly underlineColor?: string;
}

interface HeaderActionProps {
  readonly icon: GlyphName;
  readonly onPress: () => void;
  readonly label: string;
  readonly testID: string;
}

function HeaderAction({ icon, label, testID, onPress }: HeaderActionProps) {
  const press = () => {
    Keyboard.dismiss();
    onPress();
  };
  return (
    <HeaderIconButton accessibilityLabel={label} testID={testID} onPress={press}>
      <Icon name={icon} />
    </HeaderIconButton>
  );
}

/**
 * The comparison with undefined narrows the button to the glyphs that `glyphLabels` knows, so the
 * lookup has an entry. An empty string still counts as the caller's own label.
 */
const labelOf = (button: HeaderButton) => (button.label === undefined ? glyphLabels[button.icon]() : button.label);

export function SidePanelHeader(props: SidePanelHeaderProps) {
  useSubscribeToLanguageChanges();
  // `underlineColor` is taken out by name so that it does not travel with `rest` into the
  // `Shadow`.
  const {
    title,
    subtitle,
    titleIcon,
    titleIconNode,
    headerComponent,
    primaryHeaderButton,
    secondaryHeaderButton,
    primaryBtnAccessibilityLabel,
    secondaryBtnAccessibilityLabel,
    isWorkoutDetails = false,
    panelType = 'primary',
    underlineColor: _underlineColor,
    style,
    children,
    ...rest
  } = props;
  const panels = useContainer(ISidePanelServiceType);
  const click = useClick();
  const titleId = useLayerTitleId();
  // Read once, at the first render, and never set again. A primary panel that opens or closes
  // later therefore neither adds nor removes the close button of a slide-over already on screen.
  const [standsAlone] = useState(!panels.isTabletPrimaryOpen);

  // Back leaves only the variant this header belongs to, whereas `closeAll` names no variant and
  // so leaves every one.
  const goBack = click('back', () => panels.leave(panelType));
  const closeAll = click('close', () => panels.leaveAll());

  // On a tablet without a primary button this is null, and the title group then takes the inset in
  // the button's place.
  const leading = primaryHeaderButton ? (
    <HeaderAction
      {...primaryHeaderButton}
      label={primaryBtnAccessibilityLabel ?? labelOf(primaryHeaderButton)}
      testID="primaryButton"
    />
  ) : isTablet ? null : (
    <HeaderAction icon="arrow-left" label={tStr({ id: 'Back' })} testID="leftArrowIcon" onPress={goBack} />
  );

  // The built-in close button stands on the right, yet it carries the id "primaryButton", by which
  // the tests press it.
  const closing = { label: primaryBtnAccessibilityLabel ?? tStr({ id: 'Close' }), testID: 'primaryButton' };
  // The record needs an entry for each variant, so a new variant fails to compile until its way
  // out is decided here. For a slide-over with a primary panel beneath, the entry is `false`,
  // which React draws as nothing.
  const closeButtons: Record<SidePanelVariant, ReactNode> = {
    primary: <HeaderAction {...closing} icon="close" onPress={closeAll} />,
    slideOut: <HeaderAction {...closing} icon="arrow-right" onPress={() => panels.leaveAll('slideOut')} />,
    // A slide-over returns to the panel beneath it by its footer. Without such a panel, it needs its own way out.
    slideOver: standsAlone && <HeaderAction {...closing} icon="close" onPress={closeAll} />,
  };
  // A secondary button replaces the close button on a tablet. On a phone without one, the right
  // group stays empty.
  const trailing = secondaryHeaderButton ? (
    <HeaderAction
      {...secondaryHeaderButton}
      label={secondaryBtnAccessibilityLabel ?? labelOf(secondaryHeaderButton)}
      testID="secondaryButton"
    />
  ) : isTablet ? (
    closeButtons[panelType]
  ) : null;

  const content = (
    <View style={safeArea('Top', 'Left', 'Right')}>
      <HeaderContainer>
        <View style={[styles.group, styles.leading, !leading && styles.inset]}>
          {leading}
          {title ? (
            <BodyText
              id={titleId}
              text={title}
              level="small"
              weight="semibold"
              numberOfLines={1}
              testID={testIdParser(title, 'Header')}
              style={styles.title}
            />
          ) : null}
          {subtitle ? (
            <>
              <Divider size={8} color="grey9" style={styles.dash} />
              <BodyText text={subtitle} level="small" weight="semibold" numberOfLines={1} style={styles.title} />
            </>
          ) : null}
          {titleIcon && <Icon name={titleIcon} size={20} style={styles.titleIcon} />}
          {titleIconNode}
          {headerComponent}
        </View>
        <View style={styles.group}>{trailing}</View>
      </HeaderContainer>
      {children ? <View style={styles.children}>{children}</View> : null}
    </View>
  );

  // Workout details get a flat band with a bottom border in place of the shadow. `style` and
  // `rest` apply only to the shadowed form below.
  if (isWorkoutDetails) return <View style={styles.band}>{content}</View>;
  return (
    <Shadow backgroundColor="grey3" {...rest} size="small" style={[styles.raised, style]}>
      {content}
    </Shadow>
  );
}

const styles = StyleSheet.create({
  raised: { zIndex: 1 },
  band: { backgroundColor: colors.grey3, borderBottomWidth: 1, borderBottomColor: colors.grey4 },
  group: { flexDirection: 'row', alignItems: 'center' },
  leading: { flex: 1 },
  inset: { paddingLeft: SIDE_PANEL_HEADER_PADDING },
  title: { flexShrink: 1 },
  titleIcon: { marginLeft: 8 },
  dash: { marginHorizontal: 8 },
  children: { paddingHorizontal: SIDE_PANEL_HEADER_PADDING, paddingBottom: SIDE_PANEL_HEADER_PADDING },
});
