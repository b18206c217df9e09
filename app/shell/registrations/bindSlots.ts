/**
 * Gives each slot the component of the feature that implements it, one line a slot:
 * `Details.bindTo(async () => (await import('@app/views/details/DetailsPanel')).DetailsPanel);`
 */
export function bindSlots(): void {}
