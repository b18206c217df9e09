/*
 * Shows a team as a card that can be pressed, with its name, description, number of workouts and a
 * lock if it is private. The card has a fixed height, exported so that the list can place its rows
 * without measuring them.
 */
import { Card } from '@app/components/feedback/Card';
import { Icon } from '@app/components/icons/Icon';
import { BodyText } from '@app/components/text/BodyText';
import { Heading } from '@app/components/text/Heading';
import { tStr } from '@app/core/translation/tStr';
import type { Team } from '@app/domain/teams/Team';
import { textScale } from '@platform/device/textScale';
import { observer } from 'mobx-react-lite';
import { StyleSheet, View } from 'react-native';

/** The spaces, and five lines of text that grow with the device's text size. */
export const TEAM_CARD_HEIGHT = 68 + Math.ceil(112 * textScale);

/**
 * At text scale 1 the card is 68 + 112 = 180 high, at scale 1.5 it is 68 + 168 = 236. The line
 * limits below (one, three, and a short last line) keep the text within that height, so raising
 * one means raising the height too.
 */
export const TeamCard = observer(function TeamCard({
  team,
  onPress,
}: {
  readonly team: Team;
  readonly onPress: (team: Team) => void;
}) {
  // One workout has a message of its own. Zero takes the plural and reads "View 0 Workouts".
  const numberOfWorkoutsInTeam = team.workoutIds.length;
  return (
    <Card testID="teamCard" onPress={() => onPress(team)} style={styles.card}>
      <Heading level="6" text={team.name} numberOfLines={1} />
      <BodyText level="small" text={team.description ?? ''} numberOfLines={3} style={styles.description} />
      <View style={styles.bottomRow}>
        <BodyText
          level="small"
          weight="semibold"
          color="blue4"
          text={
            numberOfWorkoutsInTeam === 1
              ? tStr('View 1 Workout')
              : tStr({ id: 'View {numberOfWorkoutsInTeam} Workouts', values: { numberOfWorkoutsInTeam } })
          }
        />
        {team.isPrivate && <Icon name="locked" size={20} />}
      </View>
    </Card>
  );
});

/**
 * The automatic top margin pushes the last row to the bottom, so it sits at the same place however
 * short the description is.
 */
const styles = StyleSheet.create({
  card: { height: TEAM_CARD_HEIGHT, padding: 24 },
  description: { marginTop: 8 },
  bottomRow: { marginTop: 'auto', flexDirection: 'row', alignItems: 'center', justifyContent: 'space-between' },
});
