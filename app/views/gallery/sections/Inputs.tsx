/*
 * Shows the form controls in groups: text fields, check boxes, a choice of one, progress bars and
 * a tooltip. Most of them are given fixed props and keep no state here. Two pieces of state make
 * the rest respond: the chosen goal, which the option buttons read and set, and the share of
 * progress, which a check box switches between two values.
 */
import { Checkbox } from '@app/components/inputs/Checkbox';
import { MultiLineInput } from '@app/components/inputs/MultiLineInput';
import { ProgressBar } from '@app/components/inputs/ProgressBar';
import { RadioGroup } from '@app/components/inputs/RadioGroup';
import { SingleOptionButton } from '@app/components/inputs/SingleOptionButton';
import TextField from '@app/components/inputs/TextField';
import { Tooltip, TooltipText, TooltipTitle } from '@app/components/inputs/Tooltip';
import { TooltipTriggerIcon } from '@app/components/inputs/TooltipTriggerIcon';
import { annotationColors } from '@app/components/theme/annotationColors';
import { useState } from 'react';
import { View } from 'react-native';
import { Specimens } from '../Specimens';

/**
 * The texts serve as label, React key and identity of an option at once, so they have to differ
 * from one another.
 */
const goals = ['Ride longer', 'Ride faster', 'Race'];

/**
 * Of the annotation colours the first eight are drawn, and `index === 3` ticks the fourth, so that
 * a ticked box can be compared with its unticked neighbours.
 */
export default function Inputs() {
  // Holds the text of the chosen goal, not its index. A button is selected when its own text
  // equals it, so exactly one is, starting with 'Ride longer'.
  const [goal, setGoal] = useState(goals[0]);
  // A fraction from 0 to 1, shown by the middle bar between an empty and a full one. Ticking
  // "Further" moves it from 0.35 to 0.8, and unticking moves it back. The bars are keyed by index
  // for this reason: keyed by value, the middle bar would be mounted anew at each change and could
  // not move from the old value to the new one.
  const [percent, setPercent] = useState(0.35);
  return (
    <>
      <Specimens title="Text fields" stacked>
        <View>
          <TextField label="Email" placeholder="you@example.com" keyboardType="email-address" />
        </View>
        <View>
          <TextField label="Weight" defaultValue="72.5" icon="edit" />
        </View>
        <View>
          <TextField label="Username" defaultValue="sample" editable={false} />
        </View>
        <View>
          <MultiLineInput label="Notes" placeholder="How did it feel?" />
        </View>
      </Specimens>
      <Specimens title="Check boxes">
        <Checkbox label="Show completed" />
        <Checkbox label="Show completed" isChecked />
        <Checkbox label="Disabled" isChecked disabled />
        {Object.entries(annotationColors)
          .slice(0, 8)
          .map(([name, color], index) => (
            <Checkbox
              key={name}
              isAnnotation
              theme="dark"
              size={24}
              color={color}
              isChecked={index === 3}
              accessibilityLabel={name}
            />
          ))}
      </Specimens>
      <Specimens title="One of several" stacked>
        <RadioGroup aria-label="Goal" style={{ gap: 8 }}>
          {goals.map((text) => (
            <SingleOptionButton key={text} text={text} isSelected={text === goal} onPress={() => setGoal(text)} />
          ))}
        </RadioGroup>
      </Specimens>
      <Specimens title="Progress" stacked>
        {[0, percent, 1].map((value, index) => (
          <ProgressBar key={index} percentComplete={value} height={8} />
        ))}
        <Checkbox label="Further" onChange={(isFurther) => setPercent(isFurther ? 0.8 : 0.35)} />
      </Specimens>
      <Specimens title="Tooltip">
        <Tooltip trigger={<TooltipTriggerIcon size={20} />}>
          <TooltipTitle text="FTP" />
          <TooltipText text="The highest power that you can hold for about an hour. Your zones are built on it." />
        </Tooltip>
      </Specimens>
    </>
  );
}
