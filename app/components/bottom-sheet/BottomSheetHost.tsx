/*
 * Connects BottomSheetService to the screen. The service's config drives a local copy of the
 * sheet, which outlives it by the length of the slide so that the old content can move out. On the
 * way the hook reports 'opening', 'open', 'closing' and 'closed' through the listener it received
 * when attaching. Presses on the backdrop and the error boundary's onClose lead back to the
 * service.
 */
import { useContainer } from '@app/core/container/useContainer';
import { useEffect, useRef, useState } from 'react';
import { StyleSheet, View } from 'react-native';
import { ErrorBoundary } from '../failures/ErrorBoundary';
import { Backdrop } from '../layers/Backdrop';
import { Layer } from '../layers/Layer';
import { keyOf, layerLabel } from '../layers/layerIdentity';
import { LayerLevel } from '../layers/layerStack';
import { transition, useHasArrived } from '../motion/transitions';
import { colors } from '../theme/colors';
import {
  __setHost,
  BottomSheetService,
  type BottomSheetStateListener,
  type IComponentConfig,
} from './BottomSheetService';

/**
 * In milliseconds, shared by the timer and both transitions; with a shorter timer the content
 * would be unmounted before it has moved out.
 */
const SLIDE = 200;

/** Draws the sheet of the service. Mounted once. */
export function BottomSheetHost() {
  const service = useContainer(BottomSheetService);
  const { content, isOpen } = useSheet(service);
  return content && <Sheet service={service} content={content} isOpen={isOpen} />;
}

function useSheet(service: BottomSheetService) {
  const [sheet, setSheet] = useState<{ content?: IComponentConfig; isOpen: boolean }>({ isOpen: false });
  const report = useRef<BottomSheetStateListener>(() => {
    throw new Error('stateListener not initialized');
  });
  useEffect(() => {
    let slide: ReturnType<typeof setTimeout> | undefined;
    const leave = service[__setHost]({
      setStateListener: (listener) => void (report.current = listener),
      setConfig: (config) => {
        // A slide still running is given up: its 'open', or its removal of the content, would
        // otherwise hit the newer sheet.
        clearTimeout(slide);
        report.current(config ? 'opening' : 'closing');
        // On closing, config is undefined, so the old content is kept with isOpen false.
        setSheet(({ content }) => ({ content: config ?? content, isOpen: config !== undefined }));
        // After 200 ms an opening ends in 'open'; a closing drops the content, and the effect
        // below then reports 'closed'.
        slide = setTimeout(() => (config ? report.current('open') : setSheet({ isOpen: false })), SLIDE);
      },
    });
    return () => {
      clearTimeout(slide);
      leave();
    };
  }, [service]);

  // The old content is unmounted before a caller that awaits the closing goes on.
  const isGone = !sheet.content;
  useEffect(() => {
    if (!isGone) return undefined;
    // isOpen is asked when the timer fires, as a sheet may have been opened that React has not
    // rendered yet; 'closed' must not follow its 'opening'.
    const timer = setTimeout(() => service.isOpen || report.current('closed'));
    return () => clearTimeout(timer);
  }, [isGone, service]);
  return sheet;
}

interface SheetProps {
  readonly service: BottomSheetService;
  readonly content: IComponentConfig;
  readonly isOpen: boolean;
}

function Sheet({ service, content, isOpen }: SheetProps) {
  const { component: Content, props = {}, options = {} } = content;
  const hasArrived = useHasArrived(isOpen);
  const pressOutside = () => {
    // A registered action takes precedence over the option, and then nothing here closes the
    // sheet.
    if (service.componentActions.onPressOutside) return service.triggerOnPressOutside();
    const answer = options.onPressOutside?.();
    // The callback may have opened another sheet.
    if (answer === undefined && service.config === content) service.close();
  };
  return (
    <Layer level={LayerLevel.BottomSheet} label={layerLabel(props)} isOpen={isOpen} content={content}>
      <Backdrop
        testID="bottomSheetBackdrop"
        onPress={pressOutside}
        style={[options.withOverlay && styles.dimming, fade, { opacity: hasArrived ? 0.6 : 0 }]}
      />
      <View style={[styles.sheet, slide, { transform: [{ translateY: hasArrived ? 0 : '100%' }] }]}>
        <ErrorBoundary key={keyOf(content)} onClose={service.close}>
          <Content {...props} />
        </ErrorBoundary>
      </View>
    </Layer>
  );
}

const fade = transition('opacity', SLIDE);
const slide = transition('transform', SLIDE, 'ease-out');

const styles = StyleSheet.create({
  dimming: { backgroundColor: colors.grey1 },
  sheet: { position: 'absolute', bottom: 0, width: '100%', maxHeight: '100%', overflow: 'auto' as 'scroll' },
});
