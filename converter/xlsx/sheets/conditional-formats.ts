import { sumBy } from 'es-toolkit'
import type { FeatureJson } from '#sheet/model/workbook/snapshot.ts'
import { readFlag } from '../../drawing/read-values.ts'
import { childElement, childrenNamed, ownText, type XmlElement } from '../../xml/xml-element.ts'
import { type Area, type Corner, countCells, readAreas } from '../area.ts'
import type { UncomputedCells } from '../cells/uncomputed-cells.ts'
import type { FormatOverlay } from '../styles/cell-format.ts'
import { readOverlay } from '../styles/cell-formats.ts'
import type { SheetColors } from '../styles/sheet-colors.ts'
import { type Condition, readCondition } from './rule-conditions.ts'
import { firstCellOf, labelOf, type RuleOperands, writeComparison } from './rule-operands.ts'
import { orderOf } from './rule-order.ts'
import { listShades } from './scale-shades.ts'
import { readStops, type Stop } from './scale-stops.ts'
import { StoppingRules } from './stopping-rules.ts'

export interface ConditionalFormatSource {
  readonly operands: RuleOperands
  readonly colors: SheetColors
  readonly overlays: readonly FormatOverlay[]
  readonly uncomputed: UncomputedCells
}

interface FoundRule {
  readonly rule: XmlElement
  readonly areas: readonly Area[]
}

/** Where it holds, less important rules don't count. */
interface StoppingRule extends FoundRule {
  readonly style: FeatureJson
}

/** The cells of a rule count up to this number: a rule is only tried for those in view, and a screen has no more. */
const widestCount = 10_000
/** For the cells of all rules of a sheet together, counted like this. Once there are more, further rules are left out. */
const mostCells = 2000 * widestCount

/** When the sheet has more formats than this, further colour scales are left out: each brings a format for every shade. */
const mostBeforeScale = 20_000

/**
 * Letters in the formulas of all shades of a sheet, which name all areas of their scale several times. Scales for which there
 * is no room are left out.
 */
const mostShadeLetters = 200_000

/** The most important one first. Bars and icons have no place in the engine; `ColorScales` paints most scales. */
export function readConditionalFormats(
  root: XmlElement,
  source: ConditionalFormatSource,
): FeatureJson[] {
  const rules = [
    ...findRules(root, 's'),
    ...childrenNamed(childElement(root, 's:extLst'), 's:ext').flatMap(findExtendedRules),
  ]
    .map((found, index) => ({ ...found, order: orderOf(found.rule, index) }))
    .sort((a, b) => a.order - b.order)

  const { operands } = source
  const formats: FeatureJson[] = []
  const stopping = new StoppingRules<StoppingRule>()
  const paintedScales = new StoppingRules<FoundRule>()
  let cellCount = 0
  let roomForShades = mostShadeLetters
  for (const [index, found] of rules.entries()) {
    const { rule, areas } = found
    if (areas.length === 0) continue
    const stops = readStops(rule, source.colors)
    if (stops && !source.uncomputed.isAnyIn(areas)) {
      paintedScales.add(found)
      continue
    }
    const looks = stops ? listShadeLooks(stops, areas) : [readLook(found, source)]
    const [firstLook] = looks
    if (!firstLook?.conditionAt(areas[0]!)) continue
    if (looks.length > 1 && formats.length > mostBeforeScale) continue
    cellCount += looks.length * Math.min(sumBy(areas, countCells), widestCount)
    if (cellCount > mostCells) break
    const written = looks
      .flatMap(look => partByScales(look, areas, paintedScales))
      .flatMap(part => writeLook(part.look, part.areas, stopping, operands))
    if (stops) {
      const letters = sumBy(written, ({ f1 }) => String(f1).length)
      if (letters > roomForShades) continue
      roomForShades -= letters
    }
    for (const [at, format] of written.entries()) {
      formats.push({ cfId: at > 0 ? `${index + 1}.${at}` : `${index + 1}`, ...format })
    }
    if (readFlag(rule.attributes.stopIfTrue)) stopping.add({ rule, areas, style: firstLook.style })
  }
  return formats
}

/** A format for each part of the areas in which the same rules stop this one. */
function writeLook(
  { style, conditionAt }: Look,
  areas: readonly Area[],
  stopping: StoppingRules<StoppingRule>,
  operands: RuleOperands,
): FeatureJson[] {
  if (Object.keys(style).length === 0) return []
  return stopping
    .split(areas, stop => !coversStyle(stop.style, style))
    .flatMap(part => {
      const first = part.areas[0]!
      const condition = conditionAt(first)
      // The formula of a rule may have no value in these cells. It doesn't hold there, nor does it stop others.
      if (!condition) return []
      const tests = part.stops.flatMap(stop => {
        const stopCondition = readCondition(stop.rule, stop.areas, operands, first)
        return stopCondition ? writeTest(stopCondition, first) : []
      })
      return {
        ...(tests.length ? withStops(condition, tests, first) : condition),
        style,
        ranges: part.areas.map(area => labelOf(area)),
      }
    })
}

/** What cells look like under a condition, which is written for one of them. */
interface Look {
  readonly style: FeatureJson
  readonly conditionAt: (tested: Corner) => Condition | undefined
}

function readLook({ rule, areas }: FoundRule, source: ConditionalFormatSource): Look {
  return {
    style: readStyle(rule, source),
    conditionAt: tested => readCondition(rule, areas, source.operands, tested),
  }
}

function listShadeLooks(stops: readonly Stop[], areas: readonly Area[]): readonly Look[] {
  return listShades(stops, areas).map(({ color, test }) => ({
    style: { bgColor: color },
    conditionAt: tested => ({ type: 'custom', f1: test(firstCellOf(tested)) }),
  }))
}

/**
 * `ColorScales` fills the cells themselves, and the engine draws the fill of any rule over that. So a rule that is less
 * important than a scale fills no numbers in the cells of both.
 */
function partByScales(
  look: Look,
  areas: readonly Area[],
  scales: StoppingRules<FoundRule>,
): readonly { readonly look: Look; readonly areas: readonly Area[] }[] {
  const { style, conditionAt } = look
  const { bgColor, ...others } = style
  const withoutNumbers = (tested: Corner) => {
    const condition = conditionAt(tested)
    return condition && withStops(condition, [`ISNUMBER(${firstCellOf(tested)})`], tested)
  }
  return scales
    .split(areas, () => bgColor !== undefined)
    .flatMap(part =>
      part.stops.length === 0
        ? { look, areas: part.areas }
        : [
            { look: { style: others, conditionAt }, areas: part.areas },
            { look: { style: { bgColor }, conditionAt: withoutNumbers }, areas: part.areas },
          ],
    )
}

/** Whether the more important format sets all that the other one does, which then can't be seen below it anyway. */
function coversStyle(first: FeatureJson, second: FeatureJson): boolean {
  return Object.keys(second).every(key => key in first)
}

/** The engine knows no rules that stop others, so the condition itself says that none of these holds. */
function withStops(condition: Condition, tests: readonly string[], first: Corner): Condition {
  const stopped = tests.map(test => `IFERROR(${test},FALSE)`).join()
  return { type: 'custom', f1: `AND(NOT(OR(${stopped})),${writeTest(condition, first)})` }
}

function writeTest({ type, op, f1, f2 }: Condition, first: Corner): string {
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
