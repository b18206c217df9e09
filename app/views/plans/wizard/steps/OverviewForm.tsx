/*
 * Presents the previewed plan for a last look and saves it from the footer button. The blueprint
 * supplies both the plan and the form, and the conversion merges the plan with the form's events
 * into one data object that feeds the dates, figures, description, chart and blocks. The title is
 * different: it is read from the form and written straight back to it.
 */
import { BodyText } from '@app/components/text/BodyText';
import { useDateFormatter } from '@app/components/translation/useDateFormatter';
import { tStr } from '@app/core/translation/tStr';
import { isTablet } from '@platform/device/startFlags';
import { observer } from 'mobx-react-lite';
import { useMemo } from 'react';
import { View } from 'react-native';
import { TssChart } from '../../overview/chart/TssChart';
import { OverviewBlocks } from '../../overview/OverviewBlocks';
import { convertPlanPreviewToOverviewBlocks } from '../../overview/overviewConversion';
import { OverviewFigures } from '../../overview/overviewParts';
import { useBlueprint } from '../BlueprintContext';
import { BlueprintFooterButton, BlueprintPage } from '../BlueprintPage';
import { isPlanNameValid } from '../blueprintRules';
import { EditableTitle } from './EditableTitle';

export const OverviewForm = observer(function OverviewForm() {
  const blueprint = useBlueprint();
  const { withLocale } = useDateFormatter();
  const { plan, form, isEditing } = blueprint;
  const { events, name } = form.values;
  // The plan may still be absent, in which case the falsy value passes through and nothing is
  // drawn. Typing a name redraws the form too, and the memo spares the conversion as long as plan
  // and events keep their identity.
  const data = useMemo(() => plan && convertPlanPreviewToOverviewBlocks(plan, events), [plan, events]);
  if (!data) return null;

  // The range ends on the displayed last day, and each date carries its weekday before the
  // localized form.
  const dates = [data.dates.from, data.dates.displayedToDate].map((date) => withLocale(date, 'ddd, ll'));
  const saveText = isEditing ? tStr('Update Plan') : tStr('Add to Calendar');
  return (
    <BlueprintPage buttons={<BlueprintFooterButton text={saveText} onPress={() => void blueprint.save()} />}>
      <View>
        <EditableTitle
          value={name}
          validator={isPlanNameValid}
          onChange={(text) => form.updateValues({ name: text })}
        />
        <BodyText level={isTablet ? 'medium' : 'small'} text={dates.join(' - ')} />
      </View>
      <OverviewFigures data={data} isViewOnly={false} />
      {data.description !== '' && <BodyText level={isTablet ? 'medium' : 'small'} text={data.description} />}
      <TssChart data={data} />
      <OverviewBlocks blocks={data.blocks} allowCollapse />
    </BlueprintPage>
  );
});
