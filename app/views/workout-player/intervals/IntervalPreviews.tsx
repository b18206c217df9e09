import { useLayout } from '@app/components/feedback/useLayout';
import { BodyText } from '@app/components/text/BodyText';
import { Heading } from '@app/components/text/Heading';
import { clamp } from '@app/core/tools/numbers';
import { tStr } from '@app/core/translation/tStr';
import { prefersReducedMotion } from '@platform/device/motion';
import { isTablet } from '@platform/device/startFlags';
import { observer } from 'mobx-react-lite';
import { useEffect, useRef } from 'react';
import { ScrollView, StyleSheet, View } from 'react-native';
import type { PlayerProps } from '../layout/playerFrame';
import { formatDuration } from '../stats/statTexts';
import { announceIntervalChanges } from './announceIntervalChanges';
import { IntervalDetailsItem } from './IntervalDetailsItem';

/** The intervals that were ridden, the current one and the next ones. For a screen reader, it announces them too. */
export const IntervalPreviews = observer(function IntervalPreviews({ viewModel }: PlayerProps) {
  const { controller, isScreenReaderEnabled } = viewModel;
  const { announcer } = viewModel.services;
  const isBesideButton = !isTablet && viewModel.isLandscape && viewModel.extension.isExtendIntervalAvailable;
  const { hasPreviewIntervals } = viewModel.readings;
  const isAnnouncing = isScreenReaderEnabled && hasPreviewIntervals;
  useEffect(
    () => (isAnnouncing ? announceIntervalChanges(controller, (text) => announcer.announce(text)) : undefined),
    [isAnnouncing, controller, announcer],
  );
  return (
    <View style={[styles.region, isBesideButton && styles.besideButton]}>
      {isTablet && !controller.isRampTest && <PreviewsHeader viewModel={viewModel} />}
      {hasPreviewIntervals ? (
        <PreviewList viewModel={viewModel} />
      ) : (
        <Heading level="5" text={tStr("Interval Previews aren't available for this workout.")} style={styles.notice} />
      )}
    </View>
  );
});

const PreviewsHeader = observer(function PreviewsHeader({ viewModel }: PlayerProps) {
  const title = tStr('Interval Preview');
  const clock = formatDuration(viewModel.controller.display.remainingTicks, true);
  const remaining = tStr({ id: '{0} until ride ends', values: { 0: clock } });
  return (
    <View role="img" aria-label={`${title}: ${remaining}`} style={styles.header}>
      <BodyText level="extra-large" weight="bold" color="white" text={title} />
      <BodyText level="extra-large" color="grey9" text={remaining} style={styles.clock} />
    </View>
  );
});

/** The rider does not scroll this list: it keeps the current interval in view, after the one just finished. */
const PreviewList = observer(function PreviewList({ viewModel }: PlayerProps) {
  const { previewIntervals, currentPreviewIntervalIndex: currentIndex } = viewModel.controller.display;
  const isStrip = isTablet || viewModel.isLandscape;
  const [size, onLayout] = useLayout();
  const scroller = useRef<ScrollView>(null);
  const content = useRef<View>(null);
  const firstInView = useRef<View>(null);
  const hasScrolled = useRef(false);

  useEffect(() => {
    if (!content.current || size.width === 0) return;
    firstInView.current?.measureLayout(content.current, (x, y) => {
      scroller.current?.scrollTo({ x, y, animated: hasScrolled.current && !prefersReducedMotion });
      hasScrolled.current = true;
    });
  }, [currentIndex, previewIntervals, isStrip, size]);

  return (
    <View onLayout={onLayout} style={styles.list}>
      <ScrollView
        ref={scroller}
        horizontal={isStrip}
        scrollEnabled={false}
        contentContainerStyle={styles.grow}
        style={styles.scroller}
      >
        <View ref={content} style={[styles.grow, isStrip && styles.strip]}>
          {previewIntervals.map((interval, index) => (
            <IntervalDetailsItem
              key={`${interval.start}:${interval.end}`}
              ref={index === Math.max(0, currentIndex - 1) ? firstInView : undefined}
              interval={interval}
              // Items further away all look alike, so only those near the current one render when it changes.
              diffIndex={clamp(index - currentIndex, -2, 3)}
              ftp={viewModel.readings.courseFtp}
              isCard={isStrip}
            />
          ))}
        </View>
      </ScrollView>
    </View>
  );
});

const styles = StyleSheet.create({
  region: { flex: 1, justifyContent: 'center', paddingHorizontal: 12, paddingVertical: 4 },
  // On a tablet, the button that extends an interval floats over the header. A phone on its side has no room for one.
  besideButton: { paddingRight: 200 },
  header: { flexDirection: 'row', gap: 12, paddingVertical: 24, paddingHorizontal: 4 },
  clock: { fontVariant: ['tabular-nums'] },
  notice: { textAlign: 'center' },
  list: { flex: 1 },
  // A swipe that begins on the list belongs to the pager around it.
  scroller: { ...StyleSheet.absoluteFill, pointerEvents: 'none' },
  grow: { flexGrow: 1 },
  strip: { flexDirection: 'row' },
});
