import { type Step, schemaMigration } from './schemaMigration';
import { addColumns, createTable } from './steps';

export const AddMemberSettingTable = schemaMigration(
  'AddMemberSettingTable',
  1588349109269,
  createTable(
    'MemberSetting',
    `id TEXT NOT NULL
     isSynchronized INTEGER NOT NULL DEFAULT 0
     memberId INTEGER NOT NULL
     updated BIGINT
     value TEXT
     PRIMARY KEY (id, memberId)`,
  ),
);

const quoted = (texts: string[]) => texts.map((text) => `'${text}'`).join(', ');

/** If this migration runs late, a setting that the rider has changed in the meantime is newer and is kept. */
const unlessSetSince = 'ON CONFLICT DO NOTHING';

/** Moves settings out of the JSON object that each member's row holds, into rows of their own. */
const moveSettings = (parent: string, keys: string[], prefix: string, moved: string[]): Step => [
  `INSERT INTO MemberSetting (id, memberId, value, updated)
   SELECT '${prefix}' || setting.key, Member.id, nullif(memberSettings, '') -> setting.fullkey, updated
   FROM Member, json_each(nullif(memberSettings, ''), '${parent}') AS setting
   WHERE setting.key IN (${quoted(keys)}) AND setting.type <> 'null' ${unlessSetSince}`,
  `UPDATE Member
   SET memberSettings = json_remove(coalesce(nullif(memberSettings, ''), '{}'), ${quoted(moved)})`,
];

const avSettings = [
  'audioInputId',
  'audioInputVolume',
  'audioOutputId',
  'audioOutputVolume',
  'noiseGateEnabled',
  'noiseGateThreshold',
  'showAudioSensitivity',
  'videoInputId',
];

export const MigrateAvSettings = schemaMigration(
  'MigrateAvSettings',
  1590679016722,
  moveSettings(
    '$',
    avSettings,
    '',
    avSettings.map((key) => `$.${key}`),
  ),
);

export const MigrateWorkoutPlayerUISettings = schemaMigration(
  'MigrateWorkoutPlayerUISettings',
  1593430847653,
  moveSettings('$.workoutPlayerUI', ['default', 'minimal', 'group'], 'workoutPlayerUI.', ['$.workoutPlayerUI']),
);

// The id of the old row ends with the member's id.
export const MoveShowWelcomeToMemberSettings = schemaMigration('MoveShowWelcomeToMemberSettings', 1642119162989, [
  `INSERT INTO MemberSetting (id, isSynchronized, memberId, updated, value)
   SELECT 'previouslyShownWelcome', 1, substr(id, 26, 10), (strftime('%s', 'now') + 62135596800) * 10000000, 'true'
   FROM GlobalSetting WHERE id LIKE 'previously-shown-welcome-%' ${unlessSetSince}`,
  `DELETE FROM GlobalSetting WHERE id LIKE 'previously-shown-welcome-%'`,
]);

export const GlobalSettingUpdatedColumn = schemaMigration(
  'GlobalSettingUpdatedColumn',
  1686765132540,
  addColumns('GlobalSetting', 'Updated BIGINT NOT NULL DEFAULT 638222976000000000'),
);
