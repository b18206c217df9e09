import { databaseAfter, insert, rowsOf } from '@testing/databases';
import { expect, test } from 'vitest';
import { FileSystem } from '../files/FileSystem';
import { FixCoursePoints } from './FixCoursePoints';

/**
 * File 1 has text before the section and Windows line ends. There is no file 3. Files 4 and 5 are
 * usable, so an unchanged row there shows that the query left it out.
 */
const files: Record<string, string> = {
  'Workouts/1.txt': 'HEADER\r\n[COURSE DATA]\r\n0.00\t50\r\n5.00\t75\r\n9.9917\t50\r\n[END COURSE DATA]\r\n',
  'Workouts/2.txt': 'no course here',
  'Workouts/4.txt': '[COURSE DATA]\n0\t50\n[END COURSE DATA]',
  'Workouts/5.txt': '[COURSE DATA]\n0\t50\n[END COURSE DATA]',
};

test('catalogue workouts without course points get those of their files', async () => {
  const fileSystem = {
    exists: async (path: string) => path in files,
    readRaw: async (path: string) => new TextEncoder().encode(files[path]),
  } as unknown as FileSystem;
  const encryption = {
    decryptBuffer: async (bytes: Uint8Array) => bytes,
    encryptBuffer: async (bytes: Uint8Array) => bytes,
    encryptFile: async () => {},
    decryptFile: async () => {},
  };
  const connection = await databaseAfter('DropWorkoutZoneColumns', (database) =>
    insert(
      database,
      'Workout',
      ...[1, 2, 3].map((id) => ({ id, memberId: 1, coursePoints: '' })),
      { id: 4, memberId: 7, coursePoints: '' },
      { id: 5, memberId: 1, coursePoints: '0,1' },
    ),
  );
  await new FixCoursePoints(
    () => encryption,
    () => fileSystem,
  ).up(connection);
  const workouts = await rowsOf(connection, 'SELECT coursePoints FROM Workout ORDER BY id');
  // Minutes become whole seconds: 5.00 gives 300, and 9.9917 gives 599.502, rounded to 600.
  expect(workouts.map(({ coursePoints }) => coursePoints)).toEqual(['0,50;300,75;600,50', '', '', '', '0,1']);
});
