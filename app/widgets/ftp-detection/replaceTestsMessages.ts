import { tStr } from '@app/core/translation/tStr';

/** The question that comes after a detection, and when automatic detection is switched on in the settings. */
export const getReplaceTestsMessages = () => ({
  title: tStr('Replace Ramp Tests With Workouts?'),
  subTitle: tStr(
    "Kestrel Detection will automatically let you know when it's time to update your FTP. We recommend replacing Ramp Tests in your plan with personalized workouts. You can change this any time in your plan settings.",
  ),
  noThanksText: tStr('No, Keep Tests'),
  gotItText: tStr('Yes, Replace Tests'),
});
