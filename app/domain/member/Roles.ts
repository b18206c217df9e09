/** The roles that the application knows of. A member may hold others: what the web service names is kept. */
export enum Roles {
  Admin = 'Admin',
  A11yFeatures = 'A11yFeatures',
  AllActivityTypes = 'AllActivityTypes',
  Intensity = 'Intensity',
  WorkoutFailures = 'WorkoutFailures',
  Employee = 'Employee',
  Blueprint = 'Blueprint',
  RideSync = 'RideSync',
  GroupRide = 'GroupRide',
  OnboardingNew = 'OnboardingNew',
  MCT = 'MCT',
  InAppOnboardingFlow = 'InAppOnboardingFlow',
  ProgressionTags = 'ProgressionTags',
  WorkoutText = 'WorkoutText',
  SimulatedDevices = 'SimulatedDevices',
  RadarStaging = 'RadarStaging',
  Running = 'Running',
  AutomatedTestAgent = 'AutomatedTestAgent',
  RidegradesV2 = 'RidegradesV2',
  RidegradesV2EarlyAccess = 'RidegradesV2EarlyAccess',
  KestrelManual = 'KestrelManual',
  KestrelAuto = 'KestrelAuto',
  KestrelLogicBypass = 'KestrelLogicBypass',
  MotivationSurvey = 'MotivationSurvey',
  BPOpenRide = 'BPOpenRide',
  AppAllActivityTypes = 'AppAllActivityTypes',
}

/** Members with one of these may use test devices, and complete workouts with simulated readings. */
export const SIMULATING_ROLES: readonly Roles[] = [Roles.SimulatedDevices, Roles.Admin];
