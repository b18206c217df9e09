/*
 * Draws the cards that lead deeper into the catalogue: to a phase, to a discipline or to the
 * blueprint wizard. Each card gives one handler both to the card as a whole and to the lead at its
 * foot, so a press on either does the same. The phase and discipline cards leave the destination
 * to their caller, while the blueprint card navigates by itself and needs only the way back.
 * Browse screens and side panels share these cards, and the variant tells the blueprint card which
 * of the two it is in.
 */
import { Card } from '@app/components/feedback/Card';
import { SidePanelService } from '@app/components/side-panel/SidePanelService';
import { BodyText } from '@app/components/text/BodyText';
import { Heading } from '@app/components/text/Heading';
import { colors } from '@app/components/theme/colors';
import { useSubscribeToLanguageChanges } from '@app/components/translation/useSubscribeToLanguageChanges';
import { useContainer } from '@app/core/container/useContainer';
import type { DateTime } from '@app/core/dates/DateTime';
import { tStr } from '@app/core/translation/tStr';
import type { PlanCategory } from '@app/domain/plans/catalogue/PlanCategory';
import { NavigationService } from '@app/navigation/NavigationService';
import { type CategoryType, ROUTES } from '@app/navigation/routes';
import { isTablet } from '@platform/device/startFlags';
import { observer } from 'mobx-react-lite';
import { type StyleProp, StyleSheet, View, type ViewStyle } from 'react-native';
import { type BrowseVariant, CardLead, Paragraphs } from './browseLayout';
import { BlueprintPicture, PhasePicture } from './seasonPictures';

export interface PhaseBoxProps {
  readonly name: string;
  /** Without it the box shows only where it leads. */
  readonly text?: string;
  /**
   * Decides only whether a picture stands beside the name. The picture is part of the headline, so
   * it is also left out when there is no text.
   */
  readonly phase?: CategoryType;
  readonly style?: StyleProp<ViewStyle>;
  readonly onPress: () => void;
}

export function PhaseBox({ name, text, phase, style, onPress }: PhaseBoxProps) {
  useSubscribeToLanguageChanges();
  // The name is a value inside one message, so a translation can put it wherever its grammar needs
  // it.
  const lead = tStr({ id: 'View {name}', values: { name } });
  // The bare style comes after the box style so that its top padding of 12 replaces the 20. An
  // empty text counts as no text, and the conditional yields null for it, because React Native can
  // fail on a plain string outside a text element.
  return (
    <Card hasOwnButton style={[styles.box, !text && styles.bare, style]} onPress={onPress}>
      {text ? (
        <>
          <View style={styles.headline}>
            <Heading level="6" text={name} style={styles.shrinks} />
            {phase && <PhasePicture phase={phase} />}
          </View>
          <BodyText level="small" text={text} />
        </>
      ) : null}
      <CardLead text={lead} onPress={onPress} />
    </Card>
  );
}

export interface BlueprintBoxProps {
  readonly variant?: BrowseVariant;
  /** The day on which the plan is to start. */
  readonly date?: DateTime;
  /** Brings the rider back here from the wizard's first step. */
  readonly handleNavigateBackFromBlueprint: () => void;
}

/** Leads into the wizard that builds a custom plan. */
export function BlueprintBox({ variant = 'primary', date, handleNavigateBackFromBlueprint }: BlueprintBoxProps) {
  useSubscribeToLanguageChanges();
  const navigation = useContainer(NavigationService);
  const panels = useContainer(SidePanelService);
  // The variant matters as well as the device: a side panel stays narrow even on a tablet, so
  // there the card keeps its small text and has no picture.
  const isWide = isTablet && variant === 'primary';
  const text =
    variant === 'primary'
      ? tStr(
          'Get a custom Tidewise plan optimized for you and built around your goals. Simply enter your experience, available time, and goal events; blueprint will automatically do the rest.',
        )
      : tStr(
          "Create a custom training plan that's optimized specifically for you. Simply enter your experience, time available to train, and goal events. Blueprint will tailor the perfect plan for you and your events.",
        );
  // The wizard gets the way back as a route parameter, because closeAll takes away the panels the
  // rider came from. A caller that lives in a panel must therefore reopen it in its callback, as
  // the calendar does. Without a date the wizard receives an undefined startDate.
  const open = () => {
    const params = { handleNavigateBack: handleNavigateBackFromBlueprint, startDate: date };
    navigation.navigateToRootRoute(ROUTES.BLUEPRINT, params);
    panels.closeAll();
  };
  return (
    <Card borderColor="red" hasOwnButton style={styles.blueprint} onPress={open}>
      <View style={[styles.blueprintText, isWide && styles.roomy]}>
        <Heading level={isWide ? '3' : '5'} text={tStr('Custom Blueprint')} />
        <BodyText level={isWide ? 'medium' : 'small'} text={text} />
        <CardLead text={tStr('Build Your Plan')} onPress={open} />
      </View>
      {isWide && (
        <View style={styles.picture}>
          <BlueprintPicture />
        </View>
      )}
    </Card>
  );
}

export interface SpecialtyCardProps {
  readonly discipline: PlanCategory;
  readonly style?: StyleProp<ViewStyle>;
  readonly onPress: () => void;
}

/**
 * The description is HTML, so it goes through Paragraphs and not through BodyText as in the phase
 * box. The component is an observer so that a change to observable texts of the discipline redraws
 * the card.
 */
export const SpecialtyCard = observer(function SpecialtyCard({ discipline, style, onPress }: SpecialtyCardProps) {
  const lead = `${tStr('View')} ${discipline.name} ${tStr('Plans')}`;
  return (
    <Card hasOwnButton style={[styles.box, style]} onPress={onPress}>
      <Heading level="6" text={discipline.displayName} />
      <Paragraphs html={discipline.displayDescription} />
      <CardLead text={lead} onPress={onPress} />
    </Card>
  );
});

/**
 * A long phase name has to shrink and wrap, or it would push the picture beside it out of the row.
 */
const styles = StyleSheet.create({
  box: { gap: 8, padding: 20, borderColor: colors.grey5, backgroundColor: colors.grey4 },
  bare: { paddingTop: 12 },
  headline: { flexDirection: 'row', alignItems: 'flex-end', justifyContent: 'space-between', gap: 8 },
  shrinks: { flexShrink: 1, minWidth: 'auto' },
  blueprint: { flexDirection: 'row', alignItems: 'center' },
  blueprintText: { flex: 1, gap: 8, padding: 20 },
  roomy: { gap: 12, padding: 32 },
  picture: { margin: 24, marginLeft: 0 },
});
