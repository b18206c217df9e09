/*
 * Shows a bubble with an arrow next to the trigger that opened it. Pressing the trigger measures
 * its place in the window; that rectangle is the only open state, and clearing it closes the
 * tooltip. The bubble renders in a modal, measures itself, and then works out its side and
 * position from the two sizes.
 */
import { tStr } from '@app/core/translation/tStr';
import { TOOLTIP } from '@app/navigation/BackHandlerService';
import { useBackWhileOpen } from '@app/navigation/backHooks';
import { cloneElement, type ReactElement, type ReactNode, useRef, useState } from 'react';
import { type LayoutRectangle, Modal, Pressable, StyleSheet, useWindowDimensions, View } from 'react-native';
import { isNullRect, useLayout } from '../feedback/useLayout';
import { BodyText, type BodyTextProps } from '../text/BodyText';
import { colors } from '../theme/colors';
import { useSubscribeToLanguageChanges } from '../translation/useSubscribeToLanguageChanges';

export interface TooltipProps {
  /** Opens the tooltip when pressed. It has no press handler of its own. */
  readonly trigger: ReactElement<{ onPress?: () => void }>;
  /** Where there is no room, the tooltip takes the other side. */
  readonly placement?: 'top' | 'bottom';
  readonly maxWidth?: number;
  readonly children?: ReactNode;
}

const SIDE_MARGIN = 12;
/**
 * Turned by 45 degrees and scaled by 0.7, the square is about 15.8 from corner to corner. Centred
 * on the edge of the box, it sticks out by about 8, which is the `ARROW / 2` in the reach below.
 */
const ARROW = 16;
const GAP = 4;

export function Tooltip({ trigger, placement = 'top', maxWidth = 312, children }: TooltipProps) {
  useSubscribeToLanguageChanges();
  const anchorView = useRef<View>(null);
  // Null means closed. Keeping the rectangle instead of a separate flag rules out an open tooltip
  // without a position.
  const [anchor, setAnchor] = useState<LayoutRectangle | null>(null);
  // The rectangle arrives in a callback, so the tooltip opens only after the measurement. It is
  // taken once per opening and does not follow the trigger if that moves meanwhile.
  const open = () => anchorView.current?.measureInWindow((x, y, width, height) => setAnchor({ x, y, width, height }));
  const close = () => setAnchor(null);
  const isOpen = anchor !== null;
  useBackWhileOpen(TOOLTIP, isOpen, close);
  // The anchor view wraps the trigger to give it something measurable. In the modal the backdrop
  // precedes the bubble and lies beneath it, so a press outside closes the tooltip while a press
  // on the bubble does not reach the backdrop.
  return (
    <View ref={anchorView} style={styles.anchor}>
      {cloneElement(trigger, { onPress: open })}
      <Modal transparent visible={isOpen} onRequestClose={close} aria-label={tStr('Help')}>
        <Pressable aria-hidden tabIndex={-1} testID="tooltipBackdrop" onPress={close} style={StyleSheet.absoluteFill} />
        {anchor && (
          <Bubble anchor={anchor} placement={placement} maxWidth={maxWidth}>
            {children}
          </Bubble>
        )}
      </Modal>
    </View>
  );
}

interface BubbleProps extends Required<Pick<TooltipProps, 'placement' | 'maxWidth'>> {
  readonly anchor: LayoutRectangle;
  readonly children: ReactNode;
}

function Bubble({ anchor, placement, maxWidth, children }: BubbleProps) {
  // The size is known only after the first layout. Until then the box is laid out with zero
  // opacity, so that it is not seen jumping into place.
  const [size, onLayout] = useLayout();
  const window = useWindowDimensions();
  const centre = anchor.x + anchor.width / 2;
  const rightmost = window.width - SIDE_MARGIN - size.width;
  // Centres the box on the trigger, then keeps it inside the margins. With a window 400 wide, a
  // box of 200 and a centre of 350, the wish is 250 but `rightmost` is 188, so left is 188. The
  // arrow then starts at 350 - 188 - 8 = 154 and still points at the centre. The left margin wins
  // if both cannot be kept.
  const left = Math.max(SIDE_MARGIN, Math.min(centre - size.width / 2, rightmost));

  // The room needed on one side: a box 60 high needs 60 + 8 + 4 = 72.
  const reach = size.height + ARROW / 2 + GAP;
  const fitsAbove = anchor.y >= reach;
  const fitsBelow = window.height - anchor.y - anchor.height >= reach;
  // The wished side is given up only if it lacks room and the other has enough. When neither fits,
  // the wish stands.
  const isAbove = placement === 'top' ? fitsAbove || !fitsBelow : fitsAbove && !fitsBelow;
  // Above, the top is held at 0, so a box that is too high may cover its trigger. Below, `reach -
  // size.height` leaves just the arrow and the gap, 12.
  const top = isAbove ? Math.max(0, anchor.y - reach) : anchor.y + anchor.height + reach - size.height;
  const arrowSide = isAbove ? { bottom: -ARROW / 2 } : { top: -ARROW / 2 };

  return (
    <View
      role="tooltip"
      tabIndex={0}
      onLayout={onLayout}
      style={[
        styles.box,
        { left, top, maxWidth: Math.min(maxWidth, window.width - 2 * SIDE_MARGIN) },
        isNullRect(size) && styles.unmeasured,
      ]}
    >
      <View style={[styles.arrow, arrowSide, { left: centre - left - ARROW / 2 }]} />
      {children}
    </View>
  );
}

const styles = StyleSheet.create({
  anchor: { alignSelf: 'flex-start' },
  box: { position: 'absolute', padding: 16, borderRadius: 2, backgroundColor: colors.grey5 },
  arrow: {
    position: 'absolute',
    width: ARROW,
    height: ARROW,
    backgroundColor: colors.grey5,
    transform: [{ rotate: '45deg' }, { scale: 0.7 }],
  },
  unmeasured: { opacity: 0 },
});

/**
 * The caller's style comes last, so it can change the margin below the title.
 */
export function TooltipTitle({ style, ...rest }: BodyTextProps) {
  return <BodyText level="medium" weight="bold" color="grey15" {...rest} style={[{ marginBottom: 8 }, style]} />;
}

export function TooltipText(props: BodyTextProps) {
  return <BodyText level="small" {...props} />;
}
