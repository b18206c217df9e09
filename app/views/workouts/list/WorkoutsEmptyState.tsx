/*
 * Chooses and shows what the rider sees when a list of workouts is empty. messageFor decides first
 * by category, then by whether the rider has filtered, and for teams also by whether one is
 * selected. The component puts that message over the category's picture, if it has one, and adds a
 * button if the message brings one. The buttons either change the view model, which can fill the
 * list again, or open a web page.
 */
import { UrlService } from '@app/api/UrlService';
import customPicture from '@app/assets/background__custom.svg';
import favoritesPicture from '@app/assets/background__favorites.svg';
import teamsPicture from '@app/assets/background__teams.svg';
import Button, { type ButtonProps } from '@app/components/buttons/Button';
import { CenteredEmptyState, type CenteredEmptyStateProps } from '@app/components/layout/CenteredEmptyState';
import { useContainer } from '@app/core/container/useContainer';
import { tStr } from '@app/core/translation/tStr';
import type { WorkoutCategory } from '@app/navigation/WorkoutsNavigationStateService';
import { openLink } from '@platform/links/openLink';
import { observer } from 'mobx-react-lite';
import { Image, StyleSheet, View } from 'react-native';
import type { WorkoutsViewModel } from '../WorkoutsViewModel';

/**
 * Partial, because 'all' and 'ondeck' have no picture. The lookup then gives undefined and the
 * image is left out.
 */
const PICTURES: Partial<Record<WorkoutCategory, string>> = {
  favorites: favoritesPicture,
  teams: teamsPicture,
  custom: customPicture,
};

export const WorkoutsEmptyState = observer(function WorkoutsEmptyState({
  viewModel,
}: {
  readonly viewModel: WorkoutsViewModel;
}) {
  // The button is split off because the rest is spread onto CenteredEmptyState as props. The hook
  // is called here, as messageFor is a plain function. It still runs during the render, so the
  // observer tracks the view model fields that it reads.
  const { button, ...message } = messageFor(viewModel, useContainer(UrlService));
  const picture = PICTURES[viewModel.selectedWorkoutCategory];
  return (
    <View style={styles.room}>
      {picture && <Image aria-hidden source={{ uri: picture }} resizeMode="cover" style={styles.picture} />}
      <CenteredEmptyState {...message}>
        {button && <Button type="primary" size="small" iconSide="right" {...button} style={styles.button} />}
      </CenteredEmptyState>
    </View>
  );
});

type Message = CenteredEmptyStateProps & { readonly button?: ButtonProps };

function messageFor(viewModel: WorkoutsViewModel, urls: UrlService): Message {
  const { selectedWorkoutCategory, selectedTeam, userDidFilter } = viewModel;
  // Shared by the messages for a filtered list that came out empty.
  const clear = { text: tStr('Clear Search & Filters'), onPress: () => viewModel.clearFilters() };
  const noMatch = tStr(
    'There are no workouts that match your criteria. Try clearing your search or adjusting workout filters.',
  );

  // There is no default on purpose of type checking: each category returns, so under strict null
  // checks a new category without a case is a compile error.
  switch (selectedWorkoutCategory) {
    case 'favorites':
      // Filters are tested before anything else, because an empty result under filters does not
      // show that the rider has no favorites. The same order holds for teams and custom workouts.
      if (userDidFilter) {
        const text = tStr(
          'There are no favorite workouts that match your criteria. Try clearing your search or adjusting your workout filters.',
        );
        return { icon: 'star', heading: tStr('No Favorite Workouts Found'), text, button: clear };
      }
      return {
        icon: 'star',
        heading: tStr('No Favorites Found'),
        text: tStr(
          "This is one of those moments when it's okay to pick favorites so go ahead and choose some favorites from the workout list.",
        ),
        button: { text: tStr('Search All Workouts'), onPress: () => viewModel.openAllWorkouts() },
      };
    case 'teams':
      if (userDidFilter) {
        const text = tStr(
          'There are no team workouts that match your criteria. Try clearing your search or adjusting your workout filters.',
        );
        return { icon: 'team', heading: tStr('No Team Workouts Found'), text, button: clear };
      }
      // Reached only without filters. A selected team means that the team itself is empty, and
      // there is nothing to press. Without one, the rider is taken to have no teams.
      if (selectedTeam) {
        const text = tStr("Your team hasn't added workouts yet. You can ask the team creator to add them.");
        return { icon: 'team', heading: tStr('No Team Workouts'), text };
      }
      return {
        icon: 'team',
        heading: tStr('No Teams Joined'),
        text: tStr(
          "You're riding solo for now. If you join any teams in the future, this is where you'll find your team's workouts.",
        ),
        button: { text: tStr('Join a Team'), icon: 'web-link', onPress: () => openLink(urls.teamsUrl()) },
      };
    case 'custom':
      if (userDidFilter)
        return { icon: 'search', heading: tStr('No Custom Workouts Found'), text: noMatch, button: clear };
      return {
        icon: 'workout-designer',
        heading: tStr('No Custom Workouts'),
        text: tStr('Build a workout from scratch, or adapt one that you like, with Workout Designer.'),
        button: {
          text: tStr('Get Workout Designer'),
          icon: 'web-link',
          onPress: () => openLink(urls.customWorkoutArticleUrl()),
        },
      };
    case 'all':
    case 'ondeck':
      // These categories give the same message whether or not the rider filtered. The button keeps
      // the text of `clear`, but its action is replaced, so onPress has to come after the spread.
      return {
        icon: 'search',
        heading: tStr('No Workouts Found'),
        text: noMatch,
        button: { ...clear, onPress: () => viewModel.openAllWorkouts() },
      };
  }
}

/**
 * The picture is taken out of the layout, so it claims no space from the message, and it lies
 * beneath because it is rendered first.
 */
const styles = StyleSheet.create({
  room: { flexGrow: 1 },
  picture: { position: 'absolute', top: 0, width: '100%', height: '70%' },
  button: { marginTop: 20 },
});
