/*
 * Draws the FTP and the power-to-weight ratio side by side for the member that MemberService holds
 * at present. The screen hands in the date since which the FTP holds, and fitnessMetricsOf gives
 * the numbers. FitnessFigures decides what each value and remark says, and Figure only lays them
 * out.
 */
import { BodyText } from '@app/components/text/BodyText';
import { CapsLabel } from '@app/components/text/CapsLabel';
import { Heading } from '@app/components/text/Heading';
import { colors } from '@app/components/theme/colors';
import { MAX_TEXT_SCALING_FACTOR_SMALL } from '@app/components/theme/layoutConstants';
import { FormattedNumber } from '@app/components/translation/FormattedNumber';
import { useDateFormatter } from '@app/components/translation/useDateFormatter';
import { useContainer } from '@app/core/container/useContainer';
import type { DateTime } from '@app/core/dates/DateTime';
import { tStr } from '@app/core/translation/tStr';
import { fitnessMetricsOf } from '@app/domain/member/fitnessMetrics';
import { MemberService } from '@app/domain/member/MemberService';
import { observer } from 'mobx-react-lite';
import type { ReactNode } from 'react';
import { StyleSheet, View } from 'react-native';
import { Section, Surface } from '../homeBlocks';

/**
 * Both bounds are 2, so that in English a ratio of 3.5 reads 3.50 and one of 3.456 reads 3.46.
 */
const TWO_DECIMALS = { minimumFractionDigits: 2, maximumFractionDigits: 2 };
/**
 * Without a lower bound a weight of 70 stays 70, while 70.26 becomes 70.3.
 */
const ONE_DECIMAL = { maximumFractionDigits: 1 };

/** The member's FTP, in watts and in watts per kilogram. */
export const FitnessFigures = observer(function FitnessFigures({ ftpSince }: { readonly ftpSince: DateTime | null }) {
  const member = useContainer(MemberService).current;
  const dates = useDateFormatter();
  // The hooks stand above this return, because React needs the same hooks in each render, with or
  // without a member.
  if (!member) return null;
  // A missing or zero value is falsy and shows as a dash. The weight is turned into a boolean
  // first, since React would draw a bare 0 as text but draws nothing for false.
  const { ftp, wattsPerKg, weight } = fitnessMetricsOf(member);
  // A null date passes through as null, and the remark under the FTP then stays empty.
  const since = ftpSince && dates.withLocaleAndTz(ftpSince, 'll');
  return (
    <Section title={tStr('Fitness')}>
      <Surface style={styles.figures}>
        <Figure
          label={tStr('FTP')}
          unit="W"
          remark={since && tStr({ id: 'Since {since}', values: { since } })}
          testID="careerFtp"
        >
          {ftp || '–'}
        </Figure>
        <View style={styles.line} />
        <Figure
          label={tStr('Power to Weight')}
          unit="W/kg"
          remark={
            !!weight && (
              <>
                <FormattedNumber value={weight} format={ONE_DECIMAL} /> {member.isMetric ? tStr('kg') : tStr('lbs')}
              </>
            )
          }
          testID="careerWattsPerKg"
        >
          {wattsPerKg ? <FormattedNumber value={wattsPerKg} format={TWO_DECIMALS} /> : '–'}
        </Figure>
      </Surface>
    </Section>
  );
});

interface FigureProps {
  readonly label: string;
  readonly unit: string;
  /**
   * The line for the remark is drawn even when this is null or false.
   */
  readonly remark: ReactNode;
  readonly testID: string;
  readonly children: ReactNode;
}

function Figure({ label, unit, remark, testID, children }: FigureProps) {
  return (
    <View style={styles.figure}>
      <CapsLabel color="grey9" text={label} />
      <View style={styles.value}>
        <Heading
          level="1"
          role="none"
          color="white"
          maxFontSizeMultiplier={MAX_TEXT_SCALING_FACTOR_SMALL}
          testID={testID}
        >
          {children}
        </Heading>
        <BodyText level="small" weight="semibold" color="grey9" text={unit} />
      </View>
      <BodyText level="micro" color="grey9">
        {remark}
      </BodyText>
    </View>
  );
}

const styles = StyleSheet.create({
  figures: { flexDirection: 'row', gap: 16 },
  figure: { flex: 1 },
  value: { flexDirection: 'row', flexWrap: 'wrap', alignItems: 'baseline', columnGap: 6 },
  line: { width: 1, backgroundColor: colors.grey5 },
});
