import { escapeRegExp } from 'es-toolkit'
import { namedErrors } from './named-errors.ts'

/** What the grammar knows a token as. Punctuation but "," and ";" stands for itself. */
export type Terminal =
  | 'CELL'
  | 'COLRANGECELL'
  | 'ROWRANGECELL'
  | 'SHEETNAME'
  | 'VARIABLE'
  | 'FUNCTION'
  | 'ERROR'
  | 'LOGIC'
  | 'NUMBER'
  | 'STRING'
  | 'COMMA'
  | 'SEMICOLON'
  | Bracket
  | ':'
  | '%'
  | '^'
  | '*'
  | '/'
  | '+'
  | '-'
  | '&'
  | '<>'
  | '<='
  | '>='
  | '='
  | '<'
  | '>'
  | 'EOF'
  | 'error'

export type Bracket = '(' | ')' | '{' | '}'

/** White space is no terminal: the grammar never sees it. */
export type TokenSymbol = Terminal | false

export type Notation = 'A1' | 'R1C1'

export interface TokenKind {
  readonly symbol: TokenSymbol
  /** Sticky. */
  readonly pattern: RegExp
  /** What a token of this kind can begin with. Spares the other kinds' patterns. */
  readonly begin: RegExp
  /** Wins where it matches a longer text at the same place. */
  readonly longer?: TokenKind
}

// Names may hold any character beyond Latin-1's controls; those beyond U+FFFF are pairs.
const other = '\\u00a1-\\ud7ff\\ue000-\\uffff'
const pair = '[\\ud800-\\udbff][\\udc00-\\udfff]'

/** Any number of the characters and of those above. */
function repeat(characters: string): string {
  return `[${characters}${other}]*(?:${pair}[${characters}${other}]*)*`
}

const sheetNameRun = repeat('a-z0-9_.')
const quotedSheetName = "'(?:[^']|'')[^']*(?:''[^']*)*'!"
/** A sheet's name with its "!", at the pattern's `lastIndex`. */
export const sheetNamePattern = new RegExp(
  `(?:[a-z0-9_${other}]|${pair})${sheetNameRun}!|${quotedSheetName}`,
  'iy',
)
/** Whole rows such as "1:3", at the pattern's `lastIndex`. */
export const rowRangePattern = /\$?[0-9]{1,7}:\$?[0-9]{1,7}/y

const functionName: TokenKind = {
  symbol: 'FUNCTION',
  pattern: /[A-Z][A-Z0-9.]*(?=\()/iy,
  begin: /[A-Z]/i,
}

const sheetName: TokenKind = {
  symbol: 'SHEETNAME',
  pattern: sheetNamePattern,
  begin: /[a-z0-9_'\u0080-\uffff]/i,
}

const name: TokenKind = {
  symbol: 'VARIABLE',
  pattern: new RegExp(`(?:[a-z_${other}]|${pair})${repeat('a-z0-9_.[\\]|')}`, 'iy'),
  begin: /[a-z_\u0080-\uffff]/i,
}

const referenceKinds: Record<Notation, readonly TokenKind[]> = {
  A1: [
    {
      symbol: 'CELL',
      pattern: /\$?[A-Z]{1,3}\$?[0-9]{1,7}/iy,
      begin: /[$A-Z]/i,
      longer: name,
    },
    { symbol: 'COLRANGECELL', pattern: /\$?[A-Z]{1,3}:\$?[A-Z]{1,3}/iy, begin: /[$A-Z]/i },
    { symbol: 'ROWRANGECELL', pattern: rowRangePattern, begin: /[$0-9]/ },
  ],
  R1C1: [
    {
      symbol: 'CELL',
      pattern: /(?:R\[-?\d+\]|R\d*)(?:C\[-?\d+\]|C\d*)/iy,
      begin: /R/i,
      longer: name,
    },
    {
      symbol: 'COLRANGECELL',
      pattern: /(?:C\[-?\d+\]|C\d*):(?:C\[-?\d+\]|C\d*)/iy,
      begin: /C/i,
    },
    {
      symbol: 'ROWRANGECELL',
      pattern: /(?:R\[-?\d+\]|R\d*):(?:R\[-?\d+\]|R\d*)/iy,
      begin: /R/i,
    },
  ],
}

const literalKinds: readonly TokenKind[] = [
  {
    symbol: 'NUMBER',
    pattern: /[0-9]*\.?[0-9]+(?:[Ee][+-]?[0-9]+)?/y,
    begin: /[0-9.]/,
  },
  { symbol: 'STRING', pattern: /"[^"]*(?:""[^"]*)*"/y, begin: /"/ },
  { symbol: 'LOGIC', pattern: /TRUE|FALSE/iy, begin: /[TF]/i, longer: name },
  {
    symbol: 'ERROR',
    pattern: new RegExp(namedErrors.map(escapeRegExp).join('|'), 'iy'),
    begin: /#/,
  },
]

/** Signs of two characters stand before those that they begin with. */
const punctuation: readonly Terminal[] = [
  ...(['COMMA', 'SEMICOLON', '(', ')', '{', '}', ':', '%', '^', '*', '/', '+', '-', '&'] as const),
  ...(['<>', '<=', '>=', '=', '<', '>'] as const),
]

function createPunctuationKind(symbol: Terminal): TokenKind {
  const text = symbol === 'COMMA' ? ',' : symbol === 'SEMICOLON' ? ';' : symbol
  const [pattern, begin] = [text, text[0]!].map(escapeRegExp)
  return { symbol, pattern: new RegExp(pattern!, 'y'), begin: new RegExp(begin!) }
}

/** At every place the first kind that matches wins, however short its text. */
function listKinds(notation: Notation): TokenKind[] {
  return [
    { symbol: false, pattern: /\s+/y, begin: /[\s\u0080-\uffff]/ },
    functionName,
    sheetName,
    ...referenceKinds[notation],
    ...literalKinds,
    name,
    ...punctuation.map(createPunctuationKind),
  ]
}

/** One list for each ASCII character that a token may begin with, and a last one for all others. */
function listByFirstCharacter(kinds: readonly TokenKind[]): TokenKind[][] {
  return Array.from({ length: firstOther + 1 }, (_, code) =>
    kinds.filter(kind => kind.begin.test(String.fromCharCode(code))),
  )
}

const firstOther = 128
const kindsByNotation: Record<Notation, readonly TokenKind[][]> = {
  A1: listByFirstCharacter(listKinds('A1')),
  R1C1: listByFirstCharacter(listKinds('R1C1')),
}

/** The kinds that a token beginning with the character can be of, in the order in which they count. */
export function getTokenKinds(notation: Notation, charCode: number): readonly TokenKind[] {
  return kindsByNotation[notation][Math.min(charCode, firstOther)]!
}
