/** Settings of this installation, or of a member on this device only. */
export enum GlobalSettingKeys {
  /**
   * `generateKey` joins a value and a scope into the id of the stored row, such as
   * `previously-shown-onboarding-7` for member 7. A changed value would no longer find the rows
   * already stored, and two equal values would share one row.
   */
  PreviouslyShownOnboarding = 'previously-shown-onboarding',
  DisableBluetooth = 'disable-bluetooth',
  LastUsedLocale = 'last-used-locale',
  EverPromptedForAndroidLocationPermission = 'ever-prompted-for-location',
  EverPromptedForAndroidLocationPermissionNew = 'ever-prompted-for-location-fine',
  EverPromptedForAndroidBluetoothPermission = 'ever-prompted-for-bluetooth-fine',
  UniqueInstanceId = 'unique-instance-id',
  LastClickedToday = 'last-clicked-today',
  SignedInRider = 'signed-in-rider',
  CycleDataOwner = 'cycle-data-owner',
  TrackedDays = 'tracked-days',
  UnsentRideEdits = 'unsent-ride-edits',
  UnsentRidePairings = 'unsent-ride-pairings',
  RideDating = 'ride-dating',
  ServiceData = 'service-data',
  RowsOwedToService = 'rows-owed-to-service',
}
