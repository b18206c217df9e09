/*
 * Defines the migrations for annotations, for the types and colours that their `typeId` and
 * `colorId` point to, and for the translations of both. The type and colour tables come first as
 * plain lookups, then Annotation is rebuilt to refer to them. Where existing annotations should be
 * fetched again, a step deletes them or sets their `updated` back.
 */
import { schemaMigration } from './schemaMigration';
import { createTable, dropTable, inTurn, rebuildTable } from './steps';

// Synchronisation then fetches every annotation again.
export const AnnotationResync = schemaMigration('AnnotationResync', 1579288610803, inTurn('DELETE FROM Annotation'));

export const AddAnnotationTypeTable = schemaMigration(
  'AddAnnotationTypeTable',
  1620934982001,
  createTable(
    'AnnotationType',
    `id INTEGER NOT NULL PRIMARY KEY
     name VARCHAR
     updated BIGINT`,
  ),
);

/**
 * The next but one migration drops this table again. Creating it only in turn keeps a late run
 * from bringing it back.
 */
export const AddAnnotationTypeAttributeTable = schemaMigration(
  'AddAnnotationTypeAttributeTable',
  1621268160543,
  inTurn(
    createTable(
      'AnnotationTypeAttribute',
      `id INTEGER NOT NULL PRIMARY KEY
       annotationTypeId INTEGER
       category INTEGER
       value VARCHAR
       display VARCHAR
       updated BIGINT`,
    ),
  ),
);

// Every annotation so far is a note, of the notes' first colour.
export const Annotation_Add_Type_And_Color_Id = schemaMigration('Annotation_Add_Type_And_Color_Id', 1621277075712, [
  rebuildTable(
    'Annotation',
    `id varchar NOT NULL PRIMARY KEY
       created bigint
       updated bigint NOT NULL
       date bigint
       timeOfDay integer
       duration integer
       memberId integer NOT NULL
       plannedActivityGroupId varchar(36)
       text varchar
       title varchar
       data varchar
       typeId integer NOT NULL
       colorId integer`,
    { from: { typeId: '1', colorId: '1' } },
  ),
  'UPDATE Annotation SET updated = updated - 1000',
]);

/**
 * Colours get a table of their own with one hex value each for dark and light, and the general
 * attribute table goes without its rows being carried over.
 */
export const AddAnnotationColorTableDropAnnotationTypeAttribute = schemaMigration(
  'AddAnnotationColorTableDropAnnotationTypeAttribute',
  1622821066647,
  [
    createTable(
      'AnnotationColor',
      `id INTEGER NOT NULL PRIMARY KEY
       annotationTypeId INTEGER
       darkHex VARCHAR
       lightHex VARCHAR
       display VARCHAR
       updated BIGINT`,
    ),
    dropTable('AnnotationTypeAttribute'),
  ],
);

/**
 * The key spans both columns, so an id can occur once per locale, and a second row for the same
 * pair is refused.
 */
export const AddAnnotationTypeTranslation = schemaMigration('AddAnnotationTypeTranslation', 1622827618308, [
  createTable(
    'AnnotationType_Translation',
    `locale TEXT NOT NULL
     id INTEGER NOT NULL
     name TEXT
     updated BIGINT NOT NULL
     PRIMARY KEY (locale, id)`,
  ),
  createTable(
    'AnnotationColor_Translation',
    `locale TEXT NOT NULL
     id INTEGER NOT NULL
     display TEXT
     updated BIGINT NOT NULL
     PRIMARY KEY (locale, id)`,
  ),
]);

// An empty text is no JSON and would fail to be read.
export const CleanUpAnnotationData = schemaMigration(
  'CleanUpAnnotationData',
  1625075044011,
  `UPDATE Annotation SET data = NULL WHERE data = ''`,
);
