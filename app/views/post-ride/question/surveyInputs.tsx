/*
 * Holds the parts that the full-page survey and the one in a ride's details have in common: the
 * choice of headline, the list of options with its effort bars, and the field for the rider's own
 * words. The components keep no state of their own. They read the SurveyQuestion they are given
 * and send typed text back to it, while a pressed option goes to the caller's onPress, which
 * decides what happens next.
 */
import { Icon } from '@app/components/icons/Icon';
import { MultiLineInput } from '@app/components/inputs/MultiLineInput';
import { RadioGroup } from '@app/components/inputs/RadioGroup';
import { SingleOptionButton } from '@app/components/inputs/SingleOptionButton';
import { colors, keepsColors } from '@app/components/theme/colors';
import { useContainer } from '@app/core/container/useContainer';
import { SurveyOptionKind } from '@app/core/enumerations';
import { surveyWorkoutTypeToSurveyType } from '@app/core/training/surveyTypes';
import { tStr } from '@app/core/translation/tStr';
import { useLoaded } from '@app/core/view-models/useLoaded';
import { MemberService } from '@app/domain/member/MemberService';
import { Roles } from '@app/domain/member/Roles';
import { IClassificationDomainServiceType } from '@app/domain/surveys/rideOutcomes';
import type { MissedSurvey } from '@app/domain/surveys/surveyEndpoints';
import type { SurveyOption } from '@app/domain/surveys/SurveyOptionService';
import type { SurveyQuestion } from '@app/domain/surveys/SurveyQuestion';
import { isTablet } from '@platform/device/startFlags';
import { observer } from 'mobx-react-lite';
import { StyleSheet, View } from 'react-native';
import { getSurveyHeadlineText, getSurveyHeadlineTextRGv2, type SurveyHeadlines } from './surveyHeadlines';

/** The calling component must be an observer. */
export function useSurveyHeadlines(
  { surveyWorkoutType, showChildSurvey }: SurveyQuestion,
  rideId: string | null,
  missedSurvey?: MissedSurvey | null,
  isUnassociated?: boolean,
): SurveyHeadlines {
  // The classification is loaded with or without the role, since hooks must run in the same order
  // at each render; the older headlines do not use it.
  const classifications = useContainer(IClassificationDomainServiceType);
  const { value: classification } = useLoaded(rideId, (id) => classifications.getClassification(id));
  return useContainer(MemberService).roles.has(Roles.RidegradesV2EarlyAccess)
    ? getSurveyHeadlineTextRGv2(classification, showChildSurvey, missedSurvey, isUnassociated)
    : getSurveyHeadlineText(surveyWorkoutTypeToSurveyType(surveyWorkoutType), showChildSurvey, missedSurvey);
}

/**
 * Five options still fit one column; the sixth brings the second.
 */
const getSurveyColumnsCount = (options: readonly SurveyOption[]) => (options.length > 5 ? 2 : 1);

interface SurveyOptionListProps {
  readonly question: SurveyQuestion;
  readonly label: string;
  readonly isSidePanel?: boolean;
  readonly onPress: (option: SurveyOption) => void;
}

export const SurveyOptionList = observer(function SurveyOptionList(props: SurveyOptionListProps) {
  const { question, label, isSidePanel, onPress } = props;
  const { listedOptions, tempSelectedSurveyOption: picked } = question;
  // Two columns need a tablet, the full page and more than five options. A side panel keeps one
  // column however long the list is.
  const isTwoColumn = isTablet && !isSidePanel && getSurveyColumnsCount(listedOptions) === 2;
  return (
    <RadioGroup aria-label={label} columns={isTwoColumn ? 2 : 1} style={[styles.list, isTwoColumn && styles.columns]}>
      {listedOptions.map((option) => {
        const { id, displayText: text } = option;
        // The parent of a picked option is marked too. If option 12 with parent 3 is picked, row
        // 12 is marked among the follow-up options and row 3 in the first list after going back.
        const isSelected = id === picked?.id || id === picked?.parentId;
        // An option with children gets an arrow, and its spoken label says that another list
        // follows, because the arrow itself is hidden from screen readers.
        const leadsOn = question.hasChildren(option);
        return (
          <SingleOptionButton
            key={id}
            {...{ text, isSelected, isSidePanel }}
            accessibilityLabel={
              leadsOn ? tStr({ id: '{text}, this will load another list of responses', values: { text } }) : text
            }
            style={[styles.option, isTwoColumn && styles.half, isSelected && styles.selected]}
            onPress={() => onPress(option)}
          >
            <View aria-hidden style={styles.trailing}>
              <EffortMeter kind={option.kind} />
              {leadsOn && <Icon name="arrow-right" size={14} color="grey8" />}
            </View>
          </SingleOptionButton>
        );
      })}
    </RadioGroup>
  );
});

/**
 * Ordered from the easiest rating to the hardest, one colour for each step. The colours also serve
 * as React keys for the bars, so they must differ from one another.
 */
const EFFORT_COLORS = [colors.blue4, colors.green1, colors.yellow2, colors.red3, colors.red2];

/** One to five rising bars. A reason has none. */
function EffortMeter({ kind }: { readonly kind: SurveyOptionKind }) {
  // The kinds have to be numbered upwards without gaps from Easy, as the difference is used as an
  // index. Easy gives 0: one bar in blue4. Two above Easy gives 2: three bars in yellow2 and two
  // left grey, with heights of 6, 9, 12, 15 and 18. A kind outside 0 to 4 finds no colour and
  // draws nothing.
  const step = kind - SurveyOptionKind.Easy;
  const color = EFFORT_COLORS[step];
  if (!color) return null;
  return (
    <View style={styles.meter}>
      {EFFORT_COLORS.map((key, bar) => (
        <View key={key} style={[styles.bar, { height: 6 + 3 * bar }, bar <= step && { backgroundColor: color }]} />
      ))}
    </View>
  );
}

/**
 * The text lives in the question and not in the field, so the caller can test it before submitting
 * or leaving. A null text shows as an empty field.
 */
export const OtherInputOption = observer(function OtherInputOption({ question }: { question: SurveyQuestion }) {
  const placeholder = tStr('Tell us about your ride...');
  return (
    <MultiLineInput
      autoFocus
      maxLength={2000}
      placeholder={placeholder}
      accessibilityLabel={placeholder}
      value={question.tempOtherText ?? ''}
      onChangeText={(text) => question.setTempOtherText(text)}
    />
  );
});

/**
 * An option has a transparent border from the start, so selecting it changes the colour without
 * shifting the layout. Two halves of 252 and the gap of 8 need a row at least 512 wide; in a
 * narrower one they wrap.
 */
const styles = StyleSheet.create({
  list: { gap: 8 },
  columns: { flexDirection: 'row', flexWrap: 'wrap', justifyContent: 'space-between' },
  option: { paddingHorizontal: 16, minHeight: 56, borderWidth: 1, borderColor: 'transparent' },
  half: { width: 252 },
  selected: { borderColor: colors.red2 },
  trailing: { marginLeft: 'auto', paddingLeft: 8, flexDirection: 'row', alignItems: 'center', gap: 12 },
  meter: { ...keepsColors, flexDirection: 'row', alignItems: 'flex-end', gap: 3 },
  bar: { width: 4, borderRadius: 1, backgroundColor: colors.grey6 },
});
