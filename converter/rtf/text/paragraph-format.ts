import { lineSide } from '../../line-side.ts'
import { makeElement } from '../../xml/make-element.ts'
import type { XmlElement } from '../../xml/xml-element.ts'
import { type Border, changeBorder, makeBorder } from './border.ts'
import { changePlace, type FramePlace } from './frame-place.ts'
import { type Ground, makeGround } from './ground.ts'

interface TabStop {
  readonly kind: string
  readonly leader: string | undefined
  /** 1/20 pt */
  readonly position: number
}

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
  readonly keepsTogether?: boolean
  readonly keepsWithNext?: boolean
  readonly partsSingleLines?: boolean
  readonly breaksBefore?: boolean
  readonly isRightToLeft?: boolean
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

type Change = (value: number, format: ParagraphFormat) => ParagraphFormat

const align = (alignment: string): Change => {
  return () => ({ alignment })
}
const tab = (tabKind: string): Change => {
  return () => ({ tabKind })
}
const leader = (tabLeader: string): Change => {
  return () => ({ tabLeader })
}
const border = (...sides: readonly Side[]): Change => {
  const begun = Object.fromEntries(sides.map(side => [side, {}]))
  return (_, { borders }) => ({ sides, borders: { ...borders, ...begun } })
}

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
  if (change) return { ...format, ...change(value ?? 0, format) }
  const place = changePlace(format.place, word, value ?? 0)
  if (place) return { ...format, place }
  const { sides = [], borders = {} } = format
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

function addTab(
  position: number,
  { tabs = [], tabKind, tabLeader }: ParagraphFormat,
): ParagraphFormat {
  if (tabs.length >= mostTabs) return {}
  const stop = { kind: tabKind ?? 'left', leader: tabLeader, position }
  return { tabs: [...tabs, stop], tabKind: undefined, tabLeader: undefined }
}

export function makeParagraphProperties(
  format: ParagraphFormat,
  colors: readonly (string | undefined)[],
): XmlElement {
  const { style, outlineLevel, tabs, list, level = 0, borders } = format
  const alignment = lineSide(format.alignment, format.isRightToLeft)
  const flag = (name: string, isOn: boolean | undefined) => (isOn ? makeElement(name) : undefined)
  return makeElement('w:pPr', {}, [
    // The format has all that the style says. The name only tells which neighbours have the same style.
    style ? makeElement('w:pStyle', { 'w:val': `rtf ${style}` }) : undefined,
    format.place && makeElement('w:framePr', format.place),
    alignment ? makeElement('w:jc', { 'w:val': alignment }) : undefined,
    makeIndents(format),
    makeSpacing(format),
    outlineLevel === undefined ? undefined : makeElement('w:outlineLvl', { 'w:val': outlineLevel }),
    flag('w:contextualSpacing', format.joinsStyle),
    flag('w:keepLines', format.keepsTogether),
    flag('w:keepNext', format.keepsWithNext),
    format.partsSingleLines ? makeElement('w:widowControl', { 'w:val': 0 }) : undefined,
    flag('w:pageBreakBefore', format.breaksBefore),
    flag('w:bidi', format.isRightToLeft),
    tabs && makeElement('w:tabs', {}, tabs.map(makeTab)),
    list ? makeNumbering(list, level) : undefined,
    borders && makeBorders(borders, colors),
    makeGround(format, colors),
  ])
}

function makeIndents({ left, right, firstLine }: ParagraphFormat): XmlElement {
  const hangs = firstLine !== undefined && firstLine < 0
  return makeElement('w:ind', {
    'w:left': left,
    'w:right': right,
    ...(hangs ? { 'w:hanging': -firstLine } : { 'w:firstLine': firstLine }),
  })
}

function makeSpacing(format: ParagraphFormat): XmlElement {
  const { before, after, isBeforeFree, isAfterFree, lineSpacing, isMultiple } = format
  return makeElement('w:spacing', {
    'w:before': before,
    'w:after': after,
    'w:beforeAutospacing': isBeforeFree ? 1 : undefined,
    'w:afterAutospacing': isAfterFree ? 1 : undefined,
    ...(lineSpacing && {
      'w:line': Math.abs(lineSpacing),
      'w:lineRule': isMultiple ? 'auto' : lineSpacing < 0 ? 'exact' : 'atLeast',
    }),
  })
}

function makeTab({ kind, leader, position }: TabStop): XmlElement {
  return makeElement('w:tab', { 'w:val': kind, 'w:leader': leader, 'w:pos': position })
}

function makeNumbering(list: number, level: number): XmlElement {
  return makeElement('w:numPr', {}, [
    makeElement('w:ilvl', { 'w:val': level }),
    makeElement('w:numId', { 'w:val': list }),
  ])
}

function makeBorders(
  borders: NonNullable<ParagraphFormat['borders']>,
  colors: readonly (string | undefined)[],
): XmlElement {
  const lines = Object.entries(borders).map(([side, line]) => makeBorder(`w:${side}`, line, colors))
  return makeElement('w:pBdr', {}, lines)
}
