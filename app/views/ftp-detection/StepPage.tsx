/*
 * Lays out a step as a scrolling column with an optional footer. The column runs from badge to
 * picture, title, text and children, and each part is left out when its prop is missing. The
 * footer is a sibling of the scroll view and not its child, which is what keeps the buttons from
 * scrolling away.
 */
import { Icon } from '@app/components/icons/Icon';
import type { GlyphName } from '@app/components/icons/unicodes';
import { LayerTitle } from '@app/components/layers/LayerTitle';
import {
  FullscreenModalButtons,
  FullscreenModalFooter,
  FullscreenModalScrollView,
} from '@app/components/modal/fullscreenBlocks';
import { BodyText } from '@app/components/text/BodyText';
import { type ColorName, colors } from '@app/components/theme/colors';
import type { ReactNode } from 'react';
import { StyleSheet, View } from 'react-native';

export interface StepPageProps {
  /**
   * Drawn inside the round badge; without it the badge is left out too, so no empty circle
   * remains.
   */
  readonly icon?: GlyphName;
  /**
   * Has an effect only together with icon.
   */
  readonly iconColor?: ColorName;
  /** Stands above the title, in place of the icon. */
  readonly picture?: ReactNode;
  readonly title?: string;
  readonly text?: string;
  /**
   * Comes last in the column, below title and text, and shares its centring and gap.
   */
  readonly children?: ReactNode;
  /** They stay in view while the page scrolls. */
  readonly buttons?: ReactNode;
}

/** One step of the workflow: a centred column above its buttons. */
export function StepPage({ icon, iconColor = 'grey12', picture, title, text, children, buttons }: StepPageProps) {
  return (
    <>
      <FullscreenModalScrollView style={styles.page} contentContainerStyle={styles.scrolled}>
        <View style={styles.column}>
          {icon && (
            <View style={styles.badge}>
              <Icon name={icon} size={32} color={iconColor} />
            </View>
          )}
          {picture}
          {title && <LayerTitle level="4" color="white" text={title} style={styles.centred} />}
          {text && <BodyText text={text} style={styles.centred} />}
          {children}
        </View>
      </FullscreenModalScrollView>
      {buttons && (
        <FullscreenModalFooter>
          <FullscreenModalButtons>{buttons}</FullscreenModalButtons>
        </FullscreenModalFooter>
      )}
    </>
  );
}

/**
 * The badge is a circle because its radius of 36 is half its side of 72; change them together. The
 * column fills narrow screens and stops growing at 520.
 */
const styles = StyleSheet.create({
  page: { width: '100%' },
  scrolled: { paddingTop: 48, paddingBottom: 24, paddingHorizontal: 24 },
  column: { width: '100%', maxWidth: 520, alignSelf: 'center', alignItems: 'center', gap: 16 },
  badge: {
    width: 72,
    height: 72,
    marginBottom: 8,
    borderRadius: 36,
    alignItems: 'center',
    justifyContent: 'center',
    backgroundColor: colors.grey4,
  },
  centred: { textAlign: 'center' },
});
