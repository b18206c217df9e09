import { AnnotationTypes, SurveyOptionKind as Answer } from '@app/core/enumerations';
import { addDays, dayOf, localTime, type Rider } from '../../calendar/days';
import { surveyOptions } from '../../catalogue/surveyOptions';
import { activitiesOf } from '../../tables/Activity';
import { knownSince } from '../../tables/arrivals';
import { answerKnownSince, surveyResponsesOf } from '../../tables/Survey';
import { timeOffSince } from '../planEvents';

/** For this many days after giving up a ride because of an illness or an injury, a rider should take it easy. */
const DAYS_AFTER_RIDE = 3;
const ANSWERS = [Answer.Sick, Answer.Injured];
const ANNOTATIONS = [AnnotationTypes.Sickness, AnnotationTypes.Injury];

/** The rides that illness or an injury spoilt: the last day on which each still counts, and when the rider told. */
export function spoiltRides(rider: Rider) {
  return surveyResponsesOf(rider)
    .all()
    .filter(({ surveyOptionId }) => ANSWERS.some((answer) => answer === surveyOptions.get(surveyOptionId)?.kind))
    .flatMap(({ id }) => {
      const ride = activitiesOf(rider).get(id);
      if (!ride) return [];
      const day = dayOf(localTime(rider, ride.dateTime));
      const told = knownSince(rider, id, answerKnownSince(rider, id));
      return { day, until: addDays(day, DAYS_AFTER_RIDE), told };
    });
}

export function isUnwell(rider: Rider, day: string): boolean {
  return (
    timeOffSince(rider, day).some(({ typeId, startDate }) => ANNOTATIONS.includes(typeId) && startDate <= day) ||
    spoiltRides(rider).some((ride) => ride.day <= day && day <= ride.until)
  );
}
