import { mostSeries } from '#office/drawing/chart/chart-json.ts'
import type { ReadingBudget } from '../../container/reading-budget.ts'
import { makeElement, value } from '../../xml/make-element.ts'
import type { XmlElement } from '../../xml/xml-element.ts'
import { readColor } from '../colors.ts'
import type { RecordReader } from '../record-reader.ts'
import { listRecords } from '../records.ts'
import type { WorkbookGlobals } from '../workbook-globals.ts'
import { axisElement, axisKind, reachesEnds } from './axes.ts'
import { readGroups } from './chart-groups.ts'
import {
  type ChartRecord,
  ChartRecordType,
  chartUnits,
  findAll,
  findFirst,
  readChartTree,
} from './chart-records.ts'
import { ChartValues } from './chart-values.ts'
import { linesBetween } from './lines-between.ts'
import { frameElement, plotFrame, textLook, textProperties, usualFrameElement } from './look.ts'
import {
  type ChartSeries,
  isScattered,
  labelFlag,
  type PointLabel,
  readStoredText,
  type SeriesGroup,
  seriesElement,
} from './series.ts'
import { parentOf, trendElements } from './trends.ts'

/** What a text of the chart belongs to, by number */
const textTarget = { chart: 1, valueAxis: 2, categoryAxis: 3, series: 4 } as const

/** Writes the part of a modern chart from the records that begin at a place of the workbook. */
export function makeChartPart(
  stream: Uint8Array,
  start: number,
  globals: WorkbookGlobals,
  budget: ReadingBudget,
): XmlElement {
  const records = readChartTree(listRecords(stream, start, globals.text, budget))
  return new ChartWriter(records, globals, budget).write()
}

class ChartWriter {
  readonly #globals: WorkbookGlobals
  readonly #budget: ReadingBudget
  readonly #values: ChartValues
  readonly #records: readonly ChartRecord[]
  readonly #series: readonly ChartSeries[]
  /** by the numbers of their groups */
  readonly #seriesOfGroups = new Map<number, ChartSeries[]>()
  /** by the series that they belong to: a chart may have thousands */
  readonly #labelTexts = new Map<number, { readonly text: ChartRecord; readonly point: number }[]>()

  constructor(root: readonly ChartRecord[], globals: WorkbookGlobals, budget: ReadingBudget) {
    this.#globals = globals
    this.#budget = budget
    this.#values = new ChartValues(root, globals)
    this.#records = findFirst(root, ChartRecordType.chart)?.children ?? []
    this.#series = findAll(this.#records, ChartRecordType.series)
      .slice(0, mostSeries)
      .map(({ children }, index) => ({ index, records: children }))
    for (const one of this.#series) {
      // Trend lines and error bars are stored as series of their own, which name the one that they belong to.
      if (parentOf(one.records) !== undefined) continue
      const group = findFirst(one.records, ChartRecordType.groupOfSeries)?.open().u16() ?? 0
      const members = this.#seriesOfGroups.get(group) ?? []
      members.push(one)
      this.#seriesOfGroups.set(group, members)
    }
    for (const text of findAll(this.#records, ChartRecordType.text)) {
      const target = findFirst(text.children, ChartRecordType.textTarget)?.open()
      // Each `u16` reads on: the kind of the target comes first, then its series and its point.
      if (target?.u16() !== textTarget.series) continue
      const series = target.u16()
      const texts = this.#labelTexts.get(series) ?? []
      texts.push({ text, point: target.u16() })
      this.#labelTexts.set(series, texts)
    }
  }

  write(): XmlElement {
    const axes = findAll(this.#records, ChartRecordType.axes).slice(0, 2)
    const groups = axes.flatMap(({ children }) => findAll(children, ChartRecordType.group))
    const legend = groups.flatMap(({ children }) => findAll(children, ChartRecordType.legend))[0]
    const ground = findFirst(axes[0]?.children, ChartRecordType.frame)
    const title = this.#findTitle(this.#records, textTarget.chart) ?? this.#makeAutomaticTitle()
    const settings = findFirst(this.#records, ChartRecordType.settings)?.open()
    const flags = settings?.u16() ?? settingFlag.visibleOnly
    const blanks = blankKinds[settings?.u8() ?? 0] ?? 'gap'
    const isPlotPlaced = (flags & settingFlag.ownPlace) !== 0
    return makeElement('c:chartSpace', {}, [
      value('c:date1904', this.#globals.from1904 ? 1 : 0),
      makeElement('c:chart', {}, [
        title,
        value('c:autoTitleDeleted', title ? 0 : 1),
        makeElement('c:plotArea', {}, [
          isPlotPlaced ? makePlotLayout(axes[0]) : undefined,
          ...axes.flatMap(({ children }, place) => this.#makePlot(children, place * 2)),
          ground && frameElement(ground, this.#globals, plotFrame),
        ]),
        legend && this.#makeLegend(legend, isPlotPlaced),
        value('c:plotVisOnly', flags & settingFlag.visibleOnly ? 1 : 0),
        value('c:dispBlanksAs', blanks),
      ]),
      frameElement(findFirst(this.#records, ChartRecordType.frame), this.#globals),
    ])
  }

  /** The groups of series on one pair of axes, then the two axes. `before` is how many axes other pairs have already. */
  #makePlot(records: readonly ChartRecord[], before: number): XmlElement[] {
    const [across, up] = [before + 1, before + 2]
    const groups = readGroups(records)
    const isScatter = groups.some(isScattered)
    const axes = findAll(records, ChartRecordType.axis)
    const axisOf = (kind: number) => axes.find(({ open }) => open().u16() === kind)
    const [acrossAxis, upAxis] = [axisOf(axisKind.categories), axisOf(axisKind.values)]
    const source = { globals: this.#globals, values: this.#values }
    return [
      ...groups.flatMap(group => {
        const series = this.#seriesOfGroups.get(group.number)
        if (!series) return []
        return makeElement(group.name, {}, [
          ...group.settings,
          value('c:varyColors', group.isVaried ? 1 : 0),
          ...series.map(one => this.#makeSeries(one, group)),
          ...linesBetween(group.records, this.#globals),
          value('c:axId', across),
          value('c:axId', up),
        ])
      }),
      axisElement(
        acrossAxis,
        {
          id: across,
          across: up,
          crossed: upAxis,
          isCategory: !isScatter,
          title: this.#findTitle(records, textTarget.categoryAxis),
        },
        source,
      ),
      axisElement(
        upAxis,
        {
          id: up,
          across,
          crossed: acrossAxis,
          isCategory: false,
          title: this.#findTitle(records, textTarget.valueAxis),
          reachesEnds: !isScatter && reachesEnds(acrossAxis),
        },
        source,
      ),
    ]
  }

  #makeSeries(series: ChartSeries, group: SeriesGroup): XmlElement {
    return seriesElement(series, group, {
      globals: this.#globals,
      values: this.#values,
      budget: this.#budget,
      labels: this.#listLabels(series.index),
      trends: trendElements(
        this.#series
          .map(({ records }) => records)
          .filter(records => parentOf(records) === series.index),
      ),
    })
  }

  /** Labels may be texts of the chart: those of a whole series as well as those of single points. */
  #listLabels(series: number): PointLabel[] {
    const texts = this.#labelTexts.get(series) ?? []
    return texts.map(({ text, point }) => {
      const record = text.open()
      record.skip(bytesBeforeFlags)
      const shown = record.u16()
      if (shown & textFlag.deleted) return { point, flags: 0, isDeleted: true }
      return {
        point,
        flags: toLabelFlags(shown),
        words: shown & textFlag.automatic ? undefined : readStoredText(text.children),
      }
    })
  }

  /** A chart of one series is titled like it, unless the title was removed. */
  #makeAutomaticTitle(): XmlElement | undefined {
    const title = findText(this.#records, textTarget.chart)
    const shown = this.#series.filter(({ records }) => parentOf(records) === undefined)
    const flags = title?.open()
    flags?.skip(bytesBeforeFlags)
    if (!title || !flags || flags.u16() & textFlag.deleted || shown.length !== 1) return undefined
    const look = this.#lookOf('a:defRPr', title) ?? makeElement('a:defRPr', { sz: 1000, b: 0 })
    return makeElement('c:title', {}, [textProperties(look)])
  }

  #findTitle(records: readonly ChartRecord[], kind: number): XmlElement | undefined {
    const title = findText(records, kind)
    const words = title && readStoredText(title.children)
    if (!words) return undefined
    const paragraphs = words
      .split('\n')
      .map(line =>
        makeElement('a:p', {}, [
          makeElement('a:r', {}, [this.#lookOf('a:rPr', title), makeElement('a:t', {}, [line])]),
        ]),
      )
    // A title that isn't level is turned as titles of its axis usually are.
    const room = makeElement('a:bodyPr', { rot: isLevel(title.open()) ? 0 : undefined })
    return makeElement('c:title', {}, [
      makeElement('c:tx', {}, [makeElement('c:rich', {}, [room, ...paragraphs])]),
    ])
  }

  #lookOf(name: string, text: ChartRecord): XmlElement | undefined {
    const record = text.open()
    // where it stands, and its ground
    record.skip(4)
    return textLook(name, text.children, readColor(record), this.#globals)
  }

  /**
   * Beside a plot area that somebody has placed, the legend stays where it was when the file was stored. Programs that
   * don't say where that is store a legend without a size.
   */
  #makeLegend({ open, children }: ChartRecord, isPlotPlaced: boolean): XmlElement {
    const record = open()
    // its left and top
    record.skip(8)
    const width = record.u32()
    // its height
    record.skip(4)
    const side = record.u8()
    // unused
    record.skip(1)
    const isAutomatic = (record.u16() & automaticPlace) !== 0
    const isPlaced = !isAutomatic || (isPlotPlaced && width > 0)
    const text = findFirst(children, ChartRecordType.text)
    const frame = findFirst(children, ChartRecordType.frame)
    return makeElement('c:legend', {}, [
      value('c:legendPos', legendSides[side] ?? 'r'),
      isPlaced ? makeLayout(open()) : undefined,
      frame ? frameElement(frame, this.#globals) : usualFrameElement(),
      textProperties(text && this.#lookOf('a:defRPr', text)),
    ])
  }
}

/** What is drawn for empty cells, and the sides that a legend stands at, by their numbers */
const blankKinds = ['gap', 'zero', 'span']
const legendSides = ['b', 'tr', 't', 'r', 'l']

/** of a legend */
const automaticPlace = 0x01
const settingFlag = { visibleOnly: 0x02, ownPlace: 0x08 } as const

function makeLayout(place: RecordReader): XmlElement {
  const sides = ['c:x', 'c:y', 'c:w', 'c:h'].map(name => value(name, place.u32() / chartUnits))
  return makeElement('c:layout', {}, [
    makeElement('c:manualLayout', {}, [
      value('c:layoutTarget', 'inner'),
      value('c:xMode', 'edge'),
      value('c:yMode', 'edge'),
      ...sides,
    ]),
  ])
}

/** The place of the axes, without their labels. */
function makePlotLayout(axes: ChartRecord | undefined): XmlElement | undefined {
  const record = axes?.open()
  // whether these are the first or the second pair of axes
  record?.skip(2)
  return record && makeLayout(record)
}

/** of a text: what it shows of a point, whether the program writes it by itself, and whether it was removed */
const textFlag = {
  value: 0x04,
  automatic: 0x10,
  deleted: 0x40,
  nameAndPercent: 0x0800,
  percent: 0x1000,
  name: 0x4000,
} as const

/** Texts and labels have different bits for the same parts of a point. */
function toLabelFlags(textFlags: number): number {
  const parts = ['value', 'nameAndPercent', 'percent', 'name'] as const
  return parts.reduce((all, part) => (textFlags & textFlag[part] ? all | labelFlag[part] : all), 0)
}

/** in the record of a text */
const bytesBeforeFlags = 24

/** Whether the file says that a text isn't turned. Older programs don't store it, and their texts may be. */
function isLevel(text: RecordReader): boolean {
  text.skip(bytesBeforeFlags)
  if (text.leftInPart < 8) return false
  // the flags, a colour, and more flags
  text.skip(6)
  return text.u16() === 0
}

const findText = (records: readonly ChartRecord[], kind: number): ChartRecord | undefined =>
  findAll(records, ChartRecordType.text).find(
    ({ children }) => findFirst(children, ChartRecordType.textTarget)?.open().u16() === kind,
  )
