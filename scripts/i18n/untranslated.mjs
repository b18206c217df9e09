// Lists the texts for which a language has no entry. Fails when the code asks for a text in a way that keeps it from
// being translated. Usage: node scripts/i18n/untranslated.mjs [locale] [--write]
// With "--write", each missing text gets an entry with its English words, which then wait for their translation.
// A null stands for a text that stays English.
import { writeFileSync } from 'node:fs';
import { fileURLToPath } from 'node:url';
import { parseArgs } from 'node:util';
import { runnerImport } from 'vite';

const load = async (file) =>
  (await runnerImport(fileURLToPath(new URL(file, import.meta.url)), { configFile: false })).module;
const { collectMessages } = await load('./collectMessages.ts');
const { englishOf, locales, pathOf, readEntries } = await load('./messageCatalogs.ts');

const { values, positionals } = parseArgs({ options: { write: { type: 'boolean' } }, allowPositionals: true });
const [asked] = positionals;
const { ids, problems } = collectMessages(fileURLToPath(new URL('../..', import.meta.url)));
for (const locale of locales.filter((name) => name !== 'en-US' && (!asked || name === asked))) {
  const texts = readEntries(locale);
  const missing = [...ids].filter(([id]) => !Object.hasOwn(texts, id));
  console.log(`${locale}: ${ids.size - missing.length} of ${ids.size} texts have an entry`);
  if (asked) for (const [id, places] of missing) console.log(`  ${JSON.stringify(id)}  ${places[0]}`);
  if (!values.write || missing.length === 0) continue;
  for (const [id] of missing) texts[id] = englishOf(id);
  const sorted = Object.fromEntries(Object.entries(texts).sort(([a], [b]) => (a < b ? -1 : 1)));
  writeFileSync(pathOf(locale), `${JSON.stringify(sorted, null, 2)}\n`);
}
for (const problem of problems) console.error(problem);
process.exitCode = problems.length > 0 ? 1 : 0;
