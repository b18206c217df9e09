import { PickerField } from '@app/components/picker/PickerField';
import { BodyText } from '@app/components/text/BodyText';
import { useContainer } from '@app/core/container/useContainer';
import { IDateServiceType } from '@app/core/translation/DateService';
import { tStr } from '@app/core/translation/tStr';
import type { BirthDate } from '@app/domain/member/biometricRules';
import { observer } from 'mobx-react-lite';
import { StyleSheet, View } from 'react-native';

const numbered = (value: number) => ({ value, label: String(value) });
const DAYS = Array.from({ length: 31 }, (_, index) => numbered(index + 1));

export const BirthDateField = observer(function BirthDateField(props: {
  readonly value: BirthDate;
  readonly onChange: (value: BirthDate) => void;
}) {
  const { value, onChange } = props;
  const dates = useContainer(IDateServiceType);
  const parts = [
    {
      part: 'month',
      title: tStr('Select Month'),
      label: tStr('Month'),
      options: dates.getMonths(true).map((label, month) => ({ value: month, label })),
    },
    { part: 'day', title: tStr('Select Day'), label: tStr('Day'), options: DAYS },
    {
      part: 'year',
      title: tStr('Select Year'),
      label: tStr('Year'),
      options: dates.getYears().toReversed().map(numbered),
    },
  ] as const;
  return (
    <View role="group" aria-label={tStr('Date of Birth')}>
      <BodyText level="small" weight="semibold" text={tStr('Date of Birth')} />
      <View style={styles.parts}>
        {parts.map(({ part, ...field }) => (
          <View key={part} style={styles.part}>
            <PickerField
              {...field}
              alwaysOnTop
              testID={`birth-${part}`}
              value={value[part]}
              onChange={(picked) => onChange({ ...value, [part]: picked })}
            />
          </View>
        ))}
      </View>
    </View>
  );
});

const styles = StyleSheet.create({
  parts: { flexDirection: 'row', gap: 8, marginTop: 8 },
  part: { flex: 1 },
});
