import { useContainer } from '@app/core/container/useContainer';
import { devMessageService } from '@app/core/messages/devMessageService';
import { InAppReview } from '@platform/review/InAppReview';
import { useEffect } from 'react';
import { InAppReviewService } from './InAppReviewService';

/** Passes requests for a review on to the platform for as long as the calling screen is shown. */
export function useForwardReviewRequest(): void {
  const reviews = useContainer(InAppReviewService);
  useEffect(() => reviews.addReviewListener(forward), [reviews]);
}

function forward(): void {
  void devMessageService.add({ title: 'In-App Review Service Listener', text: 'Will request review from platform' });
  InAppReview.requestReview();
}
