import { FormulaLexer } from '#sheet/syntax/lexer.ts'
import { toFormatCode } from '../styles/number-format-codes.ts'
import { writeConversion } from './convert-units.ts'
import { readPlainRange, stackAcross, stackDown } from './stacked-ranges.ts'
import type { Token } from './token-frames.ts'

/** Says a call in words that the engine understands. Undefined where it can't be said. */
type Writer = (args: readonly string[], around: Surroundings) => string | undefined

interface Surroundings {
  /** the whole of it */
  readonly formula: string
  readonly sheetName: string
}

/** The arguments of calls that stand one within the other */
const mostNested = 100
/** What stands for a name is written out wherever the name is, so texts may double with each. */
const mostGrown = 10
/** letters of a formula, as many as spreadsheet programs take */
const longestFormula = 8192

const literalForm = /^"(?:[^"]|"")+"$/

const isYes = (text: string | undefined) => !text || /^(?:TRUE(?:\(\))?|1)$/i.test(text)
const isNo = (text: string | undefined) =>
  text !== undefined && /^(?:FALSE(?:\(\))?|0)$/i.test(text)

/** By the first argument of AGGREGATE. From 14 on they take another argument. */
const aggregates = [
  ...['AVERAGE', 'COUNT', 'COUNTA', 'MAX', 'MIN', 'PRODUCT', 'STDEV.S', 'STDEV.P', 'SUM', 'VAR.S'],
  ...['VAR.P', 'MEDIAN', 'MODE.SNGL', 'LARGE', 'SMALL', 'PERCENTILE.INC', 'QUARTILE.INC'],
  ...['PERCENTILE.EXC', 'QUARTILE.EXC'],
]
/** Its options that leave out errors, and those that leave out hidden rows */
const skipsErrors: ReadonlySet<string> = new Set(['2', '3', '6', '7'])
const skipsHidden: ReadonlySet<string> = new Set(['1', '3', '5', '7'])

const writers: ReadonlyMap<string, Writer> = new Map<string, Writer>([
  ['TEXTJOIN', writeJoin],
  ['LOOKUP', writeLookup],
  ['AGGREGATE', writeAggregate],
  ['SEARCH', writeSearch],
  ['CELL', writeCellInfo],
  ['TEXTBEFORE', args => writeCut(args, (text, place) => `LEFT(${text},${place}-1)`)],
  [
    'TEXTAFTER',
    args => writeCut(args, (text, place, sign) => `MID(${text},${place}+LEN(${sign}),32767)`),
  ],
  ['TAKE', args => writePart(args, '<=', '>')],
  ['DROP', args => writePart(args, '>', '<=')],
  [
    'XMATCH',
    ([value, list, match = '0', order = '1']) =>
      `XLOOKUP(${value},${list},SEQUENCE(ROWS(${list}),COLUMNS(${list})),NA(),${match},${order})`,
  ],
  ['CHOOSECOLS', args => (args.length === 2 ? `INDEX(${args[0]},0,${args[1]})` : undefined)],
  ['CHOOSEROWS', args => (args.length === 2 ? `INDEX(${args[0]},${args[1]},0)` : undefined)],
  ['TOCOL', args => (args.length === 1 ? `FLATTEN(${args[0]})` : undefined)],
  ['TOROW', args => (args.length === 1 ? `TRANSPOSE(FLATTEN(${args[0]}))` : undefined)],
  ['VSTACK', stackDown],
  ['HSTACK', stackAcross],
  ['TEXTSPLIT', writeSplit],
  ['FREQUENCY', writeFrequency],
  ['TEXT', writeFormat],
  ['NPV', ([rate = '', ...amounts]) => `NPV(${[rate, ...amounts.map(leaveOutEmpty)].join()})`],
  ['IRR', ([amounts = '', ...guess]) => `IRR(${[leaveOutEmpty(amounts), ...guess].join()})`],
  ['MIRR', ([amounts = '', ...rates]) => `MIRR(${[leaveOutEmpty(amounts), ...rates].join()})`],
  ['COUNTIF', args => writeConditions('COUNTIFS', [], args)],
  ['COUNTIFS', args => writeConditions('COUNTIFS', [], args)],
  ['SUMIF', args => writeSingleCondition('SUMIFS', args)],
  ['AVERAGEIF', args => writeSingleCondition('AVERAGEIFS', args)],
  ...['SUMIFS', 'AVERAGEIFS', 'MAXIFS', 'MINIFS'].map((name): [string, Writer] => [
    name,
    ([values = '', ...conditions]) => writeConditions(name, [values], conditions),
  ]),
  ['TIME', writeTime],
  ['DATEDIF', writeDaysBetween],
  [
    'YEARFRAC',
    // In either order.
    ([from = '', to = '', ...basis]) =>
      `YEARFRAC(${[`IF(${from}<${to},${from},${to})`, `IF(${from}<${to},${to},${from})`, ...basis].join()})`,
  ],
  ['PROPER', writeNames],
  ['BASE', args => `UPPER(BASE(${args.join()}))`],
  ['DOLLAR', writeMoney],
  ['CHAR', writeSign],
  ['UNICHAR', ([number]) => `IF(${number}<65536,UNICHAR(${number}),${writePair(number)})`],
  ['FORECAST', ([at = '', ...lists]) => `FORECAST(${[at, ...keepPairs(lists)].join()})`],
  ['FORECAST.LINEAR', ([at = '', ...lists]) => `FORECAST(${[at, ...keepPairs(lists)].join()})`],
  ['CONVERT', writeConversion],
  ['LINEST', writeLine],
  ['TREND', writeTrend],
  ['INTERCEPT', lists => `INTERCEPT(${keepPairs(lists).join()})`],
  [
    'NUMBERVALUE',
    ([text, point = '"."', group = '","']) =>
      `VALUE(SUBSTITUTE(SUBSTITUTE(${text},${group},""),${point},"."))`,
  ],
])

const names = new RegExp(
  `(?<![\\w.])(?:${[...writers.keys()].join('|').replaceAll('.', '\\.')})\\s*\\(`,
  'i',
)

/** The same formula without those functions that the engine lacks, as far as it has others for them. */
export function useKnownFunctions(formula: string, sheetName: string): string {
  if (formula.length > longestFormula || !names.test(formula)) return formula
  return new CallWriter({ formula, sheetName }).write() ?? formula
}

class CallWriter {
  readonly #around: Surroundings
  readonly #tokens: Token[] = []
  #at = 0
  #depth = 0
  #isTooLong = false

  constructor(around: Surroundings) {
    this.#around = around
    const lexer = new FormulaLexer().setInput(around.formula)
    for (let symbol = lexer.next(); symbol !== 'EOF'; symbol = lexer.next()) {
      this.#tokens.push({ symbol, text: lexer.yytext })
      if (symbol === 'error') break
    }
  }

  /** Undefined where the formula would grow too long. */
  write(): string | undefined {
    if (this.#tokens.at(-1)?.symbol === 'error') return undefined
    const text = this.#writeUpTo(new Set())
    return this.#isTooLong ? undefined : text
  }

  /** Stops before one of these tokens of its own level. */
  #writeUpTo(ends: ReadonlySet<unknown>): string {
    let text = ''
    let open = 0
    while (this.#at < this.#tokens.length && !this.#isTooLong) {
      const token = this.#tokens[this.#at]!
      if (open === 0 && ends.has(token.symbol)) break
      this.#at++
      text += token.symbol === 'FUNCTION' ? this.#writeCall(token.text) : token.text
      if (token.symbol === '(' || token.symbol === '{') open++
      if (token.symbol === ')' || token.symbol === '}') open--
      this.#isTooLong ||= text.length > mostGrown * this.#around.formula.length + 1000
    }
    return text
  }

  #writeCall(name: string): string {
    this.#at++
    if (++this.#depth > mostNested) this.#isTooLong = true
    const args: string[] = []
    let symbol: unknown = 'COMMA'
    while (symbol === 'COMMA' && !this.#isTooLong) {
      args.push(this.#writeUpTo(argumentEnds).trim())
      symbol = this.#tokens[this.#at++]?.symbol
    }
    this.#depth--
    // Whatever repeats them would only make it worse.
    if (this.#isTooLong) return ''
    if (args.length === 1 && args[0] === '') args.pop()
    return writers.get(name.toUpperCase())?.(args, this.#around) ?? `${name}(${args.join()})`
  }
}

const argumentEnds: ReadonlySet<unknown> = new Set(['COMMA', ')'])

function inBrackets(text: string): string {
  return /^(?:[\w.$:!]+|"[^"]*")$/.test(text) ? text : `(${text})`
}

/** Each text follows a sign, of which the first one is cut off. */
function writeJoin([sign = '', skipsEmpty, ...texts]: readonly string[]): string | undefined {
  if (texts.length === 0 || !(isYes(skipsEmpty) || isNo(skipsEmpty))) return undefined
  const parts = texts.map(text => {
    const part = inBrackets(text)
    const joined = `${inBrackets(sign)}&${part}`
    return `FLATTEN(${isNo(skipsEmpty) ? joined : `IF(${part}="","",${joined})`})`
  })
  return `MID(CONCAT(${parts.join()}),LEN(${sign})+1,32767)`
}

/** `INDEX(…,0)` has all of it computed as in an array formula. */
function writeLookup([value = '', list = '', results]: readonly string[]): string {
  const find = (where: string, what: string) => `INDEX(${what},MATCH(${value},${where},1))`
  if (results !== undefined) return find(`INDEX(${list},0)`, results)
  const [rows, cols] = [`ROWS(${list})`, `COLUMNS(${list})`]
  const down = find(`INDEX(${list},0,1)`, `INDEX(${list},0,${cols})`)
  const across = find(`INDEX(${list},1,0)`, `INDEX(${list},${rows},0)`)
  return `IF(${rows}>=${cols},${down},${across})`
}

function writeAggregate([number, option = '', ...lists]: readonly string[]): string | undefined {
  const name = aggregates[Number(number) - 1]
  const takesMore = Number(number) >= 14
  if (!name || lists.length === 0 || (takesMore && lists.length !== 2)) return undefined
  const read = (list: string) => (skipsErrors.has(option) ? `FLATTEN(IFERROR(${list},""))` : list)
  const ofAll = `${name}(${lists.map((list, at) => (takesMore && at === 1 ? list : read(list))).join()})`
  const ranges = (takesMore ? lists.slice(0, 1) : lists).filter(readPlainRange)
  if (!skipsHidden.has(option) || ranges.length === 0) return ofAll
  const ofShown = `SUBTOTAL(${100 + Number(number)},${lists.join()})`
  if (Number(number) <= 11 && !skipsErrors.has(option)) return ofShown
  // Hidden rows can only be left out where that is all there is to do.
  const ofAllShown = `IF(SUBTOTAL(103,${ranges.join()})=COUNTA(${ranges.join()}),${ofAll},NA())`
  return Number(number) <= 11 ? `IFERROR(${ofShown},${ofAllShown})` : ofAllShown
}

/** The first of two parts is the first one in any text that has both: "a*b". */
function writeSearch([sign = '', text = '', ...others]: readonly string[]): string | undefined {
  if (others.length > 0 || !literalForm.test(sign) || !/[*?~]/.test(sign)) return undefined
  if (/(?<!~)\?/.test(sign) && isSingleText(text)) {
    const ends = `MID(${text},SEQUENCE(LEN(${text})),LEN(${text}))`
    return `IFNA(MATCH(${sign}&"*",${ends},0),VALUE("-"))`
  }
  const [first = '', ...rest] = sign.slice(1, -1).split(/(?<!~)\*/)
  const [next, ...more] = rest.filter(Boolean)
  if (more.length > 0 || /(?<!~)\?/.test(sign)) return undefined
  const read = (part: string) => `"${part.replace(/~([*?~])/g, '$1')}"`
  const place = first ? `SEARCH(${read(first)},${text})` : '1'
  if (next === undefined) return place
  return `(${place}+0*SEARCH(${read(next)},${text},${place}+LEN(${read(first)})))`
}

/** Of a file's name, only that of the sheet is known, which stands behind "]". */
function writeCellInfo(
  [kind = '', cell = '']: readonly string[],
  { formula, sheetName }: Surroundings,
): string | undefined {
  const sheet = /^(?:'((?:[^']|'')*)'|([^'!]+))!/.exec(cell)
  const name = sheet?.[1]?.replaceAll("''", "'") ?? sheet?.[2] ?? sheetName
  if (/^"filename"$/i.test(kind)) {
    return formula.includes('"]"') ? `"[]${name.replaceAll('"', '""')}"` : undefined
  }
  if (!readPlainRange(cell)) return undefined
  if (/^"row"$/i.test(kind)) return `ROW(${cell})`
  if (/^"col"$/i.test(kind)) return `COLUMN(${cell})`
  return /^"contents"$/i.test(kind) ? cell : undefined
}

/** What stands before or after a sign, counted from the end where its number is negative. */
function writeCut(
  [text = '', sign = '', number = '1', ...others]: readonly string[],
  cut: (text: string, place: string, sign: string) => string,
): string | undefined {
  if (others.length > 0 || !/^-?\d+$/.test(number)) return undefined
  const count = `(LEN(${text})-LEN(SUBSTITUTE(${text},${sign},"")))/LEN(${sign})`
  const nth = number.startsWith('-') ? `${count}+1${number}` : number
  const place = nth === '1' ? text : `SUBSTITUTE(${text},${sign},CHAR(1),${nth})`
  return cut(text, `FIND(${nth === '1' ? sign : 'CHAR(1)'},${place})`, sign)
}

/** Rows from the top, or from the end where the count is negative. */
function writePart(
  [list = '', count = '', ...others]: readonly string[],
  fromTop: string,
  fromEnd: string,
): string | undefined {
  if (others.length > 0 || !/^-?\d+$/.test(count)) return undefined
  const rows = `ROWS(${list})`
  const test = count.startsWith('-') ? `${fromEnd}${rows}${count}` : `${fromTop}${count}`
  return `FILTER(${list},SEQUENCE(${rows})${test})`
}

/** The parts of a text begin behind the signs of what has one more in front, and end before those of the text. */
function writeSplit([text = '', sign = '', ...others]: readonly string[]): string | undefined {
  if (others.length > 0 || !literalForm.test(sign)) return undefined
  const whole = inBrackets(text)
  const count = `(LEN(${whole})-LEN(SUBSTITUTE(${whole},${sign},"")))/LEN(${sign})+1`
  const find = (where: string) =>
    `FIND(CHAR(1),SUBSTITUTE(${where},${sign},CHAR(1),SEQUENCE(1,${count})))`
  const start = find(`${sign}&${whole}`)
  return `MID(${whole},${start},${find(`${whole}&${sign}`)}-${start})`
}

/** Each number counts in the first class whose limit it doesn't pass. The limits must rise for it. */
function writeFrequency([data = '', limits = '', ...others]: readonly string[]):
  | string
  | undefined {
  if (others.length > 0) return undefined
  const list = `FLATTEN(${limits})`
  const rises = `AND(COUNT(${list})=ROWS(${list}),SORT(${list})=${list})`
  const [from, to] = [`FLATTEN(-1E300,${limits})`, `FLATTEN(${limits},1E300)`]
  const countTo = (end: string) => `IFNA(MATCH(${end},SORT(FLATTEN(${data})),1),0)`
  const counts = readPlainRange(data)
    ? `COUNTIFS(${data},">"&${from},${data},"<="&${to})`
    : `(${countTo(to)}-${countTo(from)})`
  return `IF(${rises},${counts},NA())`
}

/** The formats of texts are read as those of cells are, and an empty cell is 0. */
function writeFormat([value = '', format = '', ...others]: readonly string[]): string | undefined {
  if (others.length > 0 || !literalForm.test(format)) return undefined
  const code = toFormatCode(format.slice(1, -1).replaceAll('""', '"'))
  if (!code) return undefined
  const { height = 0, width = 0 } = readPlainRange(value) ?? {}
  const number = height * width === 1 && code !== '@' ? `IF(ISBLANK(${value}),0,${value})` : value
  return `TEXT(${number},"${code.replaceAll('"', '""')}")`
}

/** Where nothing was paid no time has passed, other than where 0 was. */
function leaveOutEmpty(amounts: string): string {
  if (!readPlainRange(amounts)?.text.includes(':')) return amounts
  const list = `FLATTEN(${amounts})`
  return `FILTER(${list},ISNUMBER(${list}),0)`
}

/** An empty cell or a word takes its partner with it. */
function keepPairs(lists: readonly string[]): readonly string[] {
  if (!lists.every(readPlainRange)) return lists
  const areNumbers = lists.map(list => `ISNUMBER(FLATTEN(${list}))`).join('*')
  return lists.map(list => `FILTER(FLATTEN(${list}),${areNumbers})`)
}

/** The straight line through points that have one place each. */
function findLine(lists: readonly string[], rest: readonly string[]) {
  const [values, places] = lists.map(readPlainRange)
  const fits = values?.height === places?.height && values?.width === places?.width
  if (!values || !fits || !rest.every((text, at) => (at === 0 ? isYes(text) : isNo(text || '0')))) {
    return undefined
  }
  const pairs = keepPairs(lists).join()
  return { slope: `SLOPE(${pairs})`, start: `INTERCEPT(${pairs})` }
}

function writeLine([values = '', places = '', ...rest]: readonly string[]): string | undefined {
  const line = findLine([values, places], rest)
  return line && `IF(SEQUENCE(1,2)=1,${line.slope},${line.start})`
}

function writeTrend([values = '', places = '', wanted = places, ...rest]: readonly string[]):
  | string
  | undefined {
  const line = findLine([values, places], rest)
  if (!line) return undefined
  const asked = wanted || places
  const list = `FLATTEN(${line.start}+${line.slope}*${inBrackets(asked)})`
  return readPlainRange(asked)?.height === 1 ? `TRANSPOSE(${list})` : list
}

const numberOrder = /^"[<>]=?([-\d.,%]*)"\s*(?:&(.+)|$)/s

/**
 * Texts that spell a number are neither above nor below another one. The second condition leaves them out, unless the
 * first one turns out to be the place of a word in the alphabet.
 */
function writeConditions(
  name: string,
  values: readonly string[],
  conditions: readonly string[],
): string | undefined {
  const more = conditions.flatMap((condition, at) => {
    const [found, digits, limit] = (at % 2 === 1 && numberOrder.exec(condition)) || []
    if (found === undefined) return []
    const kind = limit && !digits ? `IF(ISERROR(VALUE(${limit})),"*","<>*")` : '"<>*"'
    return [conditions[at - 1]!, kind]
  })
  return more.length > 0 ? `${name}(${[...values, ...conditions, ...more].join()})` : undefined
}

function writeSingleCondition(name: string, args: readonly string[]): string | undefined {
  const [range = '', condition = '', values = range] = args
  const sizes = [range, values].map(readPlainRange)
  // Only here may the ranges differ in size.
  const fits = sizes[0]?.height === sizes[1]?.height && sizes[0]?.width === sizes[1]?.width
  return fits ? writeConditions(name, [values], [range, condition]) : undefined
}

/** A time of day, also where the hours are those of several days. */
function writeTime(args: readonly string[]): string | undefined {
  const isOfDay = args.every(
    (text, at) => /^\d+$/.test(text) && Number(text) < (at === 0 ? 24 : 60),
  )
  return isOfDay ? undefined : `MOD(TIME(${args.join()}),1)`
}

/** The days beyond whole months, which are counted from the start's day in the last month. */
function writeDaysBetween([start, end, unit]: readonly string[]): string | undefined {
  if (!start || !end || !/^"md"$/i.test(unit ?? '')) return undefined
  return `(INT(${end})-EDATE(${start},DATEDIF(${start},${end},"m")))`
}

/** Of single texts they give a single one. */
const textFunctions: ReadonlySet<string> = new Set(
  'CHAR CLEAN CONCATENATE FIND IF IFERROR LEFT LEN LOWER MID REPLACE RIGHT SUBSTITUTE TEXT TRIM UPPER'.split(
    ' ',
  ),
)

/** No list of texts, as far as the formula tells. */
function isSingleText(text: string): boolean {
  const bare = text.replace(/"[^"]*"/g, '').replace(/'[^']+'!/g, '')
  if (/[:{[#]/.test(bare)) return false
  const words = bare.match(/[$\p{L}_][$\p{L}\p{N}_.]*[(!]?/gu) ?? []
  return words.every(word => {
    if (word.endsWith('(')) return textFunctions.has(word.slice(0, -1).toUpperCase())
    return word.endsWith('!') || /^\$?[A-Z]{1,3}\$?\d+$/i.test(word)
  })
}

/** Letters are large behind all but letters: "O'Neill-Özil". */
function writeNames([text = '']: readonly string[]): string | undefined {
  if (!isSingleText(text)) return undefined
  const lettersOf = (from: string) => `MID(${from},SEQUENCE(LEN(${text})),1)`
  const [before, own] = [lettersOf(`" "&${text}`), lettersOf(text)]
  const begins = `EXACT(UPPER(${before}),LOWER(${before}))`
  return `IF(LEN(${text})=0,"",CONCAT(IF(${begins},UPPER(${own}),LOWER(${own}))))`
}

function writeMoney([value = '', decimals = '2']: readonly string[]): string | undefined {
  if (!/^\d$/.test(decimals)) return undefined
  const fraction = '0'.repeat(Number(decimals))
  const code = `$#,##0${fraction && `.${fraction}`}`
  return `TEXT(${value},"${code};(${code})")`
}

const westernLetters = new TextDecoder('windows-1252')

/** Some numbers mean other signs than in Unicode: "•" is 149. */
function writeSign([number = '']: readonly string[]): string | undefined {
  if (!/^1[2-5]\d$/.test(number) || Number(number) < 128) return undefined
  return `"${westernLetters.decode(Uint8Array.of(Number(number)))}"`
}

/** The engine's signs have 16 bits, so those of emoji come in two halves. */
function writePair(number = ''): string {
  return `UNICHAR(55232+INT((${number})/1024))&UNICHAR(56320+MOD(${number},1024))`
}
