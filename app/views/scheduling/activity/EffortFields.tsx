/*
 * Renders the distance, duration, intensity, TSS and description of an activity, and keeps the
 * dependent values in step while the rider types. A swim's distance can fill in the duration, and
 * each change of duration goes through withDuration, which recalculates the TSS of a chosen
 * intensity level. The values live in the form passed in; the only state held here is whether the
 * duration counts as typed. Where a planned activity is given, its values appear as hints under
 * the fields.
 */
import { type DurationParts, DurationPartsInput, toDurationParts } from '@app/components/date-time/DurationInput';
import { FormFields } from '@app/components/forms/FormFields';
import { ScrollingFormItem } from '@app/components/forms/ScrollingFormItem';
import type { Form } from '@app/components/forms/useForm';
import { MultiLineInput } from '@app/components/inputs/MultiLineInput';
import { WholeNumberInput } from '@app/components/inputs/NumberInput';
import { BodyText } from '@app/components/text/BodyText';
import { useSubscribeToLanguageChanges } from '@app/components/translation/useSubscribeToLanguageChanges';
import { useContainer } from '@app/core/container/useContainer';
import { ActivityType } from '@app/core/enumerations';
import { sameValues } from '@app/core/tools/sameValues';
import { tStr } from '@app/core/translation/tStr';
import { formatClock } from '@app/core/units/clockTexts';
import type { PlannedActivity } from '@app/domain/calendar/PlannedActivity';
import { MemberService } from '@app/domain/member/MemberService';
import { getIntensityAndTssFromStressEstimateValues } from '@app/domain/scheduling/effort';
import { estimateDurationFromSwimDistance } from '@app/domain/training-stress/estimates';
import { shortActivityNoun } from '@app/widgets/scheduling/activityNouns';
import { getIntensityText, IntensityPicker, TssFormField } from '@app/widgets/scheduling/intensityFields';
import { observer } from 'mobx-react-lite';
import { useState } from 'react';
import { StyleSheet, View } from 'react-native';
import { durationIn, effortFields, type MiscFormValues, withDuration } from './miscActivityValues';

/**
 * An empty distance counts as 0, so clearing the field also yields a suggestion.
 */
const suggestDuration = (distance: number | null) => toDurationParts(estimateDurationFromSwimDistance(distance ?? 0));

interface EffortFieldsProps {
  readonly form: Form<MiscFormValues>;
  /** Its planned values show under the fields. */
  readonly planned?: PlannedActivity;
}

/** How far, how long and how hard. */
export const EffortFields = observer(function EffortFields({ form, planned }: EffortFieldsProps) {
  const isMetric = useContainer(MemberService).current?.isMetric;
  const { values } = form;
  const duration = durationIn(values);
  // Worked out once, when the fields first appear. A saved duration that differs from the
  // suggestion for its distance counts as typed, so editing the distance later does not overwrite
  // it.
  const [wasDurationTyped, setWasDurationTyped] = useState(
    () => !sameValues(toDurationParts(duration), suggestDuration(values.distance)),
  );
  // Intensity and TSS depend on a duration, so both inputs stay disabled while it is zero.
  const hasDuration = duration.asSeconds() > 0;
  const isSwim = values.activityType === ActivityType.Swimming;
  const plannedEffort = planned && getIntensityAndTssFromStressEstimateValues(planned);

  const typeDuration = (parts: DurationParts) => {
    // From here on a new distance leaves the duration alone, unless the rider sets it back to
    // zero.
    setWasDurationTyped(true);
    // The function form of change works on the latest values, and withDuration adjusts the TSS in
    // the same step.
    form.change((last) => withDuration(last, parts));
  };
  // The distance suggests a duration until the rider has typed one.
  const typeDistance = (distance: number | null) => {
    form.change({ distance });
    // A typed duration of 30 minutes survives a new distance. If it was cleared to zero, the
    // suggestion takes over again.
    if (wasDurationTyped && hasDuration) return;
    // Without this reset, the first suggested duration above zero would pass for a typed one, and
    // the following digits of the distance would no longer update it.
    setWasDurationTyped(false);
    // This runs after the distance is stored and builds on the latest values, so the new distance
    // is kept.
    form.change((last) => withDuration(last, suggestDuration(distance)));
  };

  // The intensity picker is locked for a swim, whose effort is entered as TSS. The TSS field
  // appears only once an intensity is set, which a new swim already has, as 'custom'.
  return (
    <FormFields heading={tStr('Details')}>
      {isSwim && (
        <View>
          <WholeNumberInput
            label={isMetric ? tStr('Distance, meters (optional)') : tStr('Distance, yards (optional)')}
            placeholder={tStr('Enter distance')}
            number={values.distance}
            onNumberChange={typeDistance}
          />
          <Planned text={planned?.distance && `${planned.distance} ${isMetric ? tStr('meters') : tStr('yards')}`} />
        </View>
      )}
      <ScrollingFormItem id="durationHours">
        <DurationPartsInput
          parts={{ hours: values.durationHours, minutes: values.durationMinutes, seconds: values.durationSeconds }}
          onPartsChange={typeDuration}
          onBlur={() => form.touch('durationHours')}
        />
        <Planned text={planned && formatClock(planned.duration.asMilliseconds(), 'hh:mm:ss')} />
      </ScrollingFormItem>
      <ScrollingFormItem id="stressEstimateValue">
        <View style={styles.row}>
          <ScrollingFormItem id="intensity" style={styles.intensity}>
            <IntensityPicker
              intensity={values.intensity}
              duration={duration}
              isDisabled={!hasDuration || isSwim}
              onChange={(effort) => form.change(effortFields(effort))}
            />
            <Planned text={plannedEffort?.intensity && getIntensityText(plannedEffort.intensity)} />
          </ScrollingFormItem>
          {values.intensity && (
            <View style={styles.tss}>
              <View>
                <TssFormField
                  tss={values.stressEstimateValue}
                  editable={hasDuration}
                  style={styles.tssField}
                  onChange={(effort) => form.change(effortFields(effort))}
                  onBlur={() => form.touch('stressEstimateValue')}
                />
              </View>
              {plannedEffort && <Hint text={String(plannedEffort.tss)} />}
            </View>
          )}
        </View>
      </ScrollingFormItem>
      <ScrollingFormItem id="description">
        <View>
          <MultiLineInput
            label={tStr('Description (Optional)')}
            placeholder={tStr({
              id: 'Write details about your {0}',
              values: { 0: shortActivityNoun(values.activityType) },
            })}
            value={values.description}
            onChangeText={(description) => form.change({ description })}
          />
        </View>
        <Planned text={planned?.notes} />
      </ScrollingFormItem>
    </FormFields>
  );
});

/**
 * The type allows 0 because a planned distance of 0 short-circuits to that number. It is treated
 * like a missing text and shows no hint. The component is not an observer, so it subscribes to
 * language changes itself.
 */
function Planned({ text }: { readonly text: string | 0 | null | undefined }) {
  useSubscribeToLanguageChanges();
  return text ? <Hint text={`${tStr('Planned')}: ${text}`} /> : null;
}

/**
 * Also used directly under the TSS field, where the number stands without the word "Planned".
 */
function Hint({ text }: { readonly text: string }) {
  return <BodyText level="micro" color="grey9" text={text} style={styles.hint} />;
}

/**
 * The TSS column has a fixed width, and the intensity takes the rest of the row.
 */
const styles = StyleSheet.create({
  row: { flexDirection: 'row', gap: 8 },
  intensity: { flex: 1 },
  tss: { width: 72 },
  tssField: { paddingLeft: 12, paddingRight: 4 },
  hint: { marginTop: 4 },
});
