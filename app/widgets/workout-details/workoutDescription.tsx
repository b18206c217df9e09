import { RequireRole } from '@app/components/accessibility/RequireRole';
import { useClick } from '@app/components/analytics/useClick';
import { useContainer } from '@app/core/container/useContainer';
import { tStr } from '@app/core/translation/tStr';
import { MemberService } from '@app/domain/member/MemberService';
import { Roles } from '@app/domain/member/Roles';
import type { Workout } from '@app/domain/workouts/Workout';
import { runInAction } from 'mobx';
import { observer } from 'mobx-react-lite';
import { StyleSheet, View } from 'react-native';
import { ContentRenderer, type ContentRendererProps } from '../details/ContentRenderer';
import { WorkoutDetailsButton, WorkoutDetailsButtonContainer } from '../details/switches';
import { WorkoutProgressionChart } from '../levels/workoutLevels';

/** Turns each percentage in braces, as "{88}", into the rider's watts. The text around it carries the unit. */
export function parseWorkoutDescription(text: string | null | undefined, ftp: number | null | undefined): string {
  return (text ?? '').replace(/\{(\d+)\}/g, (_, percent: string) =>
    ftp ? String(Math.round((Number(percent) * ftp) / 100)) : `${percent}% of FTP`,
  );
}

/** A section of a workout's own text, with its placeholders filled. Nothing is shown if the text is empty. */
export const WorkoutText = observer(function WorkoutText({ content, ...rest }: ContentRendererProps) {
  const ftp = useContainer(MemberService).current?.ftp;
  return content ? <ContentRenderer {...rest} content={parseWorkoutDescription(content, ftp)} /> : null;
});

/** What an inside workout is, what it does to the member's levels and what it is for. */
export const InsideWorkoutTexts = observer(function InsideWorkoutTexts({ workout }: { readonly workout: Workout }) {
  const instructions = workout.hasText
    ? tStr('Yes, has workout instructions')
    : tStr('No, does not have workout instructions');
  return (
    <>
      <WorkoutText name={tStr('Description')} content={workout.displayDescription} />
      <RequireRole roles={Roles.RidegradesV2EarlyAccess}>
        <WorkoutProgressionChart workout={workout} />
      </RequireRole>
      <WorkoutText name={tStr('Goals')} content={workout.displayGoals} />
      <ContentRenderer name={tStr('Instructions')} content={instructions} />
    </>
  );
});

/** Describes an outside workout by power or by feel. The choice holds for all workouts, and is not saved. */
export const WorkoutDescriptionContainer = observer(function WorkoutDescriptionContainer(props: {
  readonly workout: Workout;
}) {
  const { displayDescription, displayAlternateDescription } = props.workout;
  const click = useClick();
  const member = useContainer(MemberService).current;
  const isByFeel = member?.memberSettings?.showRpeDescription === true;
  const choose = (showRpeDescription: boolean) => {
    if (member) runInAction(() => (member.memberSettings = { ...member.memberSettings, showRpeDescription }));
  };
  return (
    <View>
      <WorkoutDetailsButtonContainer>
        <WorkoutDetailsButton
          text={tStr('Power Based')}
          isSelected={!isByFeel}
          testID="powerBasedButton"
          onPress={click('power_based', () => choose(false))}
        />
        <WorkoutDetailsButton
          text={tStr('RPE Based')}
          isSelected={isByFeel}
          testID="rpeBasedButton"
          onPress={click('rpe_based', () => choose(true))}
        />
      </WorkoutDetailsButtonContainer>
      <WorkoutText content={isByFeel ? displayAlternateDescription : displayDescription} style={styles.text} />
    </View>
  );
});

const styles = StyleSheet.create({ text: { marginTop: 20, marginHorizontal: 24 } });
