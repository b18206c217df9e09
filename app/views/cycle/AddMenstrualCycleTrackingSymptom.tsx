/*
 * Lets the rider record flow and symptoms for one day in a side panel.
 * AddMenstrualCycleTrackingSymptom first loads the day's fields and then mounts TrackingForm with
 * them as initial values. The form holds the flow and the chosen symptoms, which the tiles and
 * chips read and change, and submitting hands both the new and the initial values to the editing
 * service. The panel closes only when that save succeeds.
 */
import { Divider } from '@app/components/feedback/Divider';
import { FormFields } from '@app/components/forms/FormFields';
import { FormNotification } from '@app/components/forms/FormNotification';
import { SidePanelForm } from '@app/components/forms/SidePanelForm';
import { useForm } from '@app/components/forms/useForm';
import { useSidePanelState } from '@app/components/forms/useSidePanelState';
import { ChoiceTile } from '@app/components/inputs/ChoiceTile';
import { RadioGroup } from '@app/components/inputs/RadioGroup';
import { BasicSidePanel } from '@app/components/side-panel/blocks/BasicSidePanel';
import { useClosePanels } from '@app/components/side-panel/useClosePanels';
import { BodyText } from '@app/components/text/BodyText';
import { Heading } from '@app/components/text/Heading';
import { colors } from '@app/components/theme/colors';
import { useSubscribeToLanguageChanges } from '@app/components/translation/useSubscribeToLanguageChanges';
import { useContainer } from '@app/core/container/useContainer';
import type { DateTime } from '@app/core/dates/DateTime';
import { tStr } from '@app/core/translation/tStr';
import { useLoaded } from '@app/core/view-models/useLoaded';
import type { Symptom } from '@app/data/tables/storedRecords';
import {
  MenstrualCycleTrackingEditingService,
  type MenstrualCycleTrackingFormFields,
} from '@app/domain/cycle/MenstrualCycleTrackingEditingService';
import { FlowTypes, symptomName } from '@app/domain/cycle/symptoms';
import { StyleSheet, TouchableOpacity, View } from 'react-native';
import { SymptomGroups } from './SymptomGroups';

const TITLE = 'Add Menstrual Cycle Tracking';

/**
 * The names are functions so that tStr runs at each render and follows a change of language; a
 * plain string would keep the language in use when the module was loaded. FlowTypes.none has no
 * tile, as it stands for no choice.
 */
const FLOWS = [
  { flow: FlowTypes.light, icon: 'period-light', name: () => tStr('Light') },
  { flow: FlowTypes.medium, icon: 'period-medium', name: () => tStr('Medium') },
  { flow: FlowTypes.heavy, icon: 'period-heavy', name: () => tStr('Heavy') },
] as const;

interface SymptomButtonProps {
  readonly name: string;
  readonly isSelected: boolean;
  readonly onPress: () => void;
}

/**
 * Several symptoms can hold at once, so each chip has the role of a checkbox rather than a radio
 * button. It keeps no state: isSelected comes from the form.
 */
function SymptomButton({ name, isSelected, onPress }: SymptomButtonProps) {
  return (
    <TouchableOpacity
      role="checkbox"
      aria-checked={isSelected}
      activeOpacity={0.6}
      onPress={onPress}
      style={styles.target}
    >
      <View style={[styles.chip, isSelected && styles.selected]}>
        <BodyText level="small" text={name} color={isSelected ? 'white' : 'grey11'} style={styles.capitalised} />
      </View>
    </TouchableOpacity>
  );
}

/**
 * Needs the loaded fields at mount, since useForm takes them as its starting values.
 */
function TrackingForm({ initialValues }: { readonly initialValues: MenstrualCycleTrackingFormFields }) {
  useSubscribeToLanguageChanges();
  const editing = useContainer(MenstrualCycleTrackingEditingService);
  const { sidePanelState, runFormSubmitFn } = useSidePanelState();
  const closePanels = useClosePanels();
  const form = useForm({
    initialValues,
    // The service gets the values as they were loaded beside the edited ones. A failed save leaves
    // the panel open with the rider's input, and the form learns the outcome from the returned
    // value.
    onSubmit: async (values) => {
      const saved = await runFormSubmitFn(() => editing.addSymptom(values, initialValues));
      if (saved) closePanels();
      return saved;
    },
  });
  const { flow: chosenFlow, symptoms: chosen } = form.values;
  // Compares by id because the symptoms loaded with the day need not be the same objects as those
  // in the options. An identity check could show a saved symptom as not chosen, and a press would
  // then add it twice.
  const isChosen = ({ id }: Symptom) => chosen.some((each) => each.id === id);
  // Builds a new array each time instead of changing the form's own. With symptoms 3 and 5 chosen,
  // a press on 5 leaves 3, and a press on 8 gives 3, 5, 8.
  const toggle = (symptom: Symptom) =>
    form.change({ symptoms: isChosen(symptom) ? chosen.filter(({ id }) => id !== symptom.id) : [...chosen, symptom] });

  // SymptomGroups draws the frames and calls this for what goes inside them, so the choice of
  // symptoms stays with the form.
  const renderSubcategory = (name: string, symptoms: readonly Symptom[]) => (
    <View role="group" aria-label={name}>
      <Heading level="8" text={name} style={styles.capitalised} />
      <View style={styles.chips}>
        {symptoms.map((each) => (
          <SymptomButton
            key={each.id}
            name={symptomName(each)}
            isSelected={isChosen(each)}
            onPress={() => toggle(each)}
          />
        ))}
      </View>
    </View>
  );
  // A press on the flow that is already chosen sets it to none, which a radio group alone would
  // not allow. So after Light, a second press on Light clears the flow, while a press on Heavy
  // replaces it.
  return (
    <SidePanelForm
      title={TITLE}
      formState={form}
      sidePanelState={sidePanelState}
      footer={{ type: 'back-and-success', button2: { text: tStr('Add Tracking'), onPress: () => void form.submit() } }}
    >
      <FormFields>
        <Heading level="7" text={tStr('Period')} />
        <RadioGroup style={styles.flows}>
          {FLOWS.map(({ flow, icon, name }) => (
            <ChoiceTile
              key={flow}
              icon={icon}
              name={name()}
              accent="blue4"
              isSelected={flow === chosenFlow}
              onPress={() => form.change({ flow: flow === chosenFlow ? FlowTypes.none : flow })}
            />
          ))}
        </RadioGroup>
        <Divider color="grey5" />
        <Heading level="7" text={tStr('Symptoms')} />
        <SymptomGroups options={editing.symptomOptions} backgroundColor="grey3" renderSubcategory={renderSubcategory} />
      </FormFields>
    </SidePanelForm>
  );
}

/** The form appears only when the day's entry has been read, so that the rider sees what saving would overwrite. */
export function AddMenstrualCycleTrackingSymptom({ date }: { readonly date: DateTime }) {
  useSubscribeToLanguageChanges();
  const editing = useContainer(MenstrualCycleTrackingEditingService);
  // The date is the key of the load, and the read goes through the same service that later saves.
  const { value, hasFailed } = useLoaded(date, (day) => editing.fieldsOf(day));
  if (value) return <TrackingForm initialValues={value} />;
  // No value means the read is either still running or has failed. The panel shows as loading
  // until hasFailed is set, and offers only the way back, so nothing can be saved over an entry
  // that was not read.
  return (
    <BasicSidePanel title={TITLE} loading={!hasFailed} footer={{ type: 'back-only' }}>
      <FormNotification type="error" text={tStr('An error has occured')} />
    </BasicSidePanel>
  );
}

/**
 * The padding of target lies outside the chip's border but inside the touchable, which makes the
 * area to press 10 taller than the visible chip.
 */
const styles = StyleSheet.create({
  flows: { flexDirection: 'row', gap: 8 },
  chips: { flexDirection: 'row', flexWrap: 'wrap', columnGap: 8, marginTop: 4 },
  target: { paddingVertical: 5 },
  chip: { paddingVertical: 5, paddingHorizontal: 12, borderWidth: 1, borderRadius: 2, borderColor: colors.grey6 },
  selected: { borderColor: colors.red2, backgroundColor: colors.grey4 },
  capitalised: { textTransform: 'capitalize' },
});
