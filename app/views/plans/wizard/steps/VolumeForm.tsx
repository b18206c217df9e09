/*
 * Offers three training volumes, marks the one that suits the load given earlier, and answers the
 * step when a card is pressed. A press on more than the recommended volume first passes through a
 * confirmation. The form changes only after that, so a cancelled question leaves the earlier
 * choice in place.
 */
import { BodyText } from '@app/components/text/BodyText';
import { CustomPlanVolume } from '@app/core/enumerations';
import { tStr } from '@app/core/translation/tStr';
import { getFullCustomPlanVolumeName } from '@app/domain/plans/custom/CustomPlan';
import { isTablet } from '@platform/device/startFlags';
import { observer } from 'mobx-react-lite';
import { StyleSheet, View } from 'react-native';
import { useBlueprint } from '../BlueprintContext';
import { BlueprintPage } from '../BlueprintPage';
import { getRecommendedVolume } from '../blueprintRules';
import { BoxButton, BoxFigure, BoxGroup, RecommendedLabel } from '../BoxButton';
import { useQuestion } from '../useQuestion';
import { VOLUME_STEP_INDEX } from '../WizardSteps';

/**
 * Built anew on each render so that the texts follow the current language. The workouts figure is
 * the sum of the lines below it, so the two must change together: for High, 3 hard + 1 endurance +
 * 2 easy = 6. Lines also serve as list keys, so they must differ within a card.
 */
function volumeCards() {
  const hard = tStr('3x Hard Intervals');
  const endurance = tStr('1x Endurance');
  const { Low, Mid, High } = CustomPlanVolume;
  return [
    { volume: Low, hours: '3.5', tss: '300', workouts: 3, lines: [hard] },
    { volume: Mid, hours: '5', tss: '400', workouts: 5, lines: [hard, endurance, tStr('1x Easy Ride')] },
    { volume: High, hours: '9', tss: '550', workouts: 6, lines: [hard, endurance, tStr('2x Easy Ride')] },
  ];
}

export const VolumeForm = observer(function VolumeForm() {
  const blueprint = useBlueprint();
  const ask = useQuestion();
  const { load, volume: chosen } = blueprint.form.values;
  const recommended = getRecommendedVolume(load);
  // Decides whether a press needs a confirmation. The comparison relies on the enumeration's
  // values rising from Low to High. With Mid recommended, Low and Mid are taken at once and High
  // asks first. A High that is already chosen does not ask again.
  const press = (volume: CustomPlanVolume) => {
    // Kept as a function because it has two callers: the direct path below, and the question,
    // which calls it only on confirmation.
    const choose = () => blueprint.answer(VOLUME_STEP_INDEX, { volume });
    if (volume === chosen || volume <= recommended) return choose();
    ask({
      title: tStr('Change Training Volume'),
      message: tStr('We highly recommend the suggested training volume. Are you sure you want to change it?'),
      primaryLabel: tStr('Change'),
      clickEvent: 'change',
      onConfirm: choose,
    });
  };

  return (
    <BlueprintPage
      title={tStr('Choose your training volume.')}
      description={tStr(
        "The right training volume gives your body the amount of work it needs to improve while still allowing you to recover between workouts. It's a necessary part of any effective training plan, and a key step toward getting faster.",
      )}
    >
      <BoxGroup isRow={isTablet}>
        {volumeCards().map(({ volume, hours, tss, workouts, lines }) => (
          <BoxButton
            key={volume}
            title={getFullCustomPlanVolumeName(volume)}
            isSelected={volume === chosen}
            onPress={() => press(volume)}
            style={isTablet ? styles.share : volume === recommended && styles.labelled}
          >
            {volume === recommended && <RecommendedLabel />}
            <View style={styles.figures}>
              <BoxFigure value={hours} caption={tStr('Hrs/Week')} />
              <BoxFigure value={tss} caption={tStr('Est TSS/Week')} />
            </View>
            <BodyText level="small" weight="semibold" text={`${workouts} ${tStr('Workouts/Week')}`} />
            {lines.map((line) => (
              <BodyText key={line} level="small" text={`• ${line}`} />
            ))}
          </BoxButton>
        ))}
      </BoxGroup>
    </BlueprintPage>
  );
});

/**
 * Stacked cards get extra room at the top when they carry the recommendation label. On a tablet
 * the cards share the row equally instead, and that extra room is not applied.
 */
const styles = StyleSheet.create({
  share: { flex: 1 },
  labelled: { marginTop: 8, paddingTop: 24 },
  figures: { flexDirection: 'row', gap: 24, marginVertical: 8 },
});
