/*
 * Builds the entry screen for training plans: the box for a custom plan, the ordinary and the
 * masters phases, and two links to help on the web. Both rows of phases come from one function
 * that takes the masters flag, so they differ only in title, text and the flag passed on. A press
 * on a phase navigates inside the app, while the help links go out through openLink. The screen
 * loads no plans itself; it only passes the chosen phase and flag on as route parameters.
 */
import { UrlService } from '@app/api/UrlService';
import { useSendScreenMainViewEvent } from '@app/components/analytics/screenViewEvents';
import { spokenName } from '@app/components/buttons/spokenName';
import { TouchableOpacityScrollable } from '@app/components/buttons/TouchableOpacityScrollable';
import { Divider } from '@app/components/feedback/Divider';
import { BodyText } from '@app/components/text/BodyText';
import { CapsLabel } from '@app/components/text/CapsLabel';
import { Heading } from '@app/components/text/Heading';
import { colors } from '@app/components/theme/colors';
import { useSubscribeToLanguageChanges } from '@app/components/translation/useSubscribeToLanguageChanges';
import { useContainer } from '@app/core/container/useContainer';
import { tStr } from '@app/core/translation/tStr';
import { TRAINING_PLANS } from '@app/navigation/BackHandlerService';
import { useBackWhileFocused } from '@app/navigation/backHooks';
import { NavigationService } from '@app/navigation/NavigationService';
import { ROUTES } from '@app/navigation/routes';
import { isTablet } from '@platform/device/startFlags';
import { openLink } from '@platform/links/openLink';
import { StyleSheet, View } from 'react-native';
import { BrowseColumn, CardLead } from './browseLayout';
import { BlueprintBox, PhaseBox } from './phaseBoxes';
import { PHASES, phaseText, phaseTitle } from './phaseTexts';

/** Leads to the wizard for a custom plan, to the catalogue's phases, and to help. */
export function TrainingPlansView() {
  // Makes the component render again when the language changes, since tStr is called during render
  // and its results would otherwise stay in the old language.
  useSubscribeToLanguageChanges();
  useSendScreenMainViewEvent('training_plans');
  const navigation = useContainer(NavigationService);
  const urls = useContainer(UrlService);
  const website = urls.BASE_URL.replace(/^https?:\/\/(www\.)?/, '');

  // A new member's checklist opens this screen above itself. Back returns to it, like the arrow in the header.
  useBackWhileFocused(TRAINING_PLANS, () =>
    navigation.canGoBack ? navigation.goBack() : navigation.navigateToRootRoute(ROUTES.CAREER),
  );

  // Given to the custom plan box as its way back. The root route is replaced rather than popped,
  // and the "pop" animation type makes that replacement look like a step back.
  const returnHere = () =>
    navigation.navigateToRootRoute(ROUTES.TRAINING_PLANS, { withoutFade: true, animationTypeForReplace: 'pop' });
  // Called once with false and once with true. The phase serves as key in both calls, which works
  // because each result is rendered in a separate parent.
  const phaseBoxes = (isMasters: boolean) =>
    PHASES.map((phase) => {
      // Used for the box and also sent along to the specialty screen, so both show the same
      // wording.
      const title = phaseTitle(phase, isMasters);
      // The specialty phase has a route of its own and needs no category, because the route
      // already implies it. Other phases share the overview route and are told apart there by
      // categoryType.
      const open = () =>
        phase === 'specialty'
          ? navigation.navigate(ROUTES.SPECIALTY_PHASE, { title, isMasters })
          : navigation.navigate(ROUTES.PLANS_OVERVIEW, { categoryType: phase, isMasters });
      // Masters boxes carry only a title; the paragraph above them describes the whole group.
      const text = isMasters ? undefined : phaseText(phase);
      return <PhaseBox key={phase} name={title} text={text} phase={phase} style={styles.share} onPress={open} />;
    });

  return (
    <BrowseColumn>
      <BodyText
        level={isTablet ? 'large' : 'medium'}
        text={tStr(
          'Become a faster cyclist with truly personalized training. Tidewise plans respond to your performance and intelligently adjust to your needs, so your training is always perfectly tuned to you.',
        )}
      />
      <BlueprintBox handleNavigateBackFromBlueprint={returnHere} />
      <View style={styles.phases}>
        <Heading level="5" text={tStr('Individual Training Phases')} />
        <BodyText
          level="small"
          text={tStr(
            'Science-based, athlete-proven Tidewise plans are ready to help you reach your goals, no matter your discipline.',
          )}
        />
        <View style={styles.boxes}>{phaseBoxes(false)}</View>
        <CapsLabel text={tStr('New (a badge)')} color="red2" style={styles.masters} />
        <Heading level="5" text={tStr('Masters Training Phases')} />
        <BodyText
          level="small"
          text={tStr(
            'Masters Tidewise plans include more rest and less intensity—perfect for any athlete who needs extra recovery to get faster.',
          )}
        />
        <View style={styles.boxes}>{phaseBoxes(true)}</View>
      </View>
      <View style={styles.divider}>
        <Divider color="grey5" style={styles.rule} />
        <Heading level="6" text={tStr('Learn More')} />
        <Divider color="grey5" style={styles.rule} />
      </View>
      <View style={styles.links}>
        <LearnMoreLink
          heading={tStr('About Blueprint')}
          text={tStr('Learn how to get a truly custom training plan built for you with Blueprint.')}
          link={urls.blueprintUrl()}
          accessibilityLabel={tStr({
            id: 'About Blueprint. Select to open the support article on {website}. This link exits the application.',
            values: { website },
          })}
        />
        <LearnMoreLink
          heading={tStr('Training FAQs')}
          text={tStr(
            'From how to choose your best plan to how to adjust it, browse answers to commonly asked training questions.',
          )}
          link={urls.trainingFaqUrl()}
          accessibilityLabel={tStr({
            id: 'Training Questions. Select to open frequently asked questions on {website}. This link exits the application',
            values: { website },
          })}
        />
      </View>
    </BrowseColumn>
  );
}

interface LearnMoreLinkProps {
  readonly heading: string;
  readonly text: string;
  readonly link: string;
  /**
   * The long form for screen readers, which also says that the link leaves the application. It is
   * joined with the visible "Read More" by spokenName.
   */
  readonly accessibilityLabel: string;
}

/**
 * The whole card and the "Read More" line at its foot react to a press. The card is not focusable,
 * so keyboard focus stops once, on the line that has the link role and the full label.
 */
function LearnMoreLink({ heading, text, link, accessibilityLabel }: LearnMoreLinkProps) {
  useSubscribeToLanguageChanges();
  // Shared by both touch targets so that they cannot lead to different places.
  const open = () => openLink(link);
  return (
    <TouchableOpacityScrollable focusable={false} style={[styles.link, styles.share]} onPress={open}>
      <Heading level="7" text={heading} />
      <BodyText level="small" text={text} />
      <CardLead
        role="link"
        text={tStr('Read More')}
        icon="web-link"
        accessibilityLabel={spokenName(tStr('Read More'), accessibilityLabel)}
        onPress={open}
      />
    </TouchableOpacityScrollable>
  );
}

/**
 * Worked out once when the module loads, like the styles below. That is enough because isTablet is
 * a flag set at start, not a value that follows the window size.
 */
const flexDirection = isTablet ? 'row' : 'column';

/**
 * On a tablet, boxes and links stand in rows, and share gives them equal widths. On a phone they
 * are stacked, and share is empty so that each keeps its natural height.
 */
const styles = StyleSheet.create({
  phases: {
    gap: 6,
    padding: isTablet ? 32 : 16,
    borderWidth: 1,
    borderRadius: 2,
    borderColor: colors.grey4,
    backgroundColor: colors.grey3,
  },
  boxes: { flexDirection, gap: 12, marginTop: 12 },
  share: isTablet ? { flex: 1 } : {},
  masters: { marginTop: 28 },
  divider: { flexDirection: 'row', alignItems: 'center', gap: 16 },
  rule: { flex: 1 },
  links: { flexDirection, gap: 32 },
  link: { gap: 4 },
});
