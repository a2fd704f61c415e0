import type { ListLevelJson } from '../../document-json.ts'
import { isSymbolFont, symbolText } from '../../fonts/symbol-fonts.ts'
import { scriptNumbers } from '../../script-numbers.ts'
import {
  levelCount,
  type NumberingDefinition,
  type NumberingLevel,
} from './numbering-definitions.ts'

interface List {
  readonly id: string
  readonly configs: readonly ListLevelJson[]
  /** The levels of which the list has but one number, written as a sign. */
  readonly written: ReadonlySet<number>
  /** What the engine gives the next item of each level. */
  readonly next: number[]
}

/**
 * The lists of one text: the body, a header, a text box. The engine counts by itself, simply: up by
 * one, and anew below a higher level. Where the file's numbers go another way, a new list begins
 * with them.
 */
export class ListMap {
  readonly #prefix: string
  readonly #lists = new Map<string, List>()
  readonly #json = new Map<string, unknown>()

  /** Ids begin with `prefix`. */
  constructor(prefix: string) {
    this.#prefix = prefix
  }

  /** The id of the list in which an item with these numbers comes next. Its marker's font is `size` px high. */
  listFor(
    definition: NumberingDefinition,
    level: number,
    numbers: readonly number[],
    size: number,
  ): string {
    const plain = definition.levels[level]?.plainNumbers ? level : -1
    const look = `${definition.look}:${plain}`
    const current = this.#lists.get(look)
    const shown = shownLevels(definition.levels[level], level)
    if (current && isNext(current, numbers, shown)) {
      advance(current, level)
      return current.id
    }
    const list = this.#begin(definition, plain, numbers, size)
    this.#lists.set(look, list)
    advance(list, level)
    return list.id
  }

  /** By id, the lists that were begun here. */
  get json(): ReadonlyMap<string, unknown> {
    return this.#json
  }

  /** Adds the lists of a text that stands inside this one. */
  takeIn(inner: ListMap): void {
    for (const [id, list] of inner.#json) this.#json.set(id, list)
  }

  #begin(
    definition: NumberingDefinition,
    plain: number,
    numbers: readonly number[],
    size: number,
  ): List {
    const id = `${this.#prefix}${this.#json.size + 1}`
    const configs = definition.levels.map((level, index) =>
      levelJson(
        withoutBullets(level, definition.levels),
        index,
        Math.min(numbers[index] ?? definition.starts[index] ?? 0, 9999),
        index <= plain,
        size,
      ),
    )
    const first = configs[0]?.format ?? ''
    this.#json.set(id, { type: first.startsWith('bullet') ? 'ul' : 'ol', configs })
    const written = definition.levels.flatMap((level, index) =>
      isWritten(level, index <= plain) ? index : [],
    )
    return { id, configs, written: new Set(written), next: configs.map(({ start }) => start) }
  }
}

/** Numbers as the engine counts them: a level that has given none counts as having given its start. */
function isNext(list: List, numbers: readonly number[], shown: readonly number[]): boolean {
  const own = numbers.length - 1
  return shown.every(level => {
    const next = list.next[level] ?? 0
    const start = list.configs[level]?.start ?? 0
    const given = list.written.has(level) ? start : level === own ? next : Math.max(next - 1, start)
    return given === Math.min(numbers[level] ?? 0, 9999)
  })
}

function advance(list: List, level: number): void {
  const config = list.configs[level]!
  // Numbers of two digits need all the room before the text.
  if (config.format === 'decimal' && list.next[level]! > 9) {
    config.text = config.text.replace(indentSpaces, '')
  }
  for (let above = 0; above < level; above++) {
    if (list.next[above] === list.configs[above]?.start) list.next[above]!++
  }
  list.next[level]!++
  for (let below = level + 1; below < levelCount; below++) {
    list.next[below] = list.configs[below]?.start ?? 0
  }
}

/** The levels whose numbers an item of `level` shows. */
function shownLevels(definition: NumberingLevel | undefined, level: number): number[] {
  if (!definition || definition.format === 'bullet') return []
  const shown = Array.from(definition.text.matchAll(/%([1-9])/g), match => Number(match[1]) - 1)
  return shown.filter(index => index <= level)
}

const formats = new Set([
  'decimal',
  'decimalZero',
  'lowerLetter',
  'upperLetter',
  'lowerRoman',
  'upperRoman',
  'chineseCounting',
  'chineseCountingThousand',
  'chineseLegalSimplified',
  'ideographDigital',
  'ideographLegalTraditional',
  'taiwaneseCounting',
  'taiwaneseCountingThousand',
  'taiwaneseDigital',
  // writes nothing
  'none',
])

const nearestFormats = new Map([
  ['japaneseCounting', 'taiwaneseCountingThousand'],
  ['japaneseDigitalTenThousand', 'ideographDigital'],
  ['japaneseLegal', 'ideographLegalTraditional'],
  ['koreanDigital2', 'ideographDigital'],
])

/** A number doesn't repeat the bullets of the levels above it. */
function withoutBullets(level: NumberingLevel, levels: readonly NumberingLevel[]): NumberingLevel {
  if (level.format === 'bullet') return level
  const text = level.text.replace(/%([1-9])/g, (place, number) =>
    levels[Number(number) - 1]?.format === 'bullet' ? '' : place,
  )
  return { ...level, text }
}

function levelJson(
  level: NumberingLevel,
  index: number,
  start: number,
  plainNumbers: boolean,
  size: number,
): ListLevelJson {
  const json: ListLevelJson =
    level.format === 'bullet'
      ? { start, format: `bullet_${bulletText(level)}`, text: `%${index + 1}` }
      : { start, ...numberLook(level, index, start, plainNumbers) }
  if (level.alignsRight) json.align = 'right'
  else json.text = markerIndent(level, size) + json.text
  // A long number takes all the room before the text.
  if (level.follower === 'space') json.text += noBreakSpace
  return json
}

/** px between where the engine begins a marker and the text */
export const markerRoom = 30

const noBreakSpace = '\u00a0'
const quarterEm = '\u2005'
const sixthEm = '\u2006'
const indentSpaces = /^[\u2005\u2006]+/

/** Spaces that move a short marker to where it hangs, if that is nearer to the text than the engine's place. */
function markerIndent({ format, text, paragraph }: NumberingLevel, size: number): string {
  const { firstLine = 0 } = paragraph
  const isShort =
    format === 'bullet' ||
    (/^(decimal|(lower|upper)Letter|(russian|greek)(Lower|Upper))$/.test(format) &&
      /^%\d.?$/.test(text))
  if (firstLine >= 0 || !isShort || size > 18) return ''
  const twelfths = Math.round((12 * Math.min(markerRoom + firstLine, 12)) / size)
  if (twelfths < 2) return ''
  return twelfths % 2 === 0
    ? sixthEm.repeat(twelfths / 2)
    : quarterEm + sixthEm.repeat((twelfths - 3) / 2)
}

/** Whether the engine can't count so. */
function isWritten({ format }: NumberingLevel, plain: boolean): boolean {
  return !plain && scriptNumbers.has(format)
}

function numberLook(
  level: NumberingLevel,
  index: number,
  number: number,
  plain: boolean,
): { format: string; text: string } {
  const { format, text } = level
  if (isWritten(level, plain)) {
    const sign = scriptNumbers.get(format)!(number)
    // The levels below name it. In its own text it has the text's font, which bullets don't.
    return { format: `bullet_${sign}`, text: text.replaceAll(`%${index + 1}`, sign) }
  }
  if (plain && format !== 'none' && format !== 'decimalZero') return { format: 'decimal', text }
  return { format: formats.has(format) ? format : (nearestFormats.get(format) ?? 'decimal'), text }
}

function bulletText({ text, run }: NumberingLevel): string {
  const font = run.latinFont
  const bullet = font && isSymbolFont(font) ? symbolText(font, text) : symbolText('', text)
  // A letter in the private range of an unknown font could mean any sign.
  return /^[\uE000-\uF8FF]/.test(bullet) || bullet === '' ? '•' : bullet.slice(0, 8)
}
