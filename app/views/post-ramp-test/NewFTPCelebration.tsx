/*
 * Celebrates a raised FTP, offers to share it and leads on to the next view. One function draws
 * the result at any width, so the screen and the shared card show the same content at different
 * sizes. The layout has two shapes: result above buttons, or side by side on a phone lying on its
 * side. Values and the way onward come from the flow's context.
 */
import { RequireRole } from '@app/components/accessibility/RequireRole';
import Button from '@app/components/buttons/Button';
import { Confetti } from '@app/components/motion/Confetti';
import { UIStore } from '@app/components/screen-info/UIStore';
import { colors } from '@app/components/theme/colors';
import { useContainer } from '@app/core/container/useContainer';
import { tStr } from '@app/core/translation/tStr';
import { Roles } from '@app/domain/member/Roles';
import { CelebrationShareButton } from '@app/widgets/sharing/CelebrationShareButton';
import { NewFTPSocialScreenshot } from '@app/widgets/sharing/NewFTPSocialScreenshot';
import { getPortraitViewDimensions } from '@app/widgets/sharing/portraitSize';
import { ShareCardFrame, sharedContentWidth } from '@app/widgets/sharing/ShareCardFrame';
import { isTablet } from '@platform/device/startFlags';
import { observer } from 'mobx-react-lite';
import { useState } from 'react';
import { Pressable, StyleSheet, View } from 'react-native';
import { usePostRampTestContext } from './PostRampTestContext';

export const NewFTPCelebration = observer(function NewFTPCelebration() {
  const { currentFtp, newFtp, workoutRecord, goToNextView } = usePostRampTestContext();
  // Set only by the debug button for administrators. It replaces the screen with the card as it
  // would be shared, and a press anywhere on it leads back.
  const [isPreviewed, setIsPreviewed] = useState(false);
  const { dimensions, isLandscape } = useContainer(UIStore).screenInfo;
  // A browser may refuse to keep a phone's screen upright. On its side, the buttons stand beside the result.
  const isWide = isLandscape && !isTablet;
  // A wide screen uses all of its dimensions. In the other cases the content keeps to portrait
  // proportions, even on a tablet in landscape.
  const area = isWide ? dimensions : getPortraitViewDimensions(dimensions);
  // When wide, the result gets half the width at most, and less if its height would not fit: the
  // room left under the texts times 1.5. On an 844 by 390 screen that is min(422, (390 - 210) *
  // 1.5) = 270.
  const resultWidth = isWide ? Math.min(area.width / 2, (area.height - TEXTS_HEIGHT) * 1.5) : area.width;
  const result = (width: number) => (
    <NewFTPSocialScreenshot currentFtp={currentFtp} newFtp={newFtp} workoutRecord={workoutRecord} width={width} />
  );
  // A function, so the share button can have the card drawn when it needs one, at the width for
  // sharing and not that of the screen.
  const card = () => <ShareCardFrame>{result(sharedContentWidth())}</ShareCardFrame>;

  if (isPreviewed) {
    return (
      <Pressable role="button" aria-label={tStr('Close')} onPress={() => setIsPreviewed(false)} style={styles.screen}>
        {card()}
      </Pressable>
    );
  }
  return (
    <View style={styles.screen}>
      <View style={[area, styles.area, isWide && styles.row]}>
        {!isWide && <View style={styles.space} />}
        <View style={styles.result}>{result(resultWidth)}</View>
        <View style={[styles.buttons, isWide && styles.half]}>
          <CelebrationShareButton
            screenshotGeneratorFn={card}
            trackedActionType="NewFTPCelebrationShare"
            trackedActionValue={{ currentFtp, newFtp }}
          />
          <Button type="primary" size="medium" text={tStr('Close')} onPress={goToNextView} />
          <RequireRole roles={Roles.Admin}>
            <Button type="temp" text="debug" onPress={() => setIsPreviewed(true)} />
          </RequireRole>
        </View>
      </View>
      <Confetti />
    </View>
  );
});

/** What the result shows above its chart, and some room around it. */
const TEXTS_HEIGHT = 210;

/**
 * Upright, the height is split 1 : 4 : 2 between spacer, result and buttons. On its side the
 * spacer is gone and "half" raises the buttons to 4, equal to the result. It must come after
 * "buttons" in the style array to override that flex.
 */
const styles = StyleSheet.create({
  screen: {
    flex: 1,
    alignItems: 'center',
    justifyContent: 'center',
    backgroundImage: `linear-gradient(${colors.grey1}, ${colors.black})`,
  },
  area: { maxWidth: '100%', maxHeight: '100%' },
  row: { flexDirection: 'row', paddingHorizontal: '8%' },
  space: { flex: 1 },
  result: { flex: 4, justifyContent: 'center' },
  buttons: {
    flex: 2,
    flexDirection: 'row',
    flexWrap: 'wrap',
    alignContent: 'center',
    justifyContent: 'center',
    gap: 16,
  },
  half: { flex: 4 },
});
