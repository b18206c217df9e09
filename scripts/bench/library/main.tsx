/*
 * Measures the workout library with the application's own container, services and list component.
 * The functions on the window share one container and build on each other: the first opens the
 * database, signs in and fills the library, the next times the pages, and the last two show the
 * list and scroll it. A worker holds a bare engine that runs the same filling statements, so that
 * page times can be set against it.
 */
import { EndpointService } from '@app/api/environment/EndpointService';
import '@app/components/theme/theme.css';
import { Container } from '@app/core/container/Container';
import { ContainerProvider } from '@app/core/container/ContainerProvider';
import { OUTSIDE_WORKOUT_TYPE_ID } from '@app/core/training/workoutIds';
import { useViewModel } from '@app/core/view-models/useViewModel';
import { IDbConnectionType } from '@app/data/connection/IDbConnection';
import { sql, type Statement } from '@app/data/query/Statement';
import { workoutTable } from '@app/data/tables/workoutTables';
import { MemberService } from '@app/domain/member/MemberService';
import { LoginService } from '@app/domain/session/LoginService';
import { IMemberWorkoutServiceType } from '@app/domain/workouts/MemberWorkoutService';
import { IPartialWorkoutServiceType } from '@app/domain/workouts/PartialWorkoutService';
import { bindStorage } from '@app/shell/registrations/bindStorage';
import { configureContainer } from '@app/shell/registrations/configureContainer';
import { WorkoutsList } from '@app/views/workouts/list/WorkoutsList';
import { type LibraryQuery, workoutsCountSql, workoutSql } from '@app/views/workouts/query/libraryStatements';
import { NO_FILTERS } from '@app/views/workouts/query/workoutFilters';
import { WorkoutsListService } from '@app/views/workouts/query/WorkoutsListService';
import { WorkoutsViewModel } from '@app/views/workouts/WorkoutsViewModel';
import { loadPackagedFile } from '@platform/packaged-files/loadPackagedFile';
import { openStorage } from '@platform/storage/openStorage';
import { createRoot } from 'react-dom/client';
import { median } from '../median';
import { type FrameFigures, POINTS_A_FRAME, scrollFrames } from '../scrollFrames';

declare global {
  interface Window {
    fillLibrary(username: string, password: string): Promise<void>;
    /** The time that a page takes, in relation to the engine alone: the median over all pages. */
    timePages(): Promise<number>;
    showLibrary(): void;
    scrollThrough(): Promise<FrameFigures>;
  }
}

const WORKOUTS = 5000;
/**
 * Has to equal the batch size of the list service: 5,000 / 100 makes 50 batches, and
 * expectAllListed fails unless these list everything.
 */
const PAGE = 100;

const container = configureContainer(new Container());
const engine = new Worker(new URL('./engine.worker.ts', import.meta.url), { type: 'module' });

/**
 * Resolves with the milliseconds that the worker took. The handlers are replaced on each call, so
 * calls must not overlap.
 */
function timeInEngine(statements: readonly Statement[]): Promise<number> {
  return new Promise((resolve, reject) => {
    engine.onmessage = ({ data }: MessageEvent<number>) => resolve(data);
    engine.onerror = ({ message }) => reject(new Error(message));
    engine.postMessage(statements.map(({ text, params }) => ({ sql: text, params })));
  });
}

/**
 * Throws while nobody is signed in, so it is a function to call after the login and not a value
 * read at loading.
 */
const memberId = () => container.get(MemberService).current!.id;

window.fillLibrary = async (username, password) => {
  const storage = await openStorage();
  const seed = () => loadPackagedFile('www/container.sqlite');
  bindStorage(container, storage, await storage.openDatabase('/databases/bench.sqlite', seed));
  await container.get(EndpointService).init();
  await container.get(LoginService).login(username, password);

  const copied = workoutTable.columnsArray.map(({ columnName }) => columnName).filter((name) => name !== 'id');
  // Shaped as a statement without parameters, because column names have to stand in the SQL text
  // and cannot be bound.
  const columns = { text: copied.join(', '), params: [] };
  const firstId = 10_000_000;
  // The recursion yields 0 to 99, so each matching workout is offered 100 times and 50 of them are
  // enough to reach the limit. The copies get the ids 10,000,001 to 10,005,000, which the last
  // statement picks out by its comparison to link them to the member.
  const statements = [
    sql`WITH RECURSIVE copy(number) AS (VALUES (0) UNION ALL SELECT number + 1 FROM copy WHERE number < 99)
      INSERT INTO Workout (id, ${columns}) SELECT ${firstId} + ROW_NUMBER() OVER (), ${columns}
      FROM copy CROSS JOIN Workout WHERE isActive = 1 AND type <> ${OUTSIDE_WORKOUT_TYPE_ID} LIMIT ${WORKOUTS}`,
    sql`DELETE FROM MemberWorkout`,
    sql`INSERT INTO MemberWorkout (memberId, workoutId) SELECT ${memberId()}, id FROM Workout WHERE id > ${firstId}`,
  ];
  for (const { text, params } of statements) await container.get(IDbConnectionType).executeStatement(text, params);
  // The worker's database needs the same workouts and links before its pages can be compared; the
  // time returned is not used.
  await timeInEngine(statements);
};

window.timePages = async () => {
  const list = container.get(WorkoutsListService);
  const summaries = container.get(IPartialWorkoutServiceType);
  const columns = summaries.queryBuilder.getColumns('workout');
  const query: LibraryQuery = {
    memberId: memberId(),
    shouldUseRidegradesV2: false,
    category: 'all',
    teamId: null,
    text: '',
    filters: NO_FILTERS,
  };
  const ratios: number[] = [];
  // The offset moves the engine's statements along, while the list service is given no position
  // and has to go on to the next batch by itself.
  for (let offset = 0; offset < WORKOUTS; offset += PAGE) {
    const bare = await timeInEngine([workoutsCountSql(query), workoutSql(query, columns, PAGE, offset)]);
    const start = performance.now();
    await list.getWorkoutsBatch();
    ratios.push((performance.now() - start) / bare);
  }
  expectAllListed();
  // The scrolling must find nothing cached.
  list.reset();
  summaries.unloadService();
  container.get(IMemberWorkoutServiceType).unloadService();
  return median(ratios);
};

const ignorePress = () => {};

function Library() {
  const { viewModel } = useViewModel(WorkoutsViewModel);
  return <WorkoutsList type="workouts" viewModel={viewModel} handleWorkoutPress={ignorePress} />;
}

window.showLibrary = () =>
  createRoot(document.getElementById('root')!).render(
    <ContainerProvider container={container}>{() => <Library />}</ContainerProvider>,
  );

window.scrollThrough = async () => {
  const list = container.get(WorkoutsListService);
  const view = document.querySelector('[data-testid=workoutsList]')!;
  // One point of tolerance, since scrollTop can be a fraction and the sum may stay just below the
  // full height.
  const isAtEnd = () => view.scrollTop + view.clientHeight >= view.scrollHeight - 1;
  // A failed load ends the scrolling too, which could otherwise wait for a list that never
  // completes; expectAllListed then reports a shortfall.
  const figures = await scrollFrames(
    view,
    POINTS_A_FRAME,
    () => !!list.failure || (list.isCurrentQueryFullyLoaded && isAtEnd()),
  );
  expectAllListed();
  return figures;
};

function expectAllListed(): void {
  const { length } = container.get(WorkoutsListService).pagedMemberWorkouts;
  if (length !== WORKOUTS) throw new Error(`${length} of ${WORKOUTS} workouts were listed`);
}
