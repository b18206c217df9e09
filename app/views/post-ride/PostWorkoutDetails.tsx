import { useContainer } from '@app/core/container/useContainer';
import { TaggedLogger } from '@app/core/logging/TaggedLogger';
import { InAppReviewService } from '@app/domain/reviews/InAppReviewService';
import type { PostWorkoutDetailsProps } from '@app/slots/afterRide';
import { CalendarCompletedWorkoutDetails } from '@app/slots/rides';
import { useEffect } from 'react';

/** The details of a ride that has just ended. Closing them is the moment to ask for a review. */
export function PostWorkoutDetails(props: PostWorkoutDetailsProps) {
  const { workoutRecord } = props;
  const reviews = useContainer(InAppReviewService);
  const logger = useContainer(TaggedLogger);
  useEffect(() => {
    const log = (failure: unknown) => logger.log('No review was requested:', failure);
    reviews.report({ type: 'ride-completed', payload: { workoutRecord } }).catch(log);
    return () => void reviews.requestReview().catch(log);
  }, [logger, reviews, workoutRecord]);
  return <CalendarCompletedWorkoutDetails {...props} />;
}
