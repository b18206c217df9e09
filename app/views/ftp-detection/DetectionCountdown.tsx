/*
 * Counts down to a moment in days, hours, minutes and seconds. The hook keeps the present time in
 * state and works out the remainder again on every render; the component turns a UTC timestamp
 * into a local midnight, passes it to the hook and lays out the four figures. The hook is exported
 * by itself for callers that need a figure without this layout.
 */
import { BodyText } from '@app/components/text/BodyText';
import { useSubscribeToLanguageChanges } from '@app/components/translation/useSubscribeToLanguageChanges';
import { useContainer } from '@app/core/container/useContainer';
import { presentTime } from '@app/core/dates/clock';
import { type DateTime, durationOf } from '@app/core/dates/DateTime';
import { tStr } from '@app/core/translation/tStr';
import { MemberService } from '@app/domain/member/MemberService';
import moment from 'moment';
import { useEffect, useState } from 'react';
import { StyleSheet, View } from 'react-native';
import { Note } from './detectionNotes';

/**
 * A function and not a constant, so the text is looked up when it is shown and not when the module
 * loads.
 */
export const getCountdownTooltip = () =>
  tStr(
    "If we detect a change in your FTP before this, we'll let you know. Otherwise, Rungmarks will guide your training between Kestrel Detections.",
  );

/** The time that is left until the target, kept up to date. It stops at zero. */
export function useCountdownM(target: DateTime) {
  const [now, setNow] = useState(presentTime);
  useEffect(() => {
    // The tick reads the clock again instead of taking off a second, so a late or skipped tick is
    // made good by the next one.
    const timer = setInterval(() => setNow(presentTime()), 1000);
    return () => clearInterval(timer);
  }, []);
  // Days are the floored total, while the other three are what is left over within a day: 9 days
  // and 9 hours give days 9 and hours 9, not 225.
  const left = durationOf(Math.max(0, target.diff(now)));
  return { days: Math.floor(left.asDays()), hours: left.hours(), minutes: left.minutes(), seconds: left.seconds() };
}

/** Counts down to the start of the member's day on which the next detection is possible. */
export function DetectionCountdown(props: { readonly nextKestrelAvailability: string; readonly tooltipText?: string }) {
  useSubscribeToLanguageChanges();
  const { timezoneId } = useContainer(MemberService);
  // The zone has to be set before startOf, or the midnight would be that of UTC. For a member in
  // UTC, noon on 20 March becomes 00:00 that day.
  const { days, hours, minutes, seconds } = useCountdownM(
    moment.utc(props.nextKestrelAvailability).tz(timezoneId).startOf('day'),
  );
  const parts = [
    { value: days, unit: days === 1 ? tStr('day') : tStr('days') },
    { value: hours, unit: tStr('hr') },
    { value: minutes, unit: tStr('min') },
    { value: seconds, unit: tStr('sec') },
  ];
  return (
    <View style={styles.countdown}>
      <Note text={tStr('New Kestrel Detection available in')} tooltipText={props.tooltipText} />
      <View role="timer" aria-live="off" style={styles.parts}>
        {parts.map(({ value, unit }) => (
          <BodyText key={unit} level="small">
            <BodyText
              level="large"
              weight="semibold"
              color="white"
              text={String(value).padStart(2, '0')}
              style={styles.figure}
            />{' '}
            {unit}
          </BodyText>
        ))}
      </View>
    </View>
  );
}

const styles = StyleSheet.create({
  countdown: { marginTop: 8, gap: 4 },
  parts: { flexDirection: 'row', flexWrap: 'wrap', justifyContent: 'center', columnGap: 16 },
  figure: { fontVariant: ['tabular-nums'] },
});
