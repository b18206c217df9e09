/*
 * Covers the player with the survey after a ride and shows the page that fits its current section.
 * The overlay owns a SurveyFlow from mount to unmount; the pages act on it, and its observable
 * state, together with that of the survey view model, brings the next page. Where the flow is
 * still saving or has no result yet, a spinner fills the gap.
 */
import { UrlService } from '@app/api/UrlService';
import Spinner from '@app/components/feedback/Spinner';
import { useLayer } from '@app/components/layers/useLayer';
import { AnimateOpacity } from '@app/components/motion/AnimateOpacity';
import { colors } from '@app/components/theme/colors';
import { safeArea } from '@app/components/theme/safeArea';
import { useContainer, useNearestContainer } from '@app/core/container/useContainer';
import { tStr } from '@app/core/translation/tStr';
import type { SurveyedRide } from '@app/slots/afterRide';
import { useKeepLevelsBeforeRide } from '@app/widgets/levels/levelsBeforeRide';
import { observer } from 'mobx-react-lite';
import { useEffect, useRef, useState } from 'react';
import { StyleSheet, View } from 'react-native';
import { SurveyCompleteEducation } from './completion/SurveyCompleteEducation';
import { SurveyCompleteInfo } from './completion/SurveyCompleteInfo';
import { getEducationalContent } from './completion/surveyResults';
import { SurveyDebugPanel } from './debug/SurveyDebugPanel';
import { DisplaySurveyOption } from './question/DisplaySurveyOption';
import { SurveyFlow, SurveyFlowServices } from './SurveyFlow';

export const WorkoutSurveyOverlay = observer(function WorkoutSurveyOverlay(props: {
  readonly viewModel: SurveyedRide;
}) {
  const { viewModel: ride } = props;
  const container = useNearestContainer();
  // The initialiser runs once, so one flow with its timer and state lasts for the life of the
  // component. A different viewModel in a later render would not replace it.
  const [flow] = useState(() => new SurveyFlow(ride, ride.surveyViewModel, container.build(SurveyFlowServices)));
  // Unmounting stops the timer, so that it cannot navigate after the player has gone.
  useEffect(() => () => flow.dispose(), [flow]);
  useKeepLevelsBeforeRide();
  const { surveySection, showChildSurvey } = flow.survey;
  // In debug mode the overlay is visible even without a section, and the debug panel fills it.
  const isShown = surveySection !== null || ride.enableSurveyDebug;
  const view = useRef<View>(null);
  // The string changes with the section, with the child survey and when the result arrives, which
  // are the moments when the content is replaced.
  useLayer(view, isShown, `${surveySection} ${showChildSurvey} ${flow.info !== null}`);
  // Returns only after all hooks have run, as React needs the same hooks in every render.
  if (!isShown) return null;
  return (
    <View ref={view} role="region" aria-label={tStr('Post Workout Survey')} tabIndex={-1} style={styles.cover}>
      <AnimateOpacity style={[styles.content, safeArea('Top', 'Right', 'Bottom', 'Left')]}>
        <Section flow={flow} />
      </AnimateOpacity>
    </View>
  );
});

const Section = observer(function Section({ flow }: { readonly flow: SurveyFlow }) {
  const urls = useContainer(UrlService);
  const { surveySection, tempSelectedSurveyOption: answer } = flow.survey;
  switch (surveySection) {
    case null:
      return <SurveyDebugPanel flow={flow} />;
    case 'survey':
      return <DisplaySurveyOption flow={flow} />;
    case 'workout-complete':
      return (
        <SurveyCompleteEducation
          closeClick={flow.close}
          advice={getEducationalContent(urls.educationalContent, answer?.kind)}
        />
      );
    case 'confirmation':
      // No answer means that the survey was skipped, so there is no result to wait for and the
      // page appears without advice.
      if (!answer || flow.ride.enableSurveyDebug) return <SurveyCompleteEducation closeClick={flow.close} />;
      if (flow.info) return <SurveyCompleteInfo info={flow.info} />;
      break;
    case 'loading':
      break;
  }
  // Reached while the answer is being saved, and in the confirmation until info is set. If it
  // never is, the timer of the flow ends the wait.
  return (
    <View style={styles.waiting}>
      <Spinner />
    </View>
  );
});

const styles = StyleSheet.create({
  cover: { ...StyleSheet.absoluteFill, backgroundColor: colors.black, outlineStyle: 'solid', outlineWidth: 0 },
  content: { flex: 1 },
  waiting: { flex: 1, alignItems: 'center', justifyContent: 'center' },
});
