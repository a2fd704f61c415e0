import { readFlag } from '../../drawing/read-values.ts'
import { childElement, childrenNamed, ownText, type XmlElement } from '../../xml/xml-element.ts'
import { type Area, cornerOf, readAreas } from '../area.ts'
import type { FeatureJson } from '../sheet-json.ts'
import type { FormatOverlay } from '../styles/cell-format.ts'
import { readOverlay } from '../styles/cell-formats.ts'
import type { SheetColors } from '../styles/sheet-colors.ts'
import {
  firstCellOf,
  labelOf,
  type Operand,
  type RuleOperands,
  writeComparison,
} from './rule-operands.ts'
import { writePeriodTest } from './time-periods.ts'

export interface ConditionalFormatSource {
  readonly operands: RuleOperands
  readonly colors: SheetColors
  readonly overlays: readonly FormatOverlay[]
}

interface FoundRule {
  readonly rule: XmlElement
  readonly areas: readonly Area[]
}

/** A condition of the engine. */
interface Condition {
  readonly type: string
  readonly op?: string | undefined
  readonly f1: Operand
  readonly f2?: Operand
  readonly text?: string | undefined
}

/** Where it holds, less important rules for the same cells don't count. */
interface StoppingRule {
  readonly ranges: string
  readonly test: string
  readonly style: FeatureJson
}

/** Cells of a rule: each that comes into view tries all rules for it, and a screen has no more. */
const widestCount = 10_000
/** Of all rules together. Others hold for no cell. */
const mostCells = 2000 * widestCount

/** The most important one first. Bars and icons have no place in the engine; `ColorScale` paints scales. */
export function readConditionalFormats(
  root: XmlElement,
  source: ConditionalFormatSource,
): FeatureJson[] {
  const rules = [
    ...findRules(root, 's'),
    ...childrenNamed(childElement(root, 's:extLst'), 's:ext').flatMap(findExtendedRules),
  ]
    .map((found, index) => ({ ...found, order: Number(found.rule.attributes.priority) || index }))
    .sort((a, b) => a.order - b.order)

  const formats: FeatureJson[] = []
  const stopping: StoppingRule[] = []
  let cellCount = 0
  for (const [index, { rule, areas }] of rules.entries()) {
    const condition = areas.length ? readCondition(rule, areas, source.operands) : undefined
    if (!condition) continue
    cellCount += Math.min(countCells(areas), widestCount)
    if (cellCount > mostCells) break
    const style = readStyle(rule, source)
    const ranges = areas.map(area => labelOf(area))
    if (Object.keys(style).length) {
      const list = ranges.join()
      const tests = stopping.filter(stop => stop.ranges === list && !coversStyle(stop.style, style))
      formats.push({
        cfId: String(index + 1),
        ...(tests.length ? stopCondition(condition, tests, areas[0]!) : condition),
        style,
        ranges,
      })
    }
    if (readFlag(rule.attributes.stopIfTrue)) {
      stopping.push({ ranges: ranges.join(), test: writeTest(condition, areas[0]!), style })
    }
  }
  return formats
}

function countCells(areas: readonly Area[]): number {
  return areas.reduce(
    (sum, { top, left, bottom, right }) => sum + (bottom - top + 1) * (right - left + 1),
    0,
  )
}

/** What both set is taken from the first one anyway. */
function coversStyle(first: FeatureJson, second: FeatureJson): boolean {
  return Object.keys(second).every(key => key in first)
}

/** The engine lets all rules count that hold, so the condition must say it. */
function stopCondition(
  condition: Condition,
  tests: readonly StoppingRule[],
  first: Area,
): Condition {
  const stopped = tests.map(({ test }) => `IFERROR(${test},FALSE)`).join()
  return { type: 'custom', f1: `AND(NOT(OR(${stopped})),${writeTest(condition, first)})` }
}

function writeTest({ type, op, f1, f2 }: Condition, first: Area): string {
  return type === 'cellIs' ? writeComparison(firstCellOf(first), op, f1, f2) : String(f1)
}

function findRules(parent: XmlElement, prefix: string): FoundRule[] {
  return childrenNamed(parent, `${prefix}:conditionalFormatting`).flatMap(group => {
    const extended = childElement(group, 'xm:sqref')
    const areas = readAreas(extended ? ownText(extended) : group.attributes.sqref)
    return childrenNamed(group, `${prefix}:cfRule`).map(rule => ({ rule, areas }))
  })
}

function findExtendedRules(extension: XmlElement): FoundRule[] {
  const list = childElement(extension, 'x14:conditionalFormattings')
  return list ? findRules(list, 'x14') : []
}

function readStyle(rule: XmlElement, { overlays, colors }: ConditionalFormatSource): FeatureJson {
  const own = childElement(rule, 'x14:dxf')
  const { font, fill } =
    (own ? readOverlay(own, colors) : overlays[Number(rule.attributes.dxfId)]) ?? {}
  return {
    ...(font?.c && { color: font.c }),
    ...(fill && { bgColor: fill }),
    ...(font?.b && { bold: true }),
    ...(font?.i && { italic: true }),
    ...(font?.s && { strike: true }),
    ...(font?.u && { underline: true }),
  }
}

const textRules: ReadonlySet<string> = new Set([
  'containsText',
  'notContainsText',
  'beginsWith',
  'endsWith',
])

function readCondition(
  rule: XmlElement,
  areas: readonly Area[],
  operands: RuleOperands,
): Condition | undefined {
  const first = areas[0]!
  const corner = cornerOf(areas)
  const { type = '', operator, text } = rule.attributes
  const [f1, f2] = [...childrenNamed(rule, 's:formula'), ...childrenNamed(rule, 'xm:f')]
    .map(ownText)
    .filter(formula => formula.trim() !== '')
    .map(formula => operands.read(formula, corner, first))
  if (type === 'cellIs') {
    return f1 === undefined
      ? undefined
      : { type, op: operator, f1, ...(f2 !== undefined && { f2 }) }
  }
  if (textRules.has(type) && f1 !== undefined) {
    const test = writePatternTest(type, text, firstCellOf(first))
    return { type, op: type, text, f1: test ?? String(f1) }
  }
  const condition = writeCondition(rule, areas, firstCellOf(first)) ?? f1
  // A constant is a condition, too: it always holds, or never.
  return condition === undefined ? undefined : { type: 'custom', f1: String(condition) }
}

/**
 * Files look for texts by SEARCH, in which "?" and "*" stand for others. That of the engine takes them for themselves,
 * unlike its COUNTIF.
 */
function writePatternTest(
  type: string,
  text: string | undefined,
  cell: string,
): string | undefined {
  const isAnywhere = type === 'containsText' || type === 'notContainsText'
  if (!isAnywhere || !text || !/[*?]/.test(text)) return undefined
  const isFound = type === 'containsText' ? '>0' : '=0'
  return `COUNTIF(${cell},"*${text.replaceAll('"', '""')}*")${isFound}`
}

/** A rule that compares cells with each other names all of its areas. With more of them it would never be done. */
const mostComparedAreas = 2000
const comparingRules: ReadonlySet<string> = new Set([
  'duplicateValues',
  'uniqueValues',
  'aboveAverage',
])

/** Rules whose condition isn't written out in the file. */
function writeCondition(
  { attributes }: XmlElement,
  areas: readonly Area[],
  cell: string,
): string | undefined {
  if (areas.length > mostComparedAreas && comparingRules.has(attributes.type ?? ''))
    return undefined
  const ranges = areas.map(area => labelOf(area, '$'))
  const list = ranges.join(',')
  const count = ranges.map(range => `COUNTIF(${range},${cell})`).join('+')
  switch (attributes.type) {
    case 'duplicateValues':
      return `AND(${cell}<>"",${count}>1)`
    case 'uniqueValues':
      return `AND(${cell}<>"",${count}=1)`
    case 'containsBlanks':
      return `LEN(TRIM(${cell}))=0`
    case 'notContainsBlanks':
      return `LEN(TRIM(${cell}))>0`
    case 'containsErrors':
      return `ISERROR(${cell})`
    case 'notContainsErrors':
      return `NOT(ISERROR(${cell}))`
    case 'timePeriod':
      return writePeriodTest(attributes.timePeriod, cell)
    case 'top10':
      return ranges.length === 1 ? writeRank(attributes, list, cell) : undefined
    case 'aboveAverage':
      return writeAverage(attributes, list, cell)
    default:
      return undefined
  }
}

function writeRank(
  { rank = '10', percent, bottom }: XmlElement['attributes'],
  range: string,
  cell: string,
): string {
  const share = `MAX(1,INT(COUNT(${range})*${Number(rank) || 10}/100))`
  const place = readFlag(percent) ? share : `MIN(COUNT(${range}),${Number(rank) || 10})`
  const test = readFlag(bottom)
    ? `${cell}<=SMALL(${range},${place})`
    : `${cell}>=LARGE(${range},${place})`
  return `AND(ISNUMBER(${cell}),${test})`
}

function writeAverage(
  { aboveAverage, equalAverage, stdDev }: XmlElement['attributes'],
  list: string,
  cell: string,
): string {
  const isBelow = aboveAverage !== undefined && !readFlag(aboveAverage)
  const deviations = Number(stdDev) || 0
  const limit = `AVERAGE(${list})${deviations ? `${isBelow ? '-' : '+'}${deviations}*STDEVP(${list})` : ''}`
  const sign = (isBelow ? '<' : '>') + (readFlag(equalAverage) ? '=' : '')
  return `AND(ISNUMBER(${cell}),${cell}${sign}${limit})`
}
