/*
 * Draws the spindown panel: one instruction with a gauge under it once the trainer is ready, a
 * loading sign until then, and two controls that close the panel in the same way. The view model
 * decides which phase the rider is in, while the current speed, the target speed and the name are
 * read from the device itself. Both the texts and the gauge ask the view model whether the target
 * speed goal is reached, so they change phase together. The components that read this state are
 * MobX observers and redraw when it changes.
 */
import Button from '@app/components/buttons/Button';
import { Loading } from '@app/components/feedback/Loading';
import { Icon } from '@app/components/icons/Icon';
import { transition } from '@app/components/motion/transitions';
import { UIStore } from '@app/components/screen-info/UIStore';
import { HeaderIconButton } from '@app/components/side-panel/blocks/HeaderIconButton';
import { BodyText } from '@app/components/text/BodyText';
import { CapsLabel } from '@app/components/text/CapsLabel';
import { Heading } from '@app/components/text/Heading';
import { colors } from '@app/components/theme/colors';
import { useContainer } from '@app/core/container/useContainer';
import { clamp } from '@app/core/tools/numbers';
import { tStr } from '@app/core/translation/tStr';
import { formatSpeed } from '@app/core/units/Format';
import { useViewModel } from '@app/core/view-models/useViewModel';
import type { Device } from '@app/devices/model/Device';
import type { RideWithDevices } from '@app/slots/devices';
import { observer } from 'mobx-react-lite';
import { ScrollView, StyleSheet, View } from 'react-native';
import Svg, { Path } from 'react-native-svg';
import { CalibrationViewModel } from './CalibrationViewModel';

export const CALIBRATION_KEY = 'CalibrationView';

export interface CalibrationViewProps {
  readonly device: Device;
  /** Given when the panel is opened from a ride. */
  readonly workoutPlayerViewModel?: RideWithDevices;
}

/** The side panel of a trainer's spindown. */
export const CalibrationView = observer(function CalibrationView({
  device,
  workoutPlayerViewModel,
}: CalibrationViewProps) {
  // The device and the ride are the two arguments that the view model's init expects, in this
  // order.
  const { viewModel } = useViewModel(CalibrationViewModel, device, workoutPlayerViewModel);
  const { isMobile, isLandscape, dimensions } = useContainer(UIStore).screenInfo;
  // A phone held sideways has little height, so the gauge gives way there: a screen 375 high
  // leaves 375 - 200 = 175 for it, and one 300 high gets the lower bound of 120.
  const isCompact = isMobile && isLandscape;
  // Closing waits for the trainer's cancel inside the view model, so the promise is dropped here.
  // A second press does nothing, as the view model remembers that it is closed.
  const close = () => void viewModel.closeCalibration();
  const { heading, line } = instructions(viewModel, device);
  return (
    <View style={styles.panel}>
      <ScrollView contentContainerStyle={[styles.body, isCompact && styles.compactBody]}>
        {viewModel.calibration?.calibrationReady ? (
          <>
            <View style={styles.texts}>
              <Heading level={isCompact ? '5' : '4'} text={heading} aria-live="assertive" style={styles.centred} />
              <BodyText text={line} style={styles.centred} />
            </View>
            <Gauge
              viewModel={viewModel}
              speed={device.speed}
              size={isCompact ? clamp(dimensions.height - 200, 120, SIZE) : SIZE}
            />
            <View style={styles.texts}>
              <CapsLabel text={tStr('Calibrating')} color="grey9" />
              <BodyText text={device.name} color="grey15" style={styles.centred} />
            </View>
          </>
        ) : (
          <Loading />
        )}
      </ScrollView>
      <HeaderIconButton accessibilityLabel={tStr('Close')} style={styles.close} onPress={close}>
        <Icon name="close" />
      </HeaderIconButton>
      <Button type="basic" text={tStr('Cancel')} style={[styles.cancel, !isCompact && styles.raised]} onPress={close} />
    </View>
  );
});

/**
 * Checks the furthest phase first, because targetSpeedReached stays true while the rider coasts.
 * In the opposite order a trainer with a hold phase would never get to the request to stop
 * pedaling.
 */
function instructions(viewModel: CalibrationViewModel, device: Device) {
  const target = formatSpeed(device.spindownCalibrationReadySpeed, viewModel.isMetric);
  // The keys are the placeholders of the texts below: with a target of 36 on a metric account, {0}
  // and {1} become 36.0 and KPH.
  const values = { 0: target, 1: viewModel.speedUnit.toUpperCase() };
  if (viewModel.targetSpeedGoalReached) {
    return { heading: tStr('Stop Pedaling'), line: 'Coast and let your speed drop to 0' };
  }
  // Shown just for trainers whose speed must be held, since for others the goal counts as reached
  // at this same moment. The 20 in the text has to match the length of the view model's
  // holdSpeedTimer.
  if (viewModel.calibration?.targetSpeedReached) {
    const line = `${viewModel.holdSpeedTimer.secondsLeft} seconds remaining`;
    return { heading: tStr({ id: 'Hold {0} {1} for 20 seconds', values }), line };
  }
  return { heading: tStr('Speed Up'), line: tStr({ id: 'Spin up until you reach {0}{1}', values }) };
}

/**
 * Stacks two layers of equal size, the speed within its ring and a check mark. Both stay mounted
 * and merely swap opacity, so that one can fade into the other.
 */
const Gauge = observer(function Gauge(props: {
  readonly viewModel: CalibrationViewModel;
  readonly speed: number | null;
  readonly size: number;
}) {
  const { viewModel, speed, size } = props;
  const isCoasting = viewModel.targetSpeedGoalReached;
  // A gauge at full size gets digits of 56 with a line height of 67.2, and a reduced one gets 32
  // with 38.4.
  const fontSize = size < SIZE ? 32 : 56;
  return (
    <View style={{ width: size, height: size }}>
      <View style={[styles.layer, fade, { opacity: isCoasting ? 0.2 : 1 }]}>
        <CalibrationProgressRing percentage={viewModel.percentageComplete} size={size} />
        <BodyText
          weight="bold"
          color="white"
          allowFontScaling={false}
          text={formatSpeed(speed, viewModel.isMetric)}
          style={{ fontSize, lineHeight: 1.2 * fontSize, fontVariant: ['tabular-nums'] }}
        />
        <CapsLabel text={viewModel.speedUnit} />
      </View>
      <View style={[styles.layer, fade, { opacity: isCoasting ? 1 : 0 }]}>
        <Icon name="checkmark-thick" size={size / 2} color="white" />
      </View>
    </View>
  );
});

const SIZE = 240;
/** An open circle, drawn clockwise from the left end of its gap at the bottom. */
const RING = 'M 96 233.4 A 115.5 115.5 0 1 1 145 233.4';
/**
 * The path's length, rounded up: a full circle of radius 115.5 measures about 725.7, and the gap
 * at the bottom takes some 49.4 of it, which leaves 676.3. It has to change together with the
 * path, or the red arc no longer matches the percentage.
 */
const RING_LENGTH = 677;

/**
 * The red arc is a single dash over the grey ring. At 50 percent the dash is 338.5 long, and the
 * gap after it is as long as the whole ring, so no second dash appears. Zero draws nothing,
 * because round caps would leave a dot even for an empty dash.
 */
function CalibrationProgressRing({ percentage, size }: { readonly percentage: number; readonly size: number }) {
  const stroke = { d: RING, fill: 'none', strokeWidth: 8.67, strokeLinecap: 'round' } as const;
  return (
    <Svg aria-hidden width={size} height={size} viewBox="0 0 241 241" style={StyleSheet.absoluteFill}>
      <Path {...stroke} stroke={colors.grey6} />
      {percentage > 0 && (
        <Path {...stroke} stroke={colors.red} strokeDasharray={[(RING_LENGTH * percentage) / 100, RING_LENGTH]} />
      )}
    </Svg>
  );
}

const fade = transition('opacity', 300);

const styles = StyleSheet.create({
  panel: { flex: 1 },
  body: { flexGrow: 1, alignItems: 'center', justifyContent: 'center', gap: 32, padding: 24 },
  compactBody: { gap: 8, paddingVertical: 8 },
  texts: { alignItems: 'center', gap: 4 },
  centred: { textAlign: 'center' },
  layer: { ...StyleSheet.absoluteFill, alignItems: 'center', justifyContent: 'center' },
  close: { position: 'absolute', top: 0, right: 0 },
  cancel: { alignSelf: 'center' },
  raised: { marginBottom: 24 },
});
