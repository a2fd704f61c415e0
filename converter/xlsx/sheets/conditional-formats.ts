import { sumBy } from 'es-toolkit'
import { readFlag } from '../../drawing/read-values.ts'
import { childElement, childrenNamed, ownText, type XmlElement } from '../../xml/xml-element.ts'
import { type Area, countCells, readAreas } from '../area.ts'
import type { FeatureJson } from '../sheet-json.ts'
import type { FormatOverlay } from '../styles/cell-format.ts'
import { readOverlay } from '../styles/cell-formats.ts'
import type { SheetColors } from '../styles/sheet-colors.ts'
import { type Condition, readCondition } from './rule-conditions.ts'
import { firstCellOf, labelOf, type RuleOperands, writeComparison } from './rule-operands.ts'
import { StoppingRules } from './stopping-rules.ts'

export interface ConditionalFormatSource {
  readonly operands: RuleOperands
  readonly colors: SheetColors
  readonly overlays: readonly FormatOverlay[]
}

interface FoundRule {
  readonly rule: XmlElement
  readonly areas: readonly Area[]
}

/** Where it holds, less important rules don't count. */
interface StoppingRule extends FoundRule {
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

  const { operands } = source
  const formats: FeatureJson[] = []
  const stopping = new StoppingRules<StoppingRule>()
  let cellCount = 0
  for (const [index, { rule, areas }] of rules.entries()) {
    if (areas.length === 0 || !readCondition(rule, areas, operands, areas[0]!)) continue
    cellCount += Math.min(sumBy(areas, countCells), widestCount)
    if (cellCount > mostCells) break
    const style = readStyle(rule, source)
    if (Object.keys(style).length) {
      const parts = stopping.split(areas, stop => !coversStyle(stop.style, style))
      for (const [number, part] of parts.entries()) {
        const first = part.areas[0]!
        const condition = readCondition(rule, areas, operands, first)!
        const tests = part.stops.map(stop =>
          writeTest(readCondition(stop.rule, stop.areas, operands, first)!, first),
        )
        formats.push({
          cfId: [index + 1, ...(number ? [number] : [])].join('.'),
          ...(tests.length ? stopCondition(condition, tests, first) : condition),
          style,
          ranges: part.areas.map(area => labelOf(area)),
        })
      }
    }
    if (readFlag(rule.attributes.stopIfTrue)) stopping.add({ rule, areas, style })
  }
  return formats
}

/** What both set is taken from the first one anyway. */
function coversStyle(first: FeatureJson, second: FeatureJson): boolean {
  return Object.keys(second).every(key => key in first)
}

/** The engine lets all rules count that hold, so the condition must say it. */
function stopCondition(condition: Condition, tests: readonly string[], first: Area): Condition {
  const stopped = tests.map(test => `IFERROR(${test},FALSE)`).join()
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
