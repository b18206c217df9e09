/*
 * Shows the headline of a survey question with a "Learn More" button below it, which opens a
 * glossary in the primary side panel. The full page and the ride's details share it, the latter
 * with a smaller heading. A new headline also takes the accessibility focus, so a screen reader
 * follows the change of question. The glossary is handed the options that were listed when the
 * button was pressed.
 */
import { UrlService } from '@app/api/UrlService';
import Button from '@app/components/buttons/Button';
import LinkText from '@app/components/buttons/LinkText';
import { setAccessibilityFocus } from '@app/components/feedback/setAccessibilityFocus';
import { BasicSidePanel } from '@app/components/side-panel/blocks/BasicSidePanel';
import { SidePanelService } from '@app/components/side-panel/SidePanelService';
import { BodyText } from '@app/components/text/BodyText';
import { Heading } from '@app/components/text/Heading';
import { useContainer } from '@app/core/container/useContainer';
import { SurveyOptionKind } from '@app/core/enumerations';
import { tStr } from '@app/core/translation/tStr';
import type { SurveyOption } from '@app/domain/surveys/SurveyOptionService';
import { observer } from 'mobx-react-lite';
import { StyleSheet, View } from 'react-native';

interface SurveyHeadlineProps {
  /**
   * An empty string leaves out the heading, while the button stays.
   */
  readonly text: string;
  readonly subhead?: string;
  /** "Learn More" explains these. */
  readonly surveyOptions: readonly SurveyOption[];
  /**
   * Read out in place of the visible text, for example to add how to choose an answer.
   */
  readonly accessibilityLabel?: string;
  readonly isSidePanel?: boolean;
}

export const SurveyHeadline = observer(function SurveyHeadline(props: SurveyHeadlineProps) {
  const { text, subhead, surveyOptions, accessibilityLabel, isSidePanel } = props;
  const panels = useContainer(SidePanelService);
  // React calls an unchanged ref function when a view mounts or unmounts, not at each render. The
  // key on the text mounts a new view for each new headline, and so setAccessibilityFocus runs
  // again; without the key, a changed headline would not move the focus.
  return (
    <View style={styles.headline}>
      <View key={text} ref={setAccessibilityFocus} aria-live="polite" style={styles.question}>
        {text ? (
          <Heading level={isSidePanel ? '5' : '3'} text={text} aria-label={accessibilityLabel} style={styles.centred} />
        ) : null}
        {subhead ? <BodyText text={subhead} color="grey10" style={styles.centred} /> : null}
      </View>
      <Button
        type="basic"
        size="small"
        icon="support"
        iconSide="right"
        text={tStr('Learn More')}
        onPress={() => panels.openPrimary(SurveyGlossary, { surveyOptions })}
      />
    </View>
  );
});

/**
 * Drops two kinds and keeps the rest: of Easy, Other and DidNotStruggle, the glossary explains
 * Easy alone.
 */
const needsExplaining = ({ kind }: SurveyOption) =>
  kind !== SurveyOptionKind.Other && kind !== SurveyOptionKind.DidNotStruggle;

/**
 * An option without a description keeps its heading above an empty text. The introduction and the
 * help link stay even if the filter leaves no option.
 */
const SurveyGlossary = observer(function SurveyGlossary({ surveyOptions }: Pick<SurveyHeadlineProps, 'surveyOptions'>) {
  const urls = useContainer(UrlService);
  return (
    <BasicSidePanel scroll title={tStr('Post Workout Survey')}>
      <View style={styles.glossary}>
        <View style={styles.question}>
          <Heading level="4" text={tStr('How to Rate Your Ride')} />
          <BodyText
            text={tStr(
              'Choose the option that describes how the work you completed felt overall. Surveys help Tidewise recommend the right workouts.',
            )}
          />
        </View>
        {surveyOptions.filter(needsExplaining).map(({ id, displayText, description }) => (
          <View key={id}>
            <Heading level="6" text={displayText} />
            <BodyText text={description ?? ''} color="grey9" />
          </View>
        ))}
        <LinkText hasUnderline level="medium" text={tStr('Still need help?')} url={urls.stillNeedHelpUrl()} />
      </View>
    </BasicSidePanel>
  );
});

const styles = StyleSheet.create({
  headline: { alignItems: 'center', gap: 8, marginBottom: 20 },
  question: { gap: 8 },
  centred: { textAlign: 'center' },
  glossary: { gap: 20, alignItems: 'flex-start' },
});
