/*
 * Parses the sources below `app` and walks each syntax tree for texts that a rider may see.
 * `findMessages` yields texts and problems as it descends, handing down what it knows of the
 * enclosing function and component, and `collectMessages` sorts them into three results, each with
 * its place. The check works on syntax and names alone, without types, so renaming the translator,
 * its components or its hooks means changing the names here too.
 */
import { readdirSync, readFileSync } from 'node:fs';
import { parseSync } from 'vite';
import { compileMessage } from './compileMessage.ts';

export interface CollectedMessages {
  /** Each English text with the places that ask for it, as "app/views/Login.tsx:12". */
  readonly ids: ReadonlyMap<string, readonly string[]>;
  /** What keeps a text from being shown in the rider's language, with its place. */
  readonly problems: readonly string[];
  /** Each text that reaches a screen without the translator, with its places. */
  readonly bypassing: ReadonlyMap<string, readonly string[]>;
}

interface SyntaxNode {
  readonly type: string;
  readonly start: number;
  readonly [field: string]: any;
}

const SCREENS = /^app\/(views|widgets|components|shell|player\/prompts)\//;
const STAFF_TOOLS = /\/(gallery|admin|debug|simulated)\/|\/Admin\w+\.tsx$/;

/**
 * Finds the texts that are passed to `tStr`, `messageId` and the rich-text component `Trans`, and those that are shown
 * without them.
 */
export function collectMessages(root: string): CollectedMessages {
  const ids = new Map<string, string[]>();
  const bypassing = new Map<string, string[]>();
  const problems: string[] = [];
  for (const file of sourceFiles(root)) {
    const source = readFileSync(`${root}/${file}`, 'utf8');
    const isForRiders = SCREENS.test(file) && !STAFF_TOOLS.test(file);
    // Other files are parsed only if they mention the translator. Their untranslated texts are
    // dropped below.
    if (!isForRiders && !/\b(tStr|messageId)\b/.test(source)) continue;
    const program = parseSync(file, source).program as unknown as SyntaxNode;
    for (const { node, id, problem, bypasses } of findMessages(program, source)) {
      if (bypasses && !isForRiders) continue;
      // The number of pieces before the node is its line, counted from 1.
      const place = `${file}:${source.slice(0, node.start).split('\n').length}`;
      // A text that bypasses the translator is no message, so its braces are not checked. For the
      // others, a problem already found comes before a fault in the syntax.
      const fault = bypasses ? undefined : (problem ?? faultOf(id));
      const found = bypasses ? bypassing : ids;
      if (fault) problems.push(`${place}: ${fault}`);
      else found.set(id, [...(found.get(id) ?? []), place]);
    }
  }
  return { ids, problems, bypassing };
}

function sourceFiles(root: string): string[] {
  return readdirSync(`${root}/app`, { recursive: true, encoding: 'utf8' })
    .map((file) => `app/${file.replaceAll('\\', '/')}`)
    .filter((file) => /(?<!\.test|\.d)\.tsx?$/.test(file))
    .sort();
}

function faultOf(id: string): string | undefined {
  try {
    compileMessage(id);
    return undefined;
  } catch (failure) {
    return (failure as Error).message;
  }
}

interface FoundMessage {
  readonly node: SyntaxNode;
  readonly id: string;
  readonly problem?: string;
  readonly bypasses?: boolean;
}

interface Surroundings {
  readonly isInFunction: boolean;
  /** The enclosing component, if it does not render again when the language changes. */
  readonly unawareComponent?: string;
}

function* findMessages(
  node: SyntaxNode,
  source: string,
  around: Surroundings = { isInFunction: false },
): Generator<FoundMessage> {
  const request = requestedMessage(node);
  if (request) {
    // One request can yield its texts and a problem as well: `tStr('Title')` at module level still
    // needs a translation.
    yield* literalsOf(request).map((id) => ({ node, id }));
    // Only `tStr` is judged by where it stands. `messageId` and `Trans` merely need their text
    // written in place.
    const problem = problemWith(request, calleeOf(node) === 'tStr' ? around : undefined);
    if (problem) yield { node, id: '', problem };
  }
  if (calleeOf(node) === 'textOf') {
    const problem = problemAround(around);
    if (problem) yield { node, id: '', problem };
  }
  yield* shownTexts(node).map((id) => ({ node, id, bypasses: true }));
  const inside = surroundingsWithin(node, source, around);
  // Flattening takes in single children and lists of them alike. Null, positions and names have no
  // `type` that is a string, so they are passed over.
  for (const child of Object.values(node).flat()) {
    if (typeof child?.type === 'string') yield* findMessages(child, source, inside);
  }
}

function problemWith(request: SyntaxNode, around?: Surroundings): string | undefined {
  if (literalsOf(request).length === 0) return 'the text of a message must stand where it is asked for';
  return around && problemAround(around);
}

function problemAround({ isInFunction, unawareComponent }: Surroundings): string | undefined {
  if (!isInFunction) return 'a text translated while its module loads stays in the language of that moment';
  return (
    unawareComponent &&
    `${unawareComponent} keeps its old text when the language changes: call useSubscribeToLanguageChanges in it`
  );
}

function surroundingsWithin(node: SyntaxNode, source: string, around: Surroundings): Surroundings {
  // Starting afresh drops the name of an enclosing component, because `observer` renders its
  // content again.
  if (node.type === 'CallExpression' && node.callee.name === 'observer') return { isInFunction: true };
  // A class field counts as a function, since an instance field is set when an object is created
  // and not when the module loads.
  const isFunction = /Function|PropertyDefinition/.test(node.type);
  // An arrow function has no name of its own, so the name comes from the variable that holds it.
  const name: string = (node.type === 'FunctionDeclaration' || /Function/.test(node.init?.type)) && node.id?.name;
  const isComponent = /^[A-Z]/.test(name || '') && /<\w/.test(source.slice(node.start, node.end));
  // Searches the component's whole source, so a hook named in a nested function counts as well.
  const isAware = /\b(useSubscribeToLanguageChanges|useDateFormatter)\b/.test(source.slice(node.start, node.end));
  // For `const Plain = () => <p>…</p>`, the declaration sets the name with `isInFunction` false.
  // The arrow function inside then sets it to true and keeps the name.
  if (isComponent) return { isInFunction: isFunction, unawareComponent: isAware ? undefined : name };
  return isFunction ? { ...around, isInFunction: true } : around;
}

/**
 * Treats `tStr(…)` and `translator.tStr(…)` alike.
 */
const calleeOf = (node: SyntaxNode): string | undefined =>
  node.type === 'CallExpression' ? (node.callee.name ?? node.callee.property?.name) : undefined;

const SHOWN_PROPERTY =
  /^(aria-label|accessibilityHint|(sub)?title|text|label|message|placeholder|\w+(Text|Label|Title))$/;

/** The words between tags, or in a property that components show. */
function shownTexts(node: SyntaxNode): string[] {
  // A quoted key has its text in `value` instead of `name`. An attribute without a value, as in
  // `<Row title />`, has null there and must not reach `wordsOf`.
  const isShown = (name: SyntaxNode) => SHOWN_PROPERTY.test(name.name ?? name.value) && node.value;
  const written =
    node.type === 'JSXText'
      ? [node.value.trim()]
      : (node.type === 'JSXAttribute' && isShown(node.name)) || (node.type === 'Property' && isShown(node.key))
        ? wordsOf(node.value)
        : [];
  // Two letters in a row are required, so numbers, marks and a text such as `5 m` do not count as
  // words.
  return written.filter((text) => /\p{L}{2}/u.test(text));
}

function wordsOf(node: SyntaxNode): string[] {
  const value = node.type === 'JSXExpressionContainer' ? node.expression : node;
  // `Week ${n}` becomes `Week {}`. `literalsOf` gives nothing for such a template, because an id
  // must be known in full.
  if (value.type === 'TemplateLiteral') return [value.quasis.map((piece: SyntaxNode) => piece.value.cooked).join('{}')];
  // `literalsOf` would take the `id` of an object for a shown text. The object's own properties
  // are still visited by the walk.
  return value.type === 'ObjectExpression' ? [] : literalsOf(value);
}

/** The message that a call of the translator, or a `Trans` element, is given. */
function requestedMessage(node: SyntaxNode): SyntaxNode | undefined {
  if (calleeOf(node) === 'tStr' || calleeOf(node) === 'messageId') return node.arguments[0];
  if (node.type !== 'JSXOpeningElement' || node.name.name !== 'Trans') return undefined;
  return node.attributes.find((attribute: SyntaxNode) => attribute.name?.name === 'id')?.value;
}

/** The texts that an expression can yield, as far as they are written in it. */
function literalsOf(node: SyntaxNode): string[] {
  switch (node.type) {
    case 'Literal':
      return typeof node.value === 'string' ? [node.value] : [];
    case 'TemplateLiteral':
      return node.expressions.length === 0 ? [node.quasis[0].value.cooked] : [];
    case 'ConditionalExpression':
      return [node.consequent, node.alternate].flatMap(literalsOf);
    case 'LogicalExpression':
      // In `name || 'Guest'`, only `Guest` is found.
      return [node.left, node.right].flatMap(literalsOf);
    case 'JSXExpressionContainer':
      return literalsOf(node.expression);
    case 'ObjectExpression':
      return node.properties
        .filter((property: SyntaxNode) => property.key?.name === 'id')
        .flatMap((id: SyntaxNode) => literalsOf(id.value));
    // A variable or a call yields nothing. In a request, `problemWith` reports that; as a shown
    // value it passes, which lets `title={tStr('Title')}` through.
    default:
      return [];
  }
}
