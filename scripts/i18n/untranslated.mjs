// Lists the texts for which a language has no entry. Fails when the code asks for a text in a way that keeps it
// from being translated. Usage: node scripts/i18n/untranslated.mjs [locale]
import { fileURLToPath } from 'node:url';
import { runnerImport } from 'vite';

const load = async (file) =>
  (await runnerImport(fileURLToPath(new URL(file, import.meta.url)), { configFile: false })).module;
const { collectMessages } = await load('./collectMessages.ts');
const { locales, readTexts } = await load('./messageCatalogs.ts');

const { ids, problems } = collectMessages(fileURLToPath(new URL('../..', import.meta.url)));
const asked = process.argv[2];
for (const locale of locales.filter((name) => name !== 'en-US' && (!asked || name === asked))) {
  const texts = readTexts(locale);
  const missing = [...ids].filter(([id]) => !Object.hasOwn(texts, id));
  console.log(`${locale}: ${ids.size - missing.length} of ${ids.size} texts have an entry`);
  if (asked) for (const [id, places] of missing) console.log(`  ${JSON.stringify(id)}  ${places[0]}`);
}
for (const problem of problems) console.error(problem);
process.exitCode = problems.length > 0 ? 1 : 0;
