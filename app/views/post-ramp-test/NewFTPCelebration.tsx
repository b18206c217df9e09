import { RequireRole } from '@app/components/accessibility/RequireRole';
import Button from '@app/components/buttons/Button';
import { Confetti } from '@app/components/motion/Confetti';
import { colors } from '@app/components/theme/colors';
import { tStr } from '@app/core/translation/tStr';
import { Roles } from '@app/domain/member/Roles';
import { CelebrationShareButton } from '@app/widgets/sharing/CelebrationShareButton';
import { NewFTPSocialScreenshot } from '@app/widgets/sharing/NewFTPSocialScreenshot';
import { getPortraitViewDimensions } from '@app/widgets/sharing/portraitSize';
import { ShareCardFrame, sharedContentWidth } from '@app/widgets/sharing/ShareCardFrame';
import { observer } from 'mobx-react-lite';
import { useState } from 'react';
import { Pressable, StyleSheet, View } from 'react-native';
import { usePostRampTestContext } from './PostRampTestContext';

export const NewFTPCelebration = observer(function NewFTPCelebration() {
  const { currentFtp, newFtp, workoutRecord, goToNextView } = usePostRampTestContext();
  const [isPreviewed, setIsPreviewed] = useState(false);
  const area = getPortraitViewDimensions();
  const result = (width: number) => (
    <NewFTPSocialScreenshot currentFtp={currentFtp} newFtp={newFtp} workoutRecord={workoutRecord} width={width} />
  );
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
      <View style={[area, styles.area]}>
        <View style={styles.space} />
        <View style={styles.result}>{result(area.width)}</View>
        <View style={styles.buttons}>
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

const styles = StyleSheet.create({
  screen: {
    flex: 1,
    alignItems: 'center',
    justifyContent: 'center',
    backgroundImage: `linear-gradient(${colors.grey1}, ${colors.black})`,
  },
  area: { maxWidth: '100%', maxHeight: '100%' },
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
});
