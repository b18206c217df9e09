/*
 * Lists what the current category in TrainingPlansService contains: the disciplines of the
 * specialty phase, or families with their plans. The lists take no category as a prop, so they
 * follow whatever the service holds and redraw when it changes. They only report a press through a
 * callback, which lets the browse screens navigate and the calendar open panels with the same
 * lists. The variant "primary" stands for the screens and "secondary" for the side panels.
 */
import { CapsLabel } from '@app/components/text/CapsLabel';
import { Heading } from '@app/components/text/Heading';
import { colors } from '@app/components/theme/colors';
import { useContainer } from '@app/core/container/useContainer';
import { tStr } from '@app/core/translation/tStr';
import type { Plan } from '@app/domain/plans/catalogue/Plan';
import type { PlanCategory } from '@app/domain/plans/catalogue/PlanCategory';
import { TrainingPlansService } from '@app/domain/plans/catalogue/TrainingPlansService';
import { isTablet } from '@platform/device/startFlags';
import { observer } from 'mobx-react-lite';
import { StyleSheet, View } from 'react-native';
import { type BrowseVariant, Paragraphs } from './browseLayout';
import type { PhaseChoice } from './Phase';
import { SpecialtyCard } from './phaseBoxes';
import { PLAN_CARD_GAP, PlanCard } from './PlanCard';

export interface DisciplinesProps {
  readonly variant: BrowseVariant;
  /**
   * Receives a complete choice, which the callers use as it is for route parameters or panel
   * props.
   */
  readonly onChoose: (choice: PhaseChoice) => void;
}

/** The disciplines of the specialty phase that the browser shows. */
export const Disciplines = observer(function Disciplines({ variant, onChoose }: DisciplinesProps) {
  // The category can be absent, and then the list is empty. The discipline is reported by its name
  // in lower case, so "Road" becomes "road", the form in which the overview screen compares it.
  const { category, isMasters } = useContainer(TrainingPlansService);
  // Wide cards stand two in a row. Two bases of 48% leave 4% for the gap of 16, which is enough
  // from a width of 400 upwards. The cards then grow to fill the row, and a single last card takes
  // all of it.
  const isWide = isTablet && variant === 'primary';
  return (
    <View style={[styles.disciplines, isWide && styles.wrapping]}>
      {category?.subCategories.map((discipline) => (
        <SpecialtyCard
          key={discipline.id}
          discipline={discipline}
          style={isWide && styles.half}
          onPress={() =>
            onChoose({ categoryType: 'specialty', subCategoryType: discipline.name.toLowerCase(), isMasters })
          }
        />
      ))}
    </View>
  );
});

export interface PlanFamiliesProps {
  readonly variant: BrowseVariant;
  readonly onPressPlan: (plan: Plan) => void;
}

/** The families of the phase or discipline that the browser shows, each with its plans. */
export const PlanFamilies = observer(function PlanFamilies(props: PlanFamiliesProps) {
  const { phaseCategories } = useContainer(TrainingPlansService);
  return (
    <View style={styles.families}>
      {phaseCategories.map((category) => (
        <CategoryDetails key={category.id} category={category} {...props} />
      ))}
    </View>
  );
});

const CategoryDetails = observer(function CategoryDetails(props: PlanFamiliesProps & { category: PlanCategory }) {
  const { category, variant, onPressPlan } = props;
  // The selected plan is marked only on a tablet in a side panel, where its details stand beside
  // the list.
  const catalogue = useContainer(TrainingPlansService);
  // toSorted returns a new array, so the order of the array that the service handed out is not
  // disturbed.
  const plans = catalogue.plans(category.id).toSorted((one, other) => one.sortOrder - other.sortOrder);
  // isPrimary decides what is told, isWide how it is laid out. A browse screen on a phone
  // therefore has the full texts of a family, but stacked headlines and the secondary plan cards.
  const isPrimary = variant === 'primary';
  const isWide = isTablet && isPrimary;
  // Counts the parts of a series, that is the plans of the same volume and category, so that a
  // wide row holds exactly one series. Three parts get 33.3% each, and a plan without further
  // parts gets the full width. The plan counts itself, so the divisor is at least 1. The widths
  // add up to the whole row, which leaves no room for a gap between columns in the container.
  const partsOf = ({ volume, categoryId }: Plan) =>
    plans.filter((other) => other.volume === volume && other.categoryId === categoryId).length;

  return (
    <View style={[styles.family, isPrimary && styles.divided]}>
      <View style={isWide ? styles.headline : styles.stackedHeadline}>
        <Heading level={isPrimary ? '4' : '6'} text={category.displayName} />
        <View style={styles.duration}>
          <CapsLabel text={tStr('Duration')} color="grey7" />
          <CapsLabel text={`${category.duration} Weeks`} />
        </View>
      </View>
      {isPrimary && category.displayForRidersWho ? (
        <View>
          <Heading level="8" text={tStr('For Riders Who...')} />
          <Paragraphs html={category.displayForRidersWho} />
        </View>
      ) : null}
      <View style={[styles.cards, isWide && styles.wrapping, isWide && styles.closeRows]}>
        {plans.map((plan) => (
          <PlanCard
            key={plan.id}
            plan={plan}
            variant={isWide ? 'primary' : 'secondary'}
            backgroundColor={isPrimary ? 'grey1' : 'grey3'}
            isSelected={isTablet && !isPrimary && plan.id === catalogue.selectedPlan?.id}
            style={isWide && { width: `${100 / partsOf(plan)}%` }}
            onPress={() => onPressPlan(plan)}
          />
        ))}
      </View>
      {isPrimary && <Paragraphs html={category.displayDescription} />}
    </View>
  );
});

/**
 * Where styles are combined, the later one wins: on wide screens the row gap of closeRows replaces
 * that of cards.
 */
const styles = StyleSheet.create({
  disciplines: { gap: 16 },
  wrapping: { flexDirection: 'row', flexWrap: 'wrap' },
  half: { flexBasis: '48%', flexGrow: 1 },
  families: { gap: 32 },
  family: { gap: 16 },
  divided: { paddingTop: 32, borderTopWidth: 1, borderColor: colors.grey5 },
  headline: { flexDirection: 'row', alignItems: 'baseline', justifyContent: 'space-between', gap: 16 },
  stackedHeadline: { gap: 6 },
  duration: { flexDirection: 'row', gap: 8 },
  cards: { rowGap: PLAN_CARD_GAP, marginTop: 4 },
  closeRows: { rowGap: 12 },
});
