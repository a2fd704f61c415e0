/**
 * What a token means:
 * `t` a literal; `(`, `)` and a space themselves; `@` the value; `G` the value in the General format;
 * `n` and `?` digit placeholders; `D` digits, which may end a fraction;
 * `y` `b` `m` `d` `e` `g` parts of the date, `b` being the Buddhist year; `H` `h` hours of 24 and of 12;
 * `M` minutes; `s` seconds or, from "." on, their fraction; `A` the half of the day; `Z` elapsed time;
 * `X` a calendar, which shows nothing; `*` what fills the cell up, with the character that is repeated there.
 */
export type TokenKind =
  | ('t' | '(' | ')' | ' ' | '@' | 'G' | 'n' | '?' | 'D')
  | ('y' | 'b' | 'm' | 'd' | 'e' | 'g' | 'H' | 'h' | 'M' | 's' | 'A' | 'Z' | 'X' | '*')

export interface FormatToken {
  /** Final once the whole section is read: what follows an "m" or "h" may change what it means. */
  kind: TokenKind
  readonly text: string
  /** of digits */
  readonly isPlaceholder: boolean
}

export interface FormatCondition {
  readonly operator: string
  readonly operand: number
}

/** A section of a format code, read. */
export interface SectionTokens {
  readonly tokens: readonly FormatToken[]
  readonly cond: FormatCondition | null
  /** hex digits in lower case: three of a named colour, else six */
  readonly color: string | null
  readonly dateSeen: boolean
  /** The language of its dates, in hex digits or by name; null for the reader's. */
  readonly language: string | null
}

const colors: ReadonlyMap<string, string> = new Map([
  ['black', '000'],
  ['green', '0f0'],
  ['white', 'fff'],
  ['blue', '00f'],
  ['magenta', 'f0f'],
  ['yellow', 'ff0'],
  ['cyan', '0ff'],
  ['red', 'f00'],
])

/** A colour by its hex digits, as `respellCode` writes those that files have by number */
const colorBlock = /^#([\da-f]{6})$/
const elapsedBlock = /^[hms]+$/i
// The language is a number or, in newer files, a name such as "en-US" or "x-sysdate", with its calendar and numerals as
// in "th-u-ca-buddhist-nu-thai". Its digits may follow.
const currencyBlock =
  /^\$(.*?)(?:-(?:([\da-f]{1,8}|[a-z]{1,3}(?:-[a-z\d]{1,9}){1,8})(?:,[\da-f]+)?|,[\da-f]+))?$/is
const conditionBlock = /^(<>|<=|>=|==|!=|<|>|=)\s*(-?\d+(?:\.\d*)?)\s*$/

class SectionReader implements SectionTokens {
  readonly tokens: FormatToken[] = []
  cond: FormatCondition | null = null
  color: string | null = null
  dateSeen = false
  language: string | null = null
  /** 12 hours where the section shows the half of the day, wherever that stands. */
  hourKind: 'H' | 'h' = 'H'
  /** Whether the last part of a date or time was an hour: "m" means minutes then. */
  isAfterHour = false

  push(kind: TokenKind, text: string): void {
    this.tokens.push({ kind, text, isPlaceholder: kind === 'n' || kind === '?' })
  }

  pushDate(kind: TokenKind, text: string): void {
    this.push(kind, text)
    this.dateSeen = true
    this.isAfterHour = kind === 'h' || kind === 'H'
  }
}

interface Rule {
  /** Sticky: it matches where the reader stands. */
  readonly pattern: RegExp
  /** Whether it counts only behind a part of a date or time. */
  readonly afterDate?: boolean
  /** `inner` is what the pattern's group has caught of the text. */
  read(reader: SectionReader, text: string, inner: string): void
}

/** In the order in which they are tried. */
const rules: readonly Rule[] = [
  { pattern: /General/y, read: (reader, text) => reader.push('G', text) },
  { pattern: /"([^"]*)"/y, read: (reader, _, inner) => reader.push('t', inner) },
  {
    pattern: /\\(.)/sy,
    read: (reader, _, inner) => reader.push(inner === '(' || inner === ')' ? inner : 't', inner),
  },
  // A blank as wide as the character, whichever that is.
  { pattern: /_./sy, read: reader => reader.push('t', ' ') },
  // What fills the cell up. Of other characters than a blank and "*", one is shown in its place, too.
  {
    pattern: /\*(?:[ *]|(?=(.))|)/sy,
    read: (reader, text, next) => reader.push('*', text[1] ?? next),
  },
  { pattern: /[@() ]/y, read: (reader, text) => reader.push(text as TokenKind, text) },
  { pattern: /b[12]/iy, read: (reader, text) => reader.pushDate('X', text) },
  { pattern: /[Yy]+|[Mm]+|[Dd]+|[Hh]+|[Ss]+|[Ee]+|g[Gg]*|[Bb]+/y, read: readDateRun },
  {
    pattern: /AM\/PM|A\/P/y,
    read(reader, text) {
      reader.pushDate('A', text)
      reader.hourKind = 'h'
    },
  },
  { pattern: /A/y, read: (reader, text) => reader.push('t', text) },
  { pattern: /\[([^\]]*)\]/y, read: (reader, _, inner) => readBlock(reader, inner) },
  { pattern: /\.0+/y, afterDate: true, read: (reader, text) => reader.push('s', text) },
  { pattern: /\./y, afterDate: true, read: (reader, text) => reader.push('t', text) },
  {
    // A fraction on "#" and "0". Two slashes part the numbers of a date.
    pattern:
      /(?<!\/)(?:[#0][#0,]*(?:\\? )+)?[#0][#0?]*(?:\\? )*\/(?:\\? )*(?:[#0?]+|[1-9]\d*)(?![\d#?]|(?:\\? )*\/)/y,
    read: (reader, text) => reader.push('n', text),
  },
  {
    // In Turkish the sign of per cents stands first.
    pattern: /(?:%(?:\\? )?)?[0#.](?:[0#?.,E+\-%]|\\-(?=[0#])|\\ (?=%))*/y,
    read: (reader, text) => reader.push('n', text),
  },
  {
    pattern: /\?+/y,
    read(reader, text) {
      reader.push('?', text)
      reader.isAfterHour = false
    },
  },
  { pattern: /[1-9]\d*/y, read: (reader, text) => reader.push('D', text) },
  // Files in other scripts have letters and signs of their own, often without quotes: "yyyy年".
  {
    pattern: /[\n,$\-+/:!^&'~{}<>=|acfijklopqrtuvwxz]|[^\0-\x7f]/y,
    read: (reader, text) => reader.push('t', text),
  },
]

/** Reads one section of a format code. Fails at a character that no rule is for. */
export function readSection(section: string): SectionTokens {
  const reader = new SectionReader()
  let at = 0
  while (at < section.length) {
    const match = matchRule(section, at, reader)
    if (!match) throw new Error(describeFailure(section, at))
    at += match.length
  }
  if (reader.dateSeen) settleDateKinds(reader)
  return reader
}

/** Gives the text that was read. */
function matchRule(section: string, at: number, reader: SectionReader): string | null {
  for (const { pattern, afterDate, read } of rules) {
    if (afterDate && !reader.dateSeen) continue
    pattern.lastIndex = at
    const match = pattern.exec(section)
    if (!match) continue
    read(reader, match[0], match[1] ?? '')
    return match[0]
  }
  return null
}

function describeFailure(section: string, at: number): string {
  const rest = section.slice(at)
  if (rest.startsWith('G')) return `unrecognized string |${rest}|${section}`
  if (rest.startsWith('"')) return `unterminate string |${rest}|`
  if (rest.startsWith('[')) return 'unterminated "[" block'
  return `unrecognized character ${rest[0]} in ${section}`
}

function readDateRun(reader: SectionReader, text: string): void {
  const run = text.toLowerCase()
  const letter = run[0] as 'y' | 'm' | 'd' | 'h' | 's' | 'e' | 'g' | 'b'
  if (letter === 'h') reader.pushDate(reader.hourKind, run)
  else if (letter === 'm' && reader.isAfterHour) reader.pushDate('M', run)
  else reader.pushDate(letter, run)
}

/** What stands in square brackets. Blocks of other kinds change nothing that a text shows. */
function readBlock(reader: SectionReader, block: string): void {
  const color = colors.get(block.toLowerCase()) ?? colorBlock.exec(block)?.[1]
  const currency = currencyBlock.exec(block)
  const condition = conditionBlock.exec(block)
  if (elapsedBlock.test(block)) {
    reader.pushDate('Z', `[${block.toLowerCase()}]`)
    reader.isAfterHour = /^h/i.test(block)
  } else if (color) {
    reader.color = color
  } else if (currency) {
    reader.push('t', currency[1]!)
    reader.language ??= currency[2] ?? null
  } else if (condition) {
    reader.cond = { operator: condition[1]!, operand: Number(condition[2]) }
  }
}

/** From the end, because "m" means minutes where seconds follow. */
function settleDateKinds({ tokens, hourKind }: SectionReader): void {
  let isBeforeSeconds = false
  for (const token of tokens.toReversed()) {
    const { kind } = token
    if (kind === 'h' || kind === 'H') token.kind = hourKind
    else if (kind === 'm' && isBeforeSeconds) token.kind = 'M'
    // What stands between the parts of a date, such as a literal, says nothing.
    if (/[hHdyeMs]/.test(kind)) isBeforeSeconds = kind === 's'
  }
}
