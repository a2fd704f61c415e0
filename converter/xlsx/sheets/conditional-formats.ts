import { readFlag } from '../../drawing/read-values.ts'
import { childElement, childrenNamed, ownText, type XmlElement } from '../../xml/xml-element.ts'
import { type Area, readAreas } from '../area.ts'
import type { FeatureJson } from '../sheet-json.ts'
import type { FormatOverlay } from '../styles/cell-format.ts'
import { readOverlay } from '../styles/cell-formats.ts'
import type { SheetColors } from '../styles/sheet-colors.ts'
import { firstCellOf, labelOf, type RuleOperands } from './rule-operands.ts'

export interface ConditionalFormatSource {
  readonly operands: RuleOperands
  readonly colors: SheetColors
  readonly overlays: readonly FormatOverlay[]
}

interface FoundRule {
  readonly rule: XmlElement
  readonly areas: readonly Area[]
}

/** The most important one first. Bars, scales and icons have no place in the engine. */
export function readConditionalFormats(
  root: XmlElement,
  source: ConditionalFormatSource,
): FeatureJson[] {
  return [
    ...findRules(root, 's'),
    ...childrenNamed(childElement(root, 's:extLst'), 's:ext').flatMap(findExtendedRules),
  ]
    .map((found, index) => ({ ...found, order: Number(found.rule.attributes.priority) || index }))
    .sort((a, b) => a.order - b.order)
    .flatMap(({ rule, areas }, index) => {
      const condition = areas.length ? readCondition(rule, areas, source.operands) : undefined
      const style = readStyle(rule, source)
      if (!condition || !Object.keys(style).length) return []
      return {
        cfId: String(index + 1),
        ...condition,
        style,
        ranges: areas.map(area => labelOf(area)),
      }
    })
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
): FeatureJson | undefined {
  const first = areas[0]!
  const { type = '', operator, text } = rule.attributes
  const formulas = [...childrenNamed(rule, 's:formula'), ...childrenNamed(rule, 'xm:f')]
  const [f1, f2] = formulas.map(formula => operands.read(ownText(formula), first))
  if (type === 'cellIs') {
    return f1 === undefined
      ? undefined
      : { type, op: operator, f1, ...(f2 !== undefined && { f2 }) }
  }
  if (textRules.has(type) && text !== undefined) return { type, op: type, text }
  const condition = writeCondition(rule, areas, firstCellOf(first)) ?? f1
  return condition === undefined ? undefined : { type: 'custom', f1: condition }
}

/** Rules whose condition isn't written out in the file. */
function writeCondition(
  { attributes }: XmlElement,
  areas: readonly Area[],
  cell: string,
): string | undefined {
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
