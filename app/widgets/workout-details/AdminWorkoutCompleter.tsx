/*
 * Connects a footer button, a bottom sheet and a shared store that together start a simulated
 * ride. The button opens the sheet and hands it its own props, the sheet writes the chosen
 * multiplier into the store, and the Complete button turns the store's state into options for
 * onLoadWorkout. The button, the sheet and the making of the options each check the member's
 * roles. The choice lives in the store and not in component state, so closing the sheet does not
 * reset it.
 */
import { BottomSheetService } from '@app/components/bottom-sheet/BottomSheetService';
import Button from '@app/components/buttons/Button';
import { RadioGroup } from '@app/components/inputs/RadioGroup';
import { RadioInput } from '@app/components/inputs/RadioInput';
import { LayerTitle } from '@app/components/layers/LayerTitle';
import { SidePanelFooterIconButton } from '@app/components/side-panel/blocks/SidePanelFooterButton';
import { colors } from '@app/components/theme/colors';
import { safeArea } from '@app/components/theme/safeArea';
import { inject } from '@app/core/container/inject';
import { useContainer } from '@app/core/container/useContainer';
import { MemberService } from '@app/domain/member/MemberService';
import { SIMULATING_ROLES } from '@app/domain/member/Roles';
import type { MockRideOptions } from '@app/slots/workouts';
import { action, makeObservable, observableRef } from 'mobx';
import { observer } from 'mobx-react-lite';
import { StyleSheet, View } from 'react-native';

// This is an internal tool, so its texts are not translated.

const TITLE = 'Admin Workout Completer';

/** Lets staff complete a workout with simulated power. It remembers the last outcome that was chosen. */
export class AdminWorkoutCompleter {
  static readonly singleton = true;

  /**
   * Keep the labels and the multipliers distinct: the labels serve as React keys, and the sheet
   * finds the selected radio by comparing multipliers.
   */
  readonly radioOptions = [
    { label: 'Pass', multiplier: 1 },
    { label: 'Fail', multiplier: 0.75 },
    { label: 'Super Pass', multiplier: 1.25 },
  ];
  /**
   * Starts at "Pass". A value that is not among radioOptions would leave no radio selected.
   */
  multiplier = 1;

  constructor(private readonly members = inject(MemberService)) {
    // Observers that read multiplier, such as the sheet, redraw when setMultiplier changes it.
    makeObservable(this, { multiplier: observableRef, setMultiplier: action });
  }

  /**
   * Read from the member's roles on each access and not stored, so a change of roles counts from
   * the next read.
   */
  get canUseWorkoutCompleter(): boolean {
    return this.members.roles.any(SIMULATING_ROLES);
  }

  setMultiplier(multiplier: number): void {
    this.multiplier = multiplier;
  }

  /**
   * Null means that the member may not simulate a ride, so callers have to test for it. After
   * "Fail" was chosen, a permitted member gets a multiplier of 0.75.
   */
  generateMockRideOptions(): MockRideOptions | null {
    return this.canUseWorkoutCompleter ? { multiplier: this.multiplier } : null;
  }
}

interface CompleterProps {
  readonly onLoadWorkout: (options: MockRideOptions) => void;
}

/** For a panel's footer. Members who may not use the completer see nothing. */
export const AdminWorkoutCompleterButton = observer(function AdminWorkoutCompleterButton(props: CompleterProps) {
  const sheets = useContainer(BottomSheetService);
  // The hook inside the condition runs on every render, before the early return, so the order of
  // hooks stays the same whether or not the member has the role.
  if (!useContainer(AdminWorkoutCompleter).canUseWorkoutCompleter) return null;
  return (
    <SidePanelFooterIconButton
      icon="checkmark-thick"
      type="temp"
      accessibilityLabel={TITLE}
      onPress={() => sheets.open(AdminWorkoutCompleterSheet, props)}
      style={styles.opener}
    />
  );
});

/**
 * Gets the props that the button had when it was pressed, so onLoadWorkout is the callback of the
 * panel that opened the sheet.
 */
const AdminWorkoutCompleterSheet = observer(function AdminWorkoutCompleterSheet({ onLoadWorkout }: CompleterProps) {
  const sheets = useContainer(BottomSheetService);
  const completer = useContainer(AdminWorkoutCompleter);
  if (!completer.canUseWorkoutCompleter) return null;
  // The role is checked again at the press, through generateMockRideOptions. The sheet closes even
  // if that gives null, but then nothing is loaded.
  const complete = () => {
    const options = completer.generateMockRideOptions();
    if (options) onLoadWorkout(options);
    sheets.close();
  };
  return (
    <View style={[styles.sheet, safeArea('Left', 'Right', 'Bottom')]}>
      <View style={styles.content}>
        <LayerTitle text={TITLE} level="6" />
        <RadioGroup choosesByArrow aria-label={TITLE}>
          {completer.radioOptions.map(({ label, multiplier }) => (
            <RadioInput
              key={label}
              text={label}
              isSelected={multiplier === completer.multiplier}
              onIsSelectedChange={() => completer.setMultiplier(multiplier)}
            />
          ))}
        </RadioGroup>
        <Button text="Complete" type="temp" size="small" stretch onPress={complete} />
      </View>
    </View>
  );
});

const styles = StyleSheet.create({
  opener: { marginLeft: 8 },
  sheet: { backgroundColor: colors.grey2, borderWidth: 2, borderColor: colors.temp },
  content: { padding: 24, gap: 12 },
});
