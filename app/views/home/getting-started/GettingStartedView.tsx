/*
 * Shows a new member's first steps, and leaves the screen once none is open. GettingStartedView
 * loads the checklist, draws the count and the progress bar, and puts Tasks below them, with one
 * TaskCard for each step. The buttons of a card lead to other screens, while Skip writes through
 * the service. Both the cards and the header read their state from that service and follow its
 * changes. When the count reaches 0 with the screen in focus, finish takes the member onwards.
 */
import { BannerService } from '@app/components/banners/BannerService';
import ThemedButton from '@app/components/buttons/ThemedButton';
import { TouchableOpacityScrollable } from '@app/components/buttons/TouchableOpacityScrollable';
import { MIN_TOUCH_SIDE } from '@app/components/buttons/TouchTarget';
import { FailureScreen } from '@app/components/failures/FailureScreen';
import { Loading } from '@app/components/feedback/Loading';
import { Icon } from '@app/components/icons/Icon';
import type { GlyphName } from '@app/components/icons/unicodes';
import { ProgressBar } from '@app/components/inputs/ProgressBar';
import { BodyText } from '@app/components/text/BodyText';
import { Heading } from '@app/components/text/Heading';
import { colors } from '@app/components/theme/colors';
import { useSubscribeToLanguageChanges } from '@app/components/translation/useSubscribeToLanguageChanges';
import { useContainer } from '@app/core/container/useContainer';
import { logFailure } from '@app/core/logging/failures';
import { RAMP_TEST_ID } from '@app/core/training/workoutIds';
import { tStr } from '@app/core/translation/tStr';
import { useLoaded } from '@app/core/view-models/useLoaded';
import { MemberService } from '@app/domain/member/MemberService';
import { NavigationService } from '@app/navigation/NavigationService';
import { ROUTES } from '@app/navigation/routes';
import { useIsFocused } from '@react-navigation/native';
import { observer } from 'mobx-react-lite';
import type { ReactNode } from 'react';
import { StyleSheet, View } from 'react-native';
import { Surface, Page } from '../homeBlocks';
import { useOpenWorkout } from '../useOpenWorkout';
import { GettingStartedService, TASKS, type Task } from './GettingStartedService';

/** The checklist of a new member. It goes away when no task is open. */
export const GettingStartedView = observer(function GettingStartedView() {
  const checklist = useContainer(GettingStartedService);
  const name = useContainer(MemberService).current?.firstName;
  // Coming back into focus renders this screen again, and that starts finish if the last task was
  // completed elsewhere.
  const isFocused = useIsFocused();
  // The load itself resolves to undefined, which could not be told from a value that is not there
  // yet. Hence the true, which the checks of loaded.value below rely on.
  const loaded = useLoaded(checklist, () => checklist.load().then(() => true));
  const { tasksRemaining } = checklist;
  // A ramp test can complete the last task while the player is open above this screen, and must not close the player.
  const finished = useLoaded(loaded.value && isFocused && tasksRemaining === 0 ? checklist : null, () =>
    checklist.finish(),
  );

  // Loading is looked at before finishing, and the retry repeats only the step that failed.
  const failed = [loaded, finished].find(({ hasFailed }) => hasFailed);
  if (failed) return <FailureScreen failure={null} onRetry={failed.retry} />;
  // Before loading is over the count means nothing yet. At 0 the indicator stays until finish has
  // led away, so an empty checklist is not seen.
  if (!loaded.value || tasksRemaining === 0) return <Loading />;
  // Here at least one task is open, so the texts need no case for 0.
  const remaining =
    tasksRemaining === 1
      ? tStr('1 more task to complete')
      : tStr({ id: '{tasksRemaining} more tasks to complete', values: { tasksRemaining } });
  // The bar fills with skipped tasks as well as done ones: with 2 of 3 still open it stands at 1 -
  // 2/3, a third.
  return (
    <Page maxWidth={720}>
      <View style={styles.head}>
        <Heading
          level="3"
          text={name ? tStr({ id: 'Welcome, {name}', values: { name } }) : tStr('Welcome to Velantor')}
        />
        <BodyText role="status" color="grey10" text={remaining} />
        <ProgressBar percentComplete={1 - tasksRemaining / TASKS.length} accessibilityLabel={remaining} />
      </View>
      <Tasks />
    </Page>
  );
});

/**
 * The cards are written out here and not made from TASKS. A task that is counted there but has no
 * card here could not be skipped on this screen, and would hold the checklist open.
 */
function Tasks() {
  useSubscribeToLanguageChanges();
  const navigation = useContainer(NavigationService);
  const openWorkout = useOpenWorkout();
  // The plan builder opens as a root route and is handed this function as its way back. The pop
  // animation makes the change look like a return to the checklist.
  const handleNavigateBack = () =>
    navigation.navigateToRootRoute(ROUTES.GETTING_STARTED, { withoutFade: true, animationTypeForReplace: 'pop' });
  return (
    <>
      <TaskCard
        task="rampTest"
        icon="bar-graph"
        title={tStr('Take a Ramp Test')}
        text={tStr('A short test measures your FTP, so that every workout is as hard as it should be.')}
      >
        <ThemedButton
          variant="primary"
          isScrollable
          text={tStr('View Ramp Test')}
          onPress={() => void openWorkout(RAMP_TEST_ID)}
        />
      </TaskCard>
      <TaskCard
        task="trainingPlan"
        icon="calendar"
        title={tStr('Plan Your Training')}
        text={tStr('Choose a plan, have one built around your goals, or put a workout on your calendar.')}
      >
        <ThemedButton
          variant="primary"
          isScrollable
          text={tStr('Browse Plans')}
          onPress={() => navigation.navigate(ROUTES.TRAINING_PLANS)}
        />
        <ThemedButton
          isScrollable
          text={tStr('Build a Plan')}
          onPress={() => navigation.navigateToRootRoute(ROUTES.BLUEPRINT, { handleNavigateBack })}
        />
      </TaskCard>
      <TaskCard
        task="rideSync"
        icon="data-push-pull"
        title={tStr('Connect Activity Sync')}
        text={tStr('Bring in the rides that you record elsewhere, so that all your training counts.')}
      >
        <ThemedButton
          variant="primary"
          isScrollable
          text={tStr('Set Up Activity Sync')}
          onPress={() => navigation.navigate(ROUTES.RIDE_SYNC)}
        />
      </TaskCard>
    </>
  );
}

interface TaskCardProps {
  /**
   * Decides both the state shown and the setting that Skip writes, so it must fit the title and
   * the buttons.
   */
  readonly task: Task;
  readonly icon: GlyphName;
  readonly title: string;
  readonly text: string;
  /** The buttons that begin the task. */
  readonly children: ReactNode;
}

/**
 * One state drives the whole card. Only an open task has its text, its buttons and Skip; a done
 * one gets a tick on green, and a skipped one a dimmed icon. A skipped task can therefore not be
 * begun from its card.
 */
const TaskCard = observer(function TaskCard({ task, icon, title, text, children }: TaskCardProps) {
  const checklist = useContainer(GettingStartedService);
  const banners = useContainer(BannerService);
  const state = checklist.stateOf(task);
  // The failure is caught here, because the press handler drops the promise and a rejection would
  // go unhandled.
  const skip = () =>
    checklist.skip(task).catch((failure: unknown) => {
      // The details go to the log, while the rider sees a general message and can press again.
      logFailure('A first step was not skipped', failure);
      banners.error.show(tStr('Something went wrong, please try again.'));
    });
  // Several cards can show Skip at once, so its label for screen readers adds the title, as in
  // "Skip: Take a Ramp Test".
  return (
    <Surface style={styles.card}>
      <View style={styles.line}>
        <View style={[styles.badge, state === 'done' && styles.done]}>
          <Icon
            name={state === 'done' ? 'checkmark-thick' : icon}
            size={18}
            color={state === 'skipped' ? 'grey7' : 'white'}
          />
        </View>
        <Heading level="7" text={title} color={state === 'open' ? 'grey15' : 'grey9'} style={styles.title} />
        {state === 'open' ? (
          <TouchableOpacityScrollable
            role="button"
            accessibilityLabel={`${tStr('Skip')}: ${title}`}
            onPress={() => void skip()}
            style={styles.skip}
          >
            <BodyText level="small" weight="semibold" color="grey10" text={tStr('Skip')} />
          </TouchableOpacityScrollable>
        ) : (
          <BodyText
            level="small"
            color={state === 'done' ? 'green1' : 'grey9'}
            text={state === 'done' ? tStr('Done') : tStr('Skipped')}
          />
        )}
      </View>
      {state === 'open' && (
        <>
          <BodyText level="small" color="grey10" text={text} />
          <View style={styles.buttons}>{children}</View>
        </>
      )}
    </Surface>
  );
});

/**
 * A radius of 20 on a side of 40 makes the badge a circle. The title takes the free width and
 * pushes Skip or the state to the far end, and the least size of Skip keeps its small text easy to
 * press.
 */
const styles = StyleSheet.create({
  head: { gap: 8, marginTop: 8, marginBottom: 4 },
  card: { gap: 12 },
  line: { flexDirection: 'row', alignItems: 'center', gap: 12 },
  badge: {
    width: 40,
    height: 40,
    alignItems: 'center',
    justifyContent: 'center',
    borderRadius: 20,
    backgroundColor: colors.grey5,
  },
  done: { backgroundColor: colors.green },
  title: { flex: 1 },
  skip: { minWidth: MIN_TOUCH_SIDE, minHeight: MIN_TOUCH_SIDE, alignItems: 'flex-end', justifyContent: 'center' },
  buttons: { flexDirection: 'row', flexWrap: 'wrap', gap: 12 },
});
