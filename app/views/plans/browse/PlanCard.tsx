/*
 * Draws one catalogue plan as a card with its volume, its name and three weekly figures. The
 * variant chooses between a filled card for rows and a framed one for columns, and the plan's part
 * number decides whether the card is joined to the one before it. Joined cards share a border and
 * leave out the volume badge, so a series reads as one block. The card holds no state: selection
 * and presses come from the parent.
 */
import { TouchableOpacityScrollable } from '@app/components/buttons/TouchableOpacityScrollable';
import { Icon } from '@app/components/icons/Icon';
import { BodyText } from '@app/components/text/BodyText';
import { type ColorName, colors } from '@app/components/theme/colors';
import { FormattedNumber } from '@app/components/translation/FormattedNumber';
import type { Plan } from '@app/domain/plans/catalogue/Plan';
import { DataGroup } from '@app/widgets/workout-card/dataGroups';
import { isTablet } from '@platform/device/startFlags';
import { observer } from 'mobx-react-lite';
import { type StyleProp, StyleSheet, View, type ViewStyle } from 'react-native';
import type { BrowseVariant } from './browseLayout';
import { familyName, volumeName } from './planNames';
import { VolumeIcon } from './VolumeIcon';

/** The space that a list leaves between secondary cards. The later parts of a series are drawn without it. */
export const PLAN_CARD_GAP = 20;

export interface PlanCardProps {
  readonly plan: Plan;
  /** Primary cards are filled and stand in rows; secondary cards are framed and stand in a column. */
  readonly variant?: BrowseVariant;
  /** The surface that the card lies on, which backs the badge on its frame. */
  readonly backgroundColor?: ColorName;
  /**
   * Puts the family name in the title and the plan's short name in the place of the part. It also
   * stops a later part from being drawn as joined to the card before it.
   */
  readonly showFullTitle?: boolean;
  /**
   * Colours the frame red. It is announced through aria-current only when onPress is given too.
   */
  readonly isSelected?: boolean;
  /**
   * Applied after the card's own styles, so it overrides them.
   */
  readonly style?: StyleProp<ViewStyle>;
  /** Without it the card is no button. */
  readonly onPress?: () => void;
}

/** A plan of the catalogue, with what it asks of the rider in a week. */
export const PlanCard = observer(function PlanCard(props: PlanCardProps) {
  const { plan, variant = 'secondary', backgroundColor = 'grey3', showFullTitle, isSelected, style, onPress } = props;
  const isPrimary = variant === 'primary';
  // Parts are counted from 1, and 0 means that the plan belongs to no series. Part 2 therefore
  // joins the card before it, while parts 0 and 1 start afresh.
  const continuesSeries = plan.part > 1 && !showFullTitle;
  const title = showFullTitle ? familyName(plan) : volumeName(plan);
  // False for a plan with part 0, so later uses test it for truth before drawing it. With part 2,
  // a phone appends "Part 2" to the title after a dash, and a tablet gives it a line of its own.
  const part = showFullTitle ? plan.displayShortName : plan.part > 0 && `Part ${plan.part}`;
  // A plain View takes no button props, which is why the role, the press handler and aria-current
  // are spread in below only along with onPress.
  const Frame = onPress ? TouchableOpacityScrollable : View;

  return (
    <Frame
      {...(onPress && { role: 'button', activeOpacity: 0.8, onPress, 'aria-current': isSelected })}
      testID="planCard"
      style={[
        styles.card,
        styles[variant],
        continuesSeries && (isPrimary ? styles.besidePrevious : styles.belowPrevious),
        isSelected && styles.selected,
        style,
      ]}
    >
      {isPrimary && continuesSeries && (
        <View style={styles.arrow}>
          <Icon name="arrow-right" size={12} />
        </View>
      )}
      {!isPrimary && !continuesSeries && (
        <View style={[styles.badge, { backgroundColor: colors[backgroundColor] }]}>
          <VolumeIcon volume={plan.volume} />
        </View>
      )}
      <View>
        <View style={styles.title}>
          {isPrimary && <VolumeIcon volume={plan.volume} />}
          <BodyText level="small" weight="semibold" color="grey15" style={styles.name}>
            {part && !isTablet ? `${title} – ${part}` : title}
          </BodyText>
        </View>
        {part && isTablet ? <BodyText level="small" color="grey9" text={part} /> : null}
      </View>
      <View style={styles.figures}>
        <Weekly value={plan.hoursPerWeek} label="Hrs/Wk" />
        <Weekly value={plan.tssPerWeek} label="TSS/Wk" />
        <Weekly value={plan.ridesPerWeek} label="Rides/Wk" />
      </View>
    </Frame>
  );
});

function Weekly({ value, label }: { readonly value: number; readonly label: string }) {
  return <DataGroup metric={<FormattedNumber value={value} />} label={label} style={styles.figure} />;
}

/**
 * Half of this, 12 points, is the negative offset that centres the arrow on the card's left edge
 * and on its middle height.
 */
const ARROW_SIDE = 24;

/**
 * The order in the card's style array matters: selected follows the variant so that its red
 * replaces the grey border. Its zIndex lifts the card over a neighbour that overlaps it, which
 * would otherwise cover the shared line. In a column that overlap comes from a margin of -21,
 * where 20 cancels the gap and 1 covers the border.
 */
const styles = StyleSheet.create({
  card: { gap: 12, padding: 16 },
  primary: { paddingHorizontal: 28, borderTopWidth: 3, borderColor: colors.grey5, backgroundColor: colors.grey3 },
  secondary: { borderWidth: 1, borderRadius: 2, borderColor: colors.grey5 },
  besidePrevious: { borderLeftWidth: 1 },
  // One point more, so that the two frames share a line.
  belowPrevious: { marginTop: -PLAN_CARD_GAP - 1 },
  selected: { borderColor: colors.red, zIndex: 1 },
  arrow: {
    position: 'absolute',
    top: '50%',
    left: -ARROW_SIDE / 2,
    width: ARROW_SIDE,
    height: ARROW_SIDE,
    marginTop: -ARROW_SIDE / 2,
    alignItems: 'center',
    justifyContent: 'center',
    borderRadius: 2,
    backgroundColor: colors.grey5,
  },
  badge: { position: 'absolute', top: -6, left: 10, paddingHorizontal: 6 },
  title: { flexDirection: 'row', alignItems: 'center', gap: 8 },
  name: { flexShrink: 1 },
  figures: { flexDirection: 'row', gap: 8 },
  figure: { flex: 1, maxWidth: 120, marginRight: 0 },
});
