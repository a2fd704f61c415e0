import { escapeXml } from '#common/markup/escape-xml.ts'
import { cornerOf, readAreas } from '../../../xlsx/area.ts'
import { firstCellOf } from '../../../xlsx/sheets/rule-operands.ts'
import { childrenNamed, elements, type XmlElement } from '../../../xml/xml-element.ts'
import { readColor } from '../../lengths.ts'
import { type Condition, noShift, readCondition, type Shift } from './condition.ts'
import { plainRanges } from './plain-ranges.ts'

/** Gives the number of a look that rules put over that of cells. */
export type OverlayFinder = (style: string) => number

/** `text` is a formula, too. */
const textTests: ReadonlyMap<string, (cell: string, text: string) => string> = new Map([
  ['contains-text', (cell, text) => `NOT(ISERROR(SEARCH(${text},${cell})))`],
  ['not-contains-text', (cell, text) => `ISERROR(SEARCH(${text},${cell}))`],
  ['begins-with', (cell, text) => `LEFT(${cell},LEN(${text}))=${text}`],
  ['ends-with', (cell, text) => `RIGHT(${cell},LEN(${text}))=${text}`],
])

/** Rules that need no more than a few attributes. */
const plainTests: ReadonlyMap<string, string> = new Map([
  ['duplicate', 'type="duplicateValues"'],
  ['unique', 'type="uniqueValues"'],
  ['is-error', 'type="containsErrors"'],
  ['is-no-error', 'type="notContainsErrors"'],
  ['above-average', 'type="aboveAverage"'],
  ['below-average', 'type="aboveAverage" aboveAverage="0"'],
  ['above-equal-average', 'type="aboveAverage" equalAverage="1"'],
  ['below-equal-average', 'type="aboveAverage" aboveAverage="0" equalAverage="1"'],
])

/** How each rule differs from that for the greatest values */
const rankTests: ReadonlyMap<string, string> = new Map([
  ['top-elements', ''],
  ['bottom-elements', ' bottom="1"'],
  ['top-percent', ' percent="1"'],
  ['bottom-percent', ' percent="1" bottom="1"'],
])

/** Writes the rules of a sheet's own list, the newer way to have them. */
export function writeListedFormats(table: XmlElement, overlayOf: OverlayFinder): readonly string[] {
  const lists = childrenNamed(table, 'calcext:conditional-formats')
  return lists
    .flatMap(list => childrenNamed(list, 'calcext:conditional-format'))
    .flatMap(format => {
      const ranges = plainRanges(format.attributes['calcext:target-range-address'])
      const cell = cellFor(ranges)
      const rules = elements(format).flatMap(rule => {
        const { name, attributes } = rule
        if (name === 'calcext:color-scale') return writeScale(rule)
        const style = attributes['calcext:apply-style-name'] ?? attributes['calcext:style']
        if (!style) return []
        if (name === 'calcext:date-is') {
          return writePeriod(attributes['calcext:date'] ?? '', overlayOf(encodeName(style)))
        }
        const condition = readCondition(attributes['calcext:value'] ?? '', noShift)
        return name === 'calcext:condition' && condition
          ? writeRule(condition, overlayOf(encodeName(style)), cell)
          : []
      })
      return writeFormat(ranges, rules)
    })
}

/** Writes the rules that the cells' own styles have (`style:map`). */
export function writeStyleFormats(
  style: XmlElement,
  ranges: string,
  overlayOf: OverlayFinder,
  shiftFrom: (base: string | undefined) => Shift,
): readonly string[] {
  const cell = cellFor(ranges)
  const rules = childrenNamed(style, 'style:map').flatMap(({ attributes }) => {
    const shift = shiftFrom(attributes['style:base-cell-address'])
    const condition = readCondition(attributes['style:condition'] ?? '', shift)
    const look = attributes['style:apply-style-name']
    return condition && look ? writeRule(condition, overlayOf(look), cell) : []
  })
  return writeFormat(ranges, rules)
}

/** The first cell of some ranges, for which formulas of their rules are written. */
function cellFor(ranges: string): string {
  const areas = readAreas(ranges)
  return areas.length ? firstCellOf(cornerOf(areas)) : ''
}

/** The sheet's list names a style as people see it, such as "My look". The style itself is called "My_20_look". */
function encodeName(name: string): string {
  return name.replace(/[^\p{L}\p{N}.-]/gu, sign => `_${sign.codePointAt(0)!.toString(16)}_`)
}

function writeFormat(ranges: string, rules: readonly string[]): string[] {
  if (rules.length === 0 || ranges === '') return []
  const sqref = escapeXml(ranges)
  return [`<conditionalFormatting sqref="${sqref}">${rules.join('')}</conditionalFormatting>`]
}

/** `cell` is the one that the rule is written for. */
function writeRule(
  { name, isOfLength, operator, operands }: Condition,
  overlay: number,
  cell: string,
): string[] {
  const rule = (attributes: string, ...formulas: string[]) => {
    const content = formulas.map(formula => `<formula>${escapeXml(formula)}</formula>`).join('')
    return [`<cfRule dxfId="${overlay}" ${attributes}>${content}</cfRule>`]
  }
  // Only what people may type is tested by its length. Office programs colour nothing by it.
  if (isOfLength) return []
  const [first = '', second = ''] = operands
  if (name === 'compare') return operator ? rule(`type="cellIs" operator="${operator}"`, first) : []
  if (name === 'between') return rule('type="cellIs" operator="between"', first, second)
  if (name === 'not-between') return rule('type="cellIs" operator="notBetween"', first, second)
  if (name === 'formula-is' || name === 'is-true-formula') return rule('type="expression"', first)
  const text = textTests.get(name)
  if (text) return rule('type="expression"', text(cell, first))
  const plain = plainTests.get(name)
  if (plain) return rule(plain)
  const rank = rankTests.get(name)
  return rank === undefined ? [] : rule(`type="top10" rank="${Number(first) || 10}"${rank}`)
}

/** Modern files call "last-week" "lastWeek". */
function writePeriod(date: string, overlay: number): string {
  const period = date.replace(/-(.)/g, (_, letter: string) => letter.toUpperCase())
  return `<cfRule dxfId="${overlay}" type="timePeriod" timePeriod="${escapeXml(period)}"/>`
}

const stopKinds: ReadonlyMap<string, string> = new Map([
  ['minimum', 'min'],
  ['maximum', 'max'],
  ['percent', 'percent'],
  ['percentile', 'percentile'],
  ['number', 'num'],
])

function writeScale(scale: XmlElement): string[] {
  const entries = childrenNamed(scale, 'calcext:color-scale-entry').slice(0, 3)
  const stops = entries.map(({ attributes }) => {
    const kind = stopKinds.get(attributes['calcext:type'] ?? '') ?? 'num'
    // Not every value is a number: scales with formulas are left out where these rules are read.
    return `<cfvo type="${kind}" val="${escapeXml(attributes['calcext:value'] ?? '')}"/>`
  })
  const colors = entries.map(({ attributes }) => {
    return `<color rgb="${readColor(attributes['calcext:color']) ?? 'ffffff'}"/>`
  })
  const content = stops.join('') + colors.join('')
  return [`<cfRule type="colorScale"><colorScale>${content}</colorScale></cfRule>`]
}
