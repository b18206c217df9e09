/*
 * Builds the tree of categories and its plans from the indented text sources. Rhythms and sessions
 * are collected from all sources first, because the families refer to them by name. The tree is
 * then walked twice, once for ordinary riders and once for masters, and both walks push into the
 * same two arrays. Each family yields one plan for every pair of volume and part, with its weeks
 * made by readDays and shapeWeeks. A missing or unknown entry throws, so there is no partial
 * catalogue.
 */
import { CustomPlanDiscipline, CustomPlanPhase, CustomPlanVolume } from '@app/core/enumerations';
import { keyword, readSourceLines, type SourceLine, sourceError, value } from '../workouts/SourceLine';
import type { CatalogueCategory, CataloguePlan } from './CataloguePlan';
import { readDays, readSessionKinds, type SessionKind } from './readDays';
import { shapeWeeks, type WeekOutline, withEasierThursday } from './shapeWeeks';

export interface PlanCatalogue {
  readonly categories: CatalogueCategory[];
  readonly plans: CataloguePlan[];
}

/**
 * What a walk through the tree needs. Its arrays are those of the catalogue that readPlans
 * returns, since the spread there copies only the references.
 */
interface Reading extends PlanCatalogue {
  readonly rhythms: ReadonlyMap<string, readonly WeekOutline[]>;
  readonly sessions: ReadonlyMap<string, SessionKind>;
  readonly isMasters: boolean;
}

/**
 * This order decides the sortOrder of the plans in a family.
 */
const VOLUMES = [CustomPlanVolume.Low, CustomPlanVolume.Mid, CustomPlanVolume.High];
/** What the masters version adds to an id. */
const MASTERS = { category: 100, plan: 5 };

const all = (lines: readonly SourceLine[], name: string) => lines.filter((line) => keyword(line) === name);

/**
 * If a keyword occurs more than once, the first line counts.
 */
function optional({ children }: SourceLine, name: string): string | null {
  const [line] = all(children, name);
  return line ? value(line) : null;
}

function required(line: SourceLine, name: string): string {
  const text = optional(line, name);
  if (text === null) throw sourceError(line, `no "${name}"`);
  return text;
}

/**
 * The entries of a numeric enum also hold the reverse pairs, such as "0" with "Low". Rejecting
 * strings keeps a number in the source from passing as a name, while a member whose value is 0 is
 * still found.
 */
function named<Value>(line: SourceLine, values: Iterable<readonly [string, Value | string]>, name: string): Value {
  const found = new Map(values).get(name);
  if (found === undefined || typeof found === 'string') throw sourceError(line, `nothing is called ${name}`);
  return found;
}

/** Reads the sources, given as text by file name. Rhythms and sessions of one file may be used in all. */
export function readPlans(sources: Readonly<Record<string, string>>): PlanCatalogue {
  const lines = Object.entries(sources).flatMap(([file, source]) => readSourceLines(source, file));
  const rhythms = new Map(all(lines, 'rhythm').map((line) => [value(line), line.children.map(readOutline)]));
  const sessions = readSessionKinds(all(lines, 'session'));
  const catalogue: PlanCatalogue = { categories: [], plans: [] };
  for (const isMasters of [false, true]) readCategories(lines, null, { ...catalogue, rhythms, sessions, isMasters });
  return catalogue;
}

function readOutline(line: SourceLine): WeekOutline {
  const kind = keyword(line);
  if (kind !== 'load' && kind !== 'recovery' && kind !== 'taper') throw sourceError(line, 'no such kind of week');
  return { kind, tips: value(line) };
}

function readCategories(lines: readonly SourceLine[], parentId: number | null, reading: Reading): void {
  const { isMasters } = reading;
  all(lines, 'category').forEach((line, position) => {
    // Leaves out everything below this category too. The position still counts, so the sortOrder
    // of masters categories can have gaps.
    if (isMasters && optional(line, 'masters') === 'none') return;
    const [, number, name] = /^(\d+) (.+)$/.exec(value(line)) ?? [];
    if (!name) throw sourceError(line, 'expected "id name"');
    // Category 12 becomes 112 for masters. The shifted id is also handed down as parentId, so the
    // masters tree refers only to itself.
    const id = Number(number) + (isMasters ? MASTERS.category : 0);
    const plans = all(line.children, 'plan').length > 0 ? readFamily(line, { id, name }, reading) : [];
    reading.plans.push(...plans);
    // The volumes share their outlines, so the duration counts the weeks of one volume: two parts
    // of six weeks make 12, not 36. A category without plans of its own has 0.
    reading.categories.push({
      id,
      parentId,
      sortOrder: position + 1,
      name,
      description: required(line, 'about'),
      forRidersWho: optional(line, 'for'),
      duration: plans.filter(({ volume }) => volume === CustomPlanVolume.Low).flatMap(({ weeks }) => weeks).length,
      isMasters,
    });
    readCategories(line.children, id, reading);
  });
}

function readFamily(family: SourceLine, category: { id: number; name: string }, reading: Reading): CataloguePlan[] {
  const { isMasters } = reading;
  const parts = all(family.children, 'plan');
  const masters = optional(family, 'masters');
  // Masters follow the rhythm that "masters" names, or else the ordinary one. "none" cannot get
  // here in their walk, as readCategories has already skipped the family.
  const outlines = named(family, reading.rhythms, (isMasters && masters) || required(family, 'weeks'));
  const disciplines = all(family.children, 'serves')
    .flatMap((line) => value(line).split(' '))
    .map((name) => named(family, Object.entries(CustomPlanDiscipline), name));
  const plans = VOLUMES.flatMap((volume) =>
    parts.map((part, position) => {
      const [number, phase = ''] = value(part).split(' ');
      // Number 40 gives 40, 41 and 42 for the volumes, and 45, 46 and 47 for masters. Numbers in
      // the source have to lie far enough apart to keep these free.
      const id = Number(number) + volume + (isMasters ? MASTERS.plan : 0);
      const shortName = `${CustomPlanVolume[volume]} Volume${parts.length > 1 ? ` ${'I'.repeat(position + 1)}` : ''}`;
      // Every other line has to be a day, so a misspelt keyword throws in readDays.
      const days = part.children.filter((line) => keyword(line) !== 'about');
      const written = readDays(days, volume, reading.sessions);
      // Thursday is eased only if the family names no rhythm for masters; otherwise the week stays
      // as written.
      const week = isMasters && !masters ? withEasierThursday(written) : written;
      // mastersEquivalentId is null for a masters plan and for one without a masters version.
      // planOptionsOf relies on this to find what suits masters.
      return {
        id,
        name: `${isMasters ? 'Masters ' : ''}${category.name} - ${shortName}`,
        shortName,
        description: required(part, 'about'),
        categoryId: category.id,
        phase: named(part, Object.entries(CustomPlanPhase), phase),
        volume,
        disciplines,
        isMasters,
        isPolarized: category.name.includes('Polarized'),
        isTriathlon: written.sessions.length > 0,
        mastersEquivalentId: isMasters || masters === 'none' ? null : id + MASTERS.plan,
        weeks: shapeWeeks(id, week, outlines),
      };
    }),
  );
  // Numbered only now, because the position has to run through all volumes and parts of the
  // family.
  return plans.map((plan, position) => ({ ...plan, sortOrder: position + 1 }));
}
