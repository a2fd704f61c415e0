/*
 * Gathers the look of a paragraph from its words, one at a time, and gives back a changed copy for
 * each word it knows. A word is looked up among the paragraph's own changes first, then among
 * those for places, and last among those for borders. Some words only prepare for later ones: the
 * kind and leader of a tab wait for `tx`, and a named side waits for the words that describe its
 * border. The order of words therefore matters, and `pard` drops everything, waiting parts
 * included.
 */
import { type Border, changeBorder } from './border.ts'
import { changePlace, type FramePlace } from './frame-place.ts'
import type { Ground } from './ground.ts'

export interface TabStop {
  readonly kind: string
  readonly leader: string | undefined
  /** 1/20 pt */
  readonly position: number
}

/**
 * `makeBorders` puts "w:" before these names to get its elements, so they must match the names in
 * modern files.
 */
type Side = 'top' | 'left' | 'bottom' | 'right' | 'between'

/** How a paragraph stands. Lengths are in 1/20 pt. */
export interface ParagraphFormat extends Readonly<Ground> {
  readonly alignment?: string
  readonly left?: number
  readonly right?: number
  readonly firstLine?: number
  readonly before?: number
  readonly after?: number
  /** The room above or below is left to the viewer. */
  readonly isBeforeFree?: boolean
  readonly isAfterFree?: boolean
  /** No room between paragraphs of the same style. */
  readonly joinsStyle?: boolean
  /** 1/20 pt, or 1/240 of a line where `isMultiple`; below 0 for lines of exactly that height */
  readonly lineSpacing?: number
  readonly isMultiple?: boolean
  /**
   * No word turns this off, nor `keepsWithNext` or `breaksBefore`: `keep0` sets it as well, and it
   * lasts until `pard`.
   */
  readonly keepsTogether?: boolean
  readonly keepsWithNext?: boolean
  /**
   * The reverse of its word: `nowidctlpar` sets it, `widctlpar` clears it.
   */
  readonly partsSingleLines?: boolean
  readonly breaksBefore?: boolean
  /**
   * False differs from absent: in `StyleTable.lookOf` a false here overrides a true from the base
   * style.
   */
  readonly isRightToLeft?: boolean
  /**
   * Styles replace this list as a whole: one with tabs of its own takes none from its base.
   */
  readonly tabs?: readonly TabStop[]
  /** of the next tab stop, whose place comes behind them */
  readonly tabKind?: string | undefined
  readonly tabLeader?: string | undefined
  /** by its number */
  readonly style?: number
  /** of a heading, from 0 on */
  readonly outlineLevel?: number
  readonly list?: number
  readonly level?: number
  /** Depth of tables around it. */
  readonly depth?: number
  /** where it stands beside the text */
  readonly place?: FramePlace
  readonly borders?: Readonly<Partial<Record<Side, Border>>>
  /** The sides whose borders the next words describe. */
  readonly sides?: readonly Side[]
}

/**
 * Gives only the fields that change. A field given as undefined clears the old value.
 */
type Change = (value: number, format: ParagraphFormat) => ParagraphFormat

const align = (alignment: string): Change => {
  return () => ({ alignment })
}
const tab = (tabKind: string): Change => {
  return () => ({ tabKind })
}
export const leader = (tabLeader: string): Change => {
  return () => ({ tabLeader })
}
/**
 * Naming a side starts its border afresh and leaves the other sides alone. `begun` is made once
 * for each word and shared by all paragraphs, so its borders must not be changed in place.
 */
const border = (...sides: readonly Side[]): Change => {
  const begun = Object.fromEntries(sides.map(side => [side, {}]))
  return (_, { borders }) => ({ sides, borders: { ...borders, ...begun } })
}

/**
 * `intbl` raises the depth to 1 but doesn't lower it: alone it gives 1, after `itap2` it stays 2.
 */
const changes: ReadonlyMap<string, Change> = new Map<string, Change>([
  ['ql', align('left')],
  ['qr', align('right')],
  ['qc', align('center')],
  ['qj', align('both')],
  ['qd', align('distribute')],
  ['qt', align('thaiDistribute')],
  ['li', left => ({ left })],
  ['ri', right => ({ right })],
  ['fi', firstLine => ({ firstLine })],
  ['sb', before => ({ before })],
  ['sa', after => ({ after })],
  ['sbauto', value => ({ isBeforeFree: value === 1 })],
  ['saauto', value => ({ isAfterFree: value === 1 })],
  ['contextualspace', () => ({ joinsStyle: true })],
  ['sl', lineSpacing => ({ lineSpacing })],
  ['slmult', value => ({ isMultiple: value === 1 })],
  ['keep', () => ({ keepsTogether: true })],
  ['keepn', () => ({ keepsWithNext: true })],
  ['widctlpar', () => ({ partsSingleLines: false })],
  ['nowidctlpar', () => ({ partsSingleLines: true })],
  ['pagebb', () => ({ breaksBefore: true })],
  ['rtlpar', () => ({ isRightToLeft: true })],
  ['ltrpar', () => ({ isRightToLeft: false })],
  ['tqr', tab('right')],
  ['tqc', tab('center')],
  ['tqdec', tab('decimal')],
  ['tldot', leader('dot')],
  ['tlhyph', leader('hyphen')],
  ['tlul', leader('underscore')],
  ['tlth', leader('heavy')],
  ['tlmdot', leader('middleDot')],
  ['tx', addTab],
  ['s', style => ({ style })],
  ['outlinelevel', outlineLevel => ({ outlineLevel })],
  ['ls', list => ({ list })],
  ['ilvl', level => ({ level })],
  ['cbpat', background => ({ background })],
  ['cfpat', pointColor => ({ pointColor })],
  ['shading', points => ({ points })],
  ['intbl', (_, { depth = 0 }) => ({ depth: Math.max(1, depth) })],
  ['itap', depth => ({ depth })],
  ['brdrt', border('top')],
  ['brdrl', border('left')],
  ['brdrb', border('bottom')],
  ['brdrr', border('right')],
  ['brdrbtw', border('between')],
  ['box', border('top', 'left', 'bottom', 'right')],
])

/** Undefined where the word says nothing of paragraphs. */
export function changeParagraph(
  format: ParagraphFormat,
  word: string,
  value: number | undefined,
): ParagraphFormat | undefined {
  if (word === 'pard') return {}
  const change = changes.get(word)
  // A missing number counts as 0: `li` alone means no indent, and `sbauto` alone gives false.
  // Borders get the value as it came.
  if (change) return { ...format, ...change(value ?? 0, format) }
  const place = changePlace(format.place, word, value ?? 0)
  if (place) return { ...format, place }
  const { sides = [], borders = {} } = format
  // One word changes all the sides named last, four of them after `box`. With no side named the
  // list stays empty, and the word is not taken.
  const lines = sides.flatMap(side => {
    const line = changeBorder(borders[side] ?? {}, word, value)
    return line ? [[side, line] as const] : []
  })
  return lines.length > 0
    ? { ...format, borders: { ...borders, ...Object.fromEntries(lines) } }
    : undefined
}

/** Only damaged files have more. */
const mostTabs = 64

/**
 * A function declaration, because `changes` refers to it further up. `mostTabs` is read only when
 * a `tx` comes, after it has been set.
 */
function addTab(
  position: number,
  { tabs = [], tabKind, tabLeader }: ParagraphFormat,
): ParagraphFormat {
  // The empty change still counts as an answer, so the word isn't tried as a place or border.
  if (tabs.length >= mostTabs) return {}
  const stop = { kind: tabKind ?? 'left', leader: tabLeader, position }
  // `tqr`, `tldot`, `tx720` give a right tab with dots at 720. Clearing both makes a following
  // `tx1440` a left tab without a leader.
  return { tabs: [...tabs, stop], tabKind: undefined, tabLeader: undefined }
}
