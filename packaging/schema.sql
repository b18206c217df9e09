-- The local database as the first version of the application had it. The build runs every migration over it and
-- packages the result, so what a later version needs is added by a migration, never here.

CREATE TABLE Member (
  id integer NOT NULL PRIMARY KEY,
  avatarFileId varchar,
  avatarUrl varchar,
  email varchar NOT NULL,
  firstName varchar,
  ftp integer NOT NULL,
  intervalBeepVolume float,
  isCadenceTriggeringPermitted integer NOT NULL,
  isMetric integer NOT NULL,
  isPrivate integer NOT NULL,
  isSoundMuted integer NOT NULL,
  isWorkoutTextSoundMuted integer NOT NULL,
  isWorkoutTextHidden integer NOT NULL,
  lastName varchar,
  powerSmoothingPeriod integer,
  trainingTypeId integer,
  trainerId integer,
  updated bigint,
  username varchar NOT NULL,
  showSpeedwattPanel integer NOT NULL,
  weightKg float,
  wheelCircumference integer,
  selectedWorkoutTab varchar,
  skipAntHelp integer NOT NULL,
  roles varchar,
  timeZoneInfoSerializedString varchar,
  ftpUpdated bigint,
  weightUpdated bigint,
  tzdbIdentifier varchar,
  dateOfBirth bigint,
  referralCount integer NOT NULL,
  memberSettings text,
  lastAppContact bigint
);

CREATE TABLE GlobalSetting (
  id varchar NOT NULL PRIMARY KEY,
  value varchar
);

CREATE TABLE DynamicContent (
  id integer NOT NULL PRIMARY KEY,
  content text,
  updated bigint
);

CREATE TABLE PlanCategory (
  id integer NOT NULL PRIMARY KEY,
  name varchar,
  shortName varchar,
  description varchar,
  forRidersWho varchar,
  color varchar,
  enduranceZone float,
  sustainedPowerZone float,
  thresholdZone float,
  vO2MaxZone float,
  highPowerZone float,
  burstPowerZone float,
  duration integer,
  parentId integer,
  sortOrder float,
  updated bigint
);

CREATE TABLE Plan (
  id integer NOT NULL PRIMARY KEY,
  categoryId integer,
  description varchar,
  name varchar,
  shortName varchar,
  color varchar,
  sortOrder float,
  updated bigint,
  isTriathlonPlan integer,
  weeks text,
  workouts text,
  planActivities text
);

-- Misspelt and without a key: a migration mends both.
CREATE TABLE Trainer (
  id integer NOT NULL,
  type integer,
  parentId integer,
  name varchar,
  coefficentA float,
  coefficentB float,
  coefficentC float,
  coefficentD float,
  description varchar,
  updated bigint,
  sortOrder float
);

CREATE TABLE DeviceDetail (
  id integer NOT NULL PRIMARY KEY,
  advertisingData varchar,
  antManufacturerId integer,
  antModelId integer,
  bestPracticesId integer,
  name varchar,
  pairingHelpId integer,
  sensorType integer,
  supportsAnt integer,
  supportsBluetooth integer,
  updated bigint
);

CREATE TABLE MemberWorkout (
  id integer NOT NULL PRIMARY KEY,
  memberId integer,
  workoutId integer,
  isFavorite integer
);

CREATE TABLE Team (
  id integer NOT NULL PRIMARY KEY,
  description varchar,
  isPrivate integer,
  name varchar,
  updated bigint,
  workoutIds text
);

CREATE TABLE TeamMember (
  id integer NOT NULL PRIMARY KEY,
  memberId integer,
  teamId integer
);

CREATE TABLE PlannedActivity (
  id varchar NOT NULL PRIMARY KEY,
  actualDistance float,
  actualDuration integer,
  actualNotes varchar,
  actualStressEstimateType integer,
  actualStressEstimateValue float,
  created bigint,
  creatorId integer,
  date bigint,
  distance float,
  duration integer,
  isManualComplete integer,
  memberId integer,
  name varchar,
  notes varchar,
  plannedActivityGroupId varchar(36),
  racePriority integer,
  stressEstimateType integer,
  stressEstimateValue float,
  timeOfDay integer,
  type integer,
  updated bigint,
  workoutId integer,
  workoutRecordId varchar,
  originalWorkoutId integer
);

CREATE TABLE Annotation (
  id varchar NOT NULL PRIMARY KEY,
  created bigint,
  updated bigint,
  date bigint,
  timeOfDay integer,
  duration integer,
  memberId integer,
  plannedActivityGroupId varchar(36),
  text varchar,
  title varchar
);

CREATE TABLE CalendarRecurrence (
  id varchar NOT NULL PRIMARY KEY,
  created bigint,
  creatorId integer,
  dataTemplate text,
  endDate bigint,
  excludedIndices text,
  memberId integer,
  modifierId integer,
  occurrences integer,
  recurEvery integer,
  recurType integer,
  startDate bigint,
  templateType integer,
  updated bigint,
  weekDays integer
);

CREATE TABLE CachedDevice (
  id varchar NOT NULL PRIMARY KEY,
  sensorType integer,
  antManufacturerId integer,
  antModelId integer
);

CREATE TABLE AntManufacturer (
  id integer NOT NULL PRIMARY KEY,
  name varchar
);
