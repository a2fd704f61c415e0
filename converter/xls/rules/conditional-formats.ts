import { escapeXml } from '#common/markup/escape-xml.ts'
import { makeElement } from '../../xml/make-element.ts'
import type { XmlElement } from '../../xml/xml-element.ts'
import { writeFormula } from '../formulas/formula-text.ts'
import type { RecordReader } from '../record-reader.ts'
import { laterHeadSize } from '../records.ts'
import type { WorkbookGlobals } from '../workbook-globals.ts'
import { readCellOverlay, readExactOverlay } from './cell-overlay.ts'
import { type CellRanges, readRanges } from './cell-ranges.ts'
import { readColorScale } from './color-scale.ts'
import { comparisons } from './comparisons.ts'
import { readLaterRule, type StoredRule, stopBit } from './later-rule.ts'

const ruleKind = { comparison: 1, formula: 2, colorScale: 3, rank: 5 } as const

interface Rule {
  readonly ranges: string
  /** what `cfRule` says of its kind, as in `type="expression"` */
  readonly attributes: string
  readonly content: string
  /** the number of its look */
  readonly overlay?: number
  /** Where it holds, the rules after it don't count. */
  stops: boolean
  /** 1 for the most important one; programs before 2007 only know their order. */
  priority?: number
}

interface RuledCells extends CellRanges {
  /** in the order of the file, as later records name them by their place; undefined for a rule that isn't read */
  readonly rules: (Rule | undefined)[]
}

/** The looks that cells get by what they hold. Each list of cells comes before its rules. */
export class ConditionalFormats {
  readonly #globals: WorkbookGlobals
  /** the looks of the whole workbook's rules, which name theirs by its place here */
  readonly #overlays: XmlElement[]
  readonly #rules: Rule[] = []
  /** by their numbers */
  readonly #lists = new Map<number, RuledCells>()
  /** the cells that the next rule is for */
  #cells: RuledCells | undefined

  constructor(globals: WorkbookGlobals, overlays: XmlElement[]) {
    this.#globals = globals
    this.#overlays = overlays
  }

  readCells(record: RecordReader): void {
    this.#cells = undefined
    // how many rules follow
    record.skip(2)
    // The lowest bit is a flag.
    const number = record.u16() >> 1
    // the area around all ranges
    record.skip(8)
    const ranges = readRanges(record)
    if (!ranges) return
    this.#cells = { ...ranges, rules: [] }
    this.#lists.set(number, this.#cells)
  }

  readRule(record: RecordReader): void {
    const cells = this.#cells
    if (!cells) return
    const { rules } = cells
    const place = rules.push(undefined) - 1
    const kind = record.u8()
    const operator = record.u8()
    const sizes = [record.u16(), record.u16()]
    // In programs before 2007, cells take the look of the first rule that holds.
    const overlay = readCellOverlay(record)
    const stored = { kind, operator, sizes, overlay, formulas: record, stops: true }
    rules[place] = this.#addRule(stored, cells)
  }

  /** What programs since 2007 say of a rule beside what older ones read. */
  readAddition(record: RecordReader): void {
    record.skip(laterHeadSize)
    const isForNextRule = record.u32() !== 0
    const list = this.#lists.get(record.u16())
    if (isForNextRule) {
      this.#cells = list
      return
    }
    const rule = list?.rules[record.u16()]
    if (!rule) return
    // what kind of rule it is, in two ways
    record.skip(2)
    rule.priority = record.u16()
    rule.stops = (record.u8() & stopBit) !== 0
    const hasLook = record.u8() !== 0
    const size = hasLook ? record.u32() : 0
    if (size > 0 && rule.overlay !== undefined) {
      this.#overlays[rule.overlay] = readExactOverlay(record, size)
    }
  }

  readLaterCells(record: RecordReader): void {
    record.skip(laterHeadSize)
    this.readCells(record)
  }

  /** Of the kinds that came in 2007, sheets show colour scales and ranks. */
  readLaterRule(record: RecordReader): void {
    if (!this.#cells) return
    const { ranges, first } = this.#cells
    const stored = readLaterRule(record)
    const { kind, settings, look, lookSize, stops, priority } = stored
    if (kind === ruleKind.colorScale) {
      // Before the scale stand settings for other kinds of rules.
      settings.skip(settings.u8())
      const content = readColorScale(settings, first, this.#globals)
      this.#rules.push({ ranges, attributes: 'type="colorScale"', content, stops, priority })
      return
    }
    const overlay = lookSize > 0 ? readExactOverlay(look, lookSize) : makeElement('s:dxf')
    if (kind === ruleKind.rank) {
      const rank = { ranges, attributes: readRank(settings), content: '', stops, priority }
      this.#rules.push({ ...rank, overlay: this.#overlays.push(overlay) - 1 })
      return
    }
    const rule = this.#addRule({ ...stored, overlay }, this.#cells)
    if (rule) rule.priority = priority
  }

  /** Undefined for a kind that sheets don't show. */
  #addRule(
    { kind, operator, sizes, overlay, formulas, stops }: StoredRule,
    { ranges, first }: CellRanges,
  ): Rule | undefined {
    if (kind !== ruleKind.comparison && kind !== ruleKind.formula) return undefined
    const written = sizes
      .filter(size => size > 0)
      .map(size => writeFormula({ size, record: formulas }, first, this.#globals))
    // Rules count them from 1.
    const comparison = comparisons[operator - 1] ?? 'equal'
    const rule: Rule = {
      ranges,
      attributes:
        kind === ruleKind.comparison
          ? `type="cellIs" operator="${comparison}"`
          : 'type="expression"',
      content: written.map(formula => `<formula>${escapeXml(formula)}</formula>`).join(''),
      overlay: this.#overlays.push(overlay) - 1,
      stops,
    }
    this.#rules.push(rule)
    return rule
  }

  /** Rules for the same cells stand together: each would name these again, and files may have thousands of both. */
  write(): readonly string[] {
    const rulesOf = new Map<string, string[]>()
    for (const [index, rule] of this.#rules.entries()) {
      const { ranges, attributes, content, overlay, stops, priority = index + 1 } = rule
      const look = overlay === undefined ? '' : ` dxfId="${overlay}"`
      const stop = stops ? ' stopIfTrue="1"' : ''
      const rules = rulesOf.get(ranges) ?? []
      rulesOf.set(ranges, rules)
      rules.push(`<cfRule ${attributes}${look} priority="${priority}"${stop}>${content}</cfRule>`)
    }
    return Array.from(
      rulesOf,
      ([ranges, rules]) =>
        `<conditionalFormatting sqref="${ranges}">${rules.join('')}</conditionalFormatting>`,
    )
  }
}

/** The highest cells, or the lowest: so many of them, or so many percent. */
function readRank(settings: RecordReader): string {
  // the size of the settings
  settings.skip(1)
  const flags = settings.u8()
  const [isHigh, isShare] = [(flags & 1) !== 0, (flags & 2) !== 0]
  return `type="top10" rank="${settings.u16()}" percent="${isShare ? 1 : 0}" bottom="${isHigh ? 0 : 1}"`
}
