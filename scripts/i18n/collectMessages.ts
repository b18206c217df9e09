import { readdirSync, readFileSync } from 'node:fs';
import { parseSync } from 'vite';
import { compileMessage } from './compileMessage.ts';

export interface CollectedMessages {
  /** Each English text with the places that ask for it, as "app/views/Login.tsx:12". */
  readonly ids: ReadonlyMap<string, readonly string[]>;
  /** What keeps a text from being shown in the rider's language, with its place. */
  readonly problems: readonly string[];
}

interface SyntaxNode {
  readonly type: string;
  readonly start: number;
  readonly [field: string]: any;
}

/** Finds the texts that `tStr` and the rich-text piece `Trans` are asked for. */
export function collectMessages(root: string): CollectedMessages {
  const ids = new Map<string, string[]>();
  const problems: string[] = [];
  for (const file of sourceFiles(root)) {
    const source = readFileSync(`${root}/${file}`, 'utf8');
    if (!/\btStr\b|<Trans\b/.test(source)) continue;
    for (const { node, id, problem } of findMessages(
      parseSync(file, source).program as unknown as SyntaxNode,
      source,
    )) {
      const place = `${file}:${source.slice(0, node.start).split('\n').length}`;
      const fault = problem ?? faultOf(id);
      if (fault) problems.push(`${place}: ${fault}`);
      else ids.set(id, [...(ids.get(id) ?? []), place]);
    }
  }
  return { ids, problems };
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
}

interface Surroundings {
  readonly isInFunction: boolean;
  /** The component around that a new language does not draw again. */
  readonly unawareComponent?: string;
}

function* findMessages(
  node: SyntaxNode,
  source: string,
  around: Surroundings = { isInFunction: false },
): Generator<FoundMessage> {
  const request = requestedMessage(node);
  if (request) {
    yield* literalsOf(request).map((id) => ({ node, id }));
    const problem = node.type === 'CallExpression' && problemWith(request, around);
    if (problem) yield { node, id: '', problem };
  }
  const inside = surroundingsWithin(node, source, around);
  for (const child of Object.values(node).flat()) {
    if (typeof child?.type === 'string') yield* findMessages(child, source, inside);
  }
}

function problemWith(request: SyntaxNode, { isInFunction, unawareComponent }: Surroundings): string | undefined {
  if (request.type === 'ObjectExpression' && literalsOf(request).length === 0) {
    return 'the text of a message that takes values must stand where it is asked for';
  }
  if (!isInFunction) return 'a text translated while its module loads stays in the language of that moment';
  return (
    unawareComponent &&
    `${unawareComponent} keeps its old text when the language changes: call useSubscribeToLanguageChanges in it`
  );
}

function surroundingsWithin(node: SyntaxNode, source: string, around: Surroundings): Surroundings {
  if (node.type === 'CallExpression' && node.callee.name === 'observer') return { isInFunction: true };
  const isFunction = /Function|PropertyDefinition/.test(node.type);
  const name: string = (node.type === 'FunctionDeclaration' || /Function/.test(node.init?.type)) && node.id?.name;
  const isComponent = /^[A-Z]/.test(name || '') && /<\w/.test(source.slice(node.start, node.end));
  const isAware = /\b(useSubscribeToLanguageChanges|useDateFormatter)\b/.test(source.slice(node.start, node.end));
  if (isComponent) return { isInFunction: isFunction, unawareComponent: isAware ? undefined : name };
  return isFunction ? { ...around, isInFunction: true } : around;
}

/** What a call of the translator, or the rich-text piece, is given as its message. */
function requestedMessage(node: SyntaxNode): SyntaxNode | undefined {
  if (node.type === 'CallExpression' && (node.callee.name ?? node.callee.property?.name) === 'tStr') {
    return node.arguments[0];
  }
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
      return [node.left, node.right].flatMap(literalsOf);
    case 'JSXExpressionContainer':
      return literalsOf(node.expression);
    case 'ObjectExpression':
      return node.properties
        .filter((property: SyntaxNode) => property.key?.name === 'id')
        .flatMap((id: SyntaxNode) => literalsOf(id.value));
    default:
      return [];
  }
}
