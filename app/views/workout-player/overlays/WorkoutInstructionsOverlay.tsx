import { useLayout } from '@app/components/feedback/useLayout';
import { Heading, type HeadingLevel } from '@app/components/text/Heading';
import { textStyles } from '@app/components/theme/textStyles';
import { MemberSettingKey } from '@app/domain/settings/MemberSettingKey';
import type { InstructionTextSize } from '@app/domain/settings/MemberSettings';
import type { Size } from '@platform/device/dimensions';
import { isTablet } from '@platform/device/startFlags';
import { observer } from 'mobx-react-lite';
import { useState } from 'react';
import { Pressable, StyleSheet } from 'react-native';
import { bandsOf, EXTEND_BUTTON_HEIGHT, type PlayerProps } from '../layout/playerFrame';
import { Overlay, softShadow } from './Overlay';

/** A tablet stands further from the rider than a phone on the handlebar. */
const LEVELS: Record<InstructionTextSize, HeadingLevel> = isTablet
  ? { small: '4', medium: '3', large: '2', 'x-large': '1' }
  : { small: '6', medium: '4', large: '3', 'x-large': '2' };

const SIDE_MARGIN = 24;
const WIDEST = 880;
const COUNT_SIZE = isTablet ? 160 : 96;
const LINE_HEIGHT = 1.25;
/** Of a character, in ems: its share of a line that breaks early, times the height of a line. */
const CHARACTER_AREA = 0.84;

/** The largest font size at which a text is sure to fit into an area. */
function fittingSize(area: Size, text: string): number {
  const width = Math.min(area.width - 2 * SIDE_MARGIN, WIDEST);
  return Math.min(area.height / LINE_HEIGHT, Math.sqrt((width * area.height) / (CHARACTER_AREA * text.length)));
}

/** The workout's instructions and the countdown. A tap puts an instruction away until the next one. */
export const WorkoutInstructionsOverlay = observer(function WorkoutInstructionsOverlay({ viewModel }: PlayerProps) {
  const { workoutInstructions: text, controller, services, isPortrait, extension } = viewModel;
  // The last text stays on the layer while it fades out.
  const [shown, setShown] = useState({ given: text, text, isDismissed: false });
  if (shown.given !== text) setShown(text ? { given: text, text, isDismissed: false } : { ...shown, given: text });

  const [area, onLayout] = useLayout();
  const level = LEVELS[services.settings.value(MemberSettingKey.WorkoutInstructionTextSize)] ?? LEVELS.medium;
  const isCount = /^\d$/.test(shown.text);
  const fontSize = isCount ? COUNT_SIZE : textStyles[`heading${level}`].fontSize;
  const { isCountingDown } = controller.countdown;
  const isBelowButton = !isPortrait && extension.isExtendIntervalAvailable && !isCount;
  return (
    <Overlay testID="textOverlay" isOpen={text !== '' && !shown.isDismissed} style={bandsOf(viewModel).lower}>
      <Pressable
        disabled={isCountingDown}
        onLayout={onLayout}
        onPress={() => setShown({ ...shown, isDismissed: true })}
        style={[styles.area, isBelowButton && { top: EXTEND_BUTTON_HEIGHT }]}
      >
        <Heading
          role="status"
          level={level}
          color="white"
          text={shown.text}
          maxFontSizeMultiplier={fittingSize(area, shown.text) / fontSize}
          style={[styles.text, softShadow, isCount && styles.count]}
        />
      </Pressable>
    </Overlay>
  );
});

const styles = StyleSheet.create({
  area: { ...StyleSheet.absoluteFill, alignItems: 'center', justifyContent: 'center', paddingHorizontal: SIDE_MARGIN },
  text: { textAlign: 'center', maxWidth: WIDEST },
  count: { fontSize: COUNT_SIZE, lineHeight: COUNT_SIZE },
});
