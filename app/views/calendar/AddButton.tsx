/*
 * Draws the calendar's add button, plain or floating. Both hand the press to the view model; the
 * floating one also reads the adaptation status there to decide how high it sits.
 */
import { useClick } from '@app/components/analytics/useClick';
import Button from '@app/components/buttons/Button';
import { panelEasing, transition } from '@app/components/motion/transitions';
import { useSubscribeToLanguageChanges } from '@app/components/translation/useSubscribeToLanguageChanges';
import { tStr } from '@app/core/translation/tStr';
import {
  ADAPTATION_FADE_DELAY,
  AdaptationCheckNotification,
} from '@app/domain/plans/adaptation/PlanAdaptationViewModel';
import { observer } from 'mobx-react-lite';
import { StyleSheet, View } from 'react-native';
import type { CalendarViewModel } from './CalendarViewModel';

/**
 * How far the button is lifted: `translateY` goes from 0 to -76, as negative values point up.
 */
const NOTICE_HEIGHT = 76;
const SLIDE_MS = 250;

interface AddButtonProps {
  readonly viewModel: CalendarViewModel;
}

export function AddButton({ viewModel }: AddButtonProps) {
  useSubscribeToLanguageChanges();
  const click = useClick();
  return (
    <Button
      type="primary"
      size="medium"
      isSquare
      icon="plus"
      accessibilityLabel={tStr('Add activity')}
      onPress={click('add_activity', () => viewModel.handleAddActivity())}
      style={styles.button}
    />
  );
}

/** Floats over the list. It moves up while the adaptation notice is shown below it. */
export const FloatingAddButton = observer(function FloatingAddButton({ viewModel }: AddButtonProps) {
  const { Checking, AdaptationsPending, NoAdaptations } = AdaptationCheckNotification;
  const status = viewModel.adaptation.status;
  // Pending adaptations lift the button in any case, but a running check does so only if today
  // lies within a training plan. In other states it rests at 0.
  const isRaised = status === AdaptationsPending || (status === Checking && viewModel.isTodayWithinTrainingPlan);
  // Only the change to `NoAdaptations` is held back by ADAPTATION_FADE_DELAY; any other slide
  // starts at once.
  const slide = transition('transform', SLIDE_MS, panelEasing, status === NoAdaptations ? ADAPTATION_FADE_DELAY : 0);
  return (
    <View style={[styles.floating, slide, { transform: [{ translateY: isRaised ? -NOTICE_HEIGHT : 0 }] }]}>
      <AddButton viewModel={viewModel} />
    </View>
  );
});

const styles = StyleSheet.create({
  button: { width: 48, height: 48 },
  floating: { position: 'absolute', zIndex: 1, right: 16, bottom: 24, boxShadow: '0 2px 12px rgba(0, 0, 0, 0.7)' },
});
