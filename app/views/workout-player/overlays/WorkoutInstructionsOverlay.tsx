import { Heading, type HeadingLevel } from '@app/components/text/Heading';
import { MemberSettingKey } from '@app/domain/settings/MemberSettingKey';
import { isTablet } from '@platform/device/startFlags';
import { observer } from 'mobx-react-lite';
import { useState } from 'react';
import { Pressable, StyleSheet } from 'react-native';
import { bandsOf, type PlayerProps } from '../layout/playerFrame';
import { Overlay, softShadow } from './Overlay';

/** A tablet stands further from the rider than a phone on the handlebar. */
const LEVELS: Record<string, HeadingLevel> = isTablet
  ? { small: '4', medium: '3', large: '2', 'x-large': '1' }
  : { small: '6', medium: '4', large: '3', 'x-large': '2' };

/** The workout's instructions and the countdown. A tap puts an instruction away until the next one. */
export const WorkoutInstructionsOverlay = observer(function WorkoutInstructionsOverlay({ viewModel }: PlayerProps) {
  const { workoutInstructions: text, controller, services } = viewModel;
  // The last text stays on the layer while it fades out.
  const [shown, setShown] = useState({ given: text, text, isDismissed: false });
  if (shown.given !== text) setShown(text ? { given: text, text, isDismissed: false } : { ...shown, given: text });

  const size = services.settings.value(MemberSettingKey.WorkoutInstructionTextSize);
  const { isCountingDown } = controller.countdown;
  return (
    <Overlay testID="textOverlay" isOpen={text !== '' && !shown.isDismissed} style={bandsOf(viewModel).lower}>
      <Pressable
        disabled={isCountingDown}
        onPress={() => setShown({ ...shown, isDismissed: true })}
        style={styles.area}
      >
        <Heading
          role="status"
          level={LEVELS[size] ?? LEVELS.medium}
          color="white"
          text={shown.text}
          style={[styles.text, softShadow, /^\d$/.test(shown.text) && styles.count]}
        />
      </Pressable>
    </Overlay>
  );
});

const COUNT_SIZE = isTablet ? 160 : 96;

const styles = StyleSheet.create({
  area: { ...StyleSheet.absoluteFill, alignItems: 'center', justifyContent: 'center', paddingHorizontal: 24 },
  text: { textAlign: 'center', maxWidth: 880 },
  count: { fontSize: COUNT_SIZE, lineHeight: COUNT_SIZE },
});
