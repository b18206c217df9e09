/*
 * Fills the slots for plan adaptation with their views. Each slot receives an async loader, so
 * calling the function imports none of the views; a module is fetched when its loader runs.
 */
import {
  AdaptActivityDetails,
  AdaptationPendingImageOverlay,
  AdaptError,
  AdaptOverview,
  AdaptPendingNotification,
  KeepDeleteImageOverlay,
} from '@app/slots/plans';

/** The notice of an adaptation, its preview, and its marks on the calendar's cards. */
export function bindAdaptationSlots(): void {
  // Shared by the two overlays, which are exports of one module. Being a function, it starts no
  // import until a loader calls it.
  const overlays = () => import('@app/views/adaptation/imageOverlays');
  AdaptationPendingImageOverlay.bindTo(async () => (await overlays()).AdaptationPendingImageOverlay);
  KeepDeleteImageOverlay.bindTo(async () => (await overlays()).KeepDeleteImageOverlay);
  AdaptPendingNotification.bindTo(
    async () => (await import('@app/views/adaptation/AdaptPendingNotification')).AdaptPendingNotification,
  );
  AdaptOverview.bindTo(async () => (await import('@app/views/adaptation/AdaptOverview')).AdaptOverview);
  AdaptError.bindTo(async () => (await import('@app/views/adaptation/AdaptError')).AdaptError);
  AdaptActivityDetails.bindTo(
    async () => (await import('@app/views/adaptation/AdaptActivityDetails')).AdaptActivityDetails,
  );
}
