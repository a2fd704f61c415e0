/*
 * Turns the flat run of records that stores one chart in an old workbook into a `c:chartSpace`
 * element. The records are first nested into a tree, from which the writer's constructor collects
 * the series, the cached cell values and the label texts. Writing then goes from the whole chart
 * to each pair of axes, from there to the groups of series on it, and at last to the single
 * series. Series and groups meet only through numbers: a series names its group, and trend lines,
 * labels and cached points name the index of their series.
 */
import { mostSeries } from '#office/drawing/chart/chart-json.ts'
import type { ReadingBudget } from '../../container/reading-budget.ts'
import { makeElement, value } from '../../xml/make-element.ts'
import type { XmlElement } from '../../xml/xml-element.ts'
import { listRecords } from '../records.ts'
import type { WorkbookGlobals } from '../workbook-globals.ts'
import { axisElement, axisKind } from './axes.ts'
import { reachesEnds } from './axis-scales.ts'
import { readGroups } from './chart-groups.ts'
import {
  type ChartRecord,
  ChartRecordType,
  findAll,
  findFirst,
  readChartTree,
} from './chart-records.ts'
import { ChartValues } from './chart-values.ts'
import { LabelTexts } from './label-texts.ts'
import { layoutElement } from './layout.ts'
import { legendElement } from './legend.ts'
import { linesBetween } from './lines-between.ts'
import { frameElement, plotFrame } from './look.ts'
import { type ChartSeries, isScattered, type SeriesGroup, seriesElement } from './series.ts'
import { textTarget } from './text-records.ts'
import { automaticTitle, titleElement } from './titles.ts'
import { parentOf, trendElements } from './trends.ts'

/** Writes the part of a modern chart from the records that begin at a place of the workbook. */
export function makeChartPart(
  stream: Uint8Array,
  start: number,
  globals: WorkbookGlobals,
  budget: ReadingBudget,
): XmlElement {
  // Nesting comes first because `findFirst` and `findAll` look only at the list they are given,
  // never deeper.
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
  readonly #labels: LabelTexts

  constructor(root: readonly ChartRecord[], globals: WorkbookGlobals, budget: ReadingBudget) {
    this.#globals = globals
    this.#budget = budget
    // Takes the whole root, since cached cells are looked for beside the chart record, while all
    // the other lookups here start from its children.
    this.#values = new ChartValues(root, globals)
    // Without a chart record the list stays empty, so no series and no axes are written.
    this.#records = findFirst(root, ChartRecordType.chart)?.children ?? []
    // The index is a series' place among all the stored ones, trend lines and error bars included.
    // Numbering after these are sorted out would shift it, and parents, labels and cached points
    // would then go to the wrong series.
    this.#series = findAll(this.#records, ChartRecordType.series)
      .slice(0, mostSeries)
      .map(({ children }, index) => ({ index, records: children }))
    for (const one of this.#series) {
      // Trend lines and error bars are stored as series of their own, which name the one that they belong to.
      if (parentOf(one.records) !== undefined) continue
      // A series that names no group goes to group 0.
      const group = findFirst(one.records, ChartRecordType.groupOfSeries)?.open().u16() ?? 0
      const members = this.#seriesOfGroups.get(group) ?? []
      members.push(one)
      this.#seriesOfGroups.set(group, members)
    }
    this.#labels = new LabelTexts(this.#records)
  }

  write(): XmlElement {
    // At most two pairs of axes are written. Their places 0 and 1 become 0 and 2 axes before them,
    // so the ids are 1 and 2, then 3 and 4.
    const axes = findAll(this.#records, ChartRecordType.axes).slice(0, 2)
    const groups = axes.flatMap(({ children }) => findAll(children, ChartRecordType.group))
    // Legends are stored inside groups, but a chart gets one: the first found in any group.
    const legend = groups.flatMap(({ children }) => findAll(children, ChartRecordType.legend))[0]
    const ground = findFirst(axes[0]?.children, ChartRecordType.frame)
    const title = this.#makeTitle()
    const settings = findFirst(this.#records, ChartRecordType.settings)?.open()
    // The flags have to be read before the byte for empty cells, as both come from one reader that
    // moves on. A chart without settings shows visible cells only and leaves gaps.
    const flags = settings?.u16() ?? settingFlag.visibleOnly
    const blanks = blankKinds[settings?.u8() ?? 0] ?? 'gap'
    // Flags of 0x0a, for example, set both bits: visible cells only, and a plot area with its own
    // place. The legend needs this too, to decide whether it keeps its stored place.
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
        legend && legendElement(legend, isPlotPlaced, this.#globals),
        value('c:plotVisOnly', flags & settingFlag.visibleOnly ? 1 : 0),
        value('c:dispBlanksAs', blanks),
      ]),
      frameElement(findFirst(this.#records, ChartRecordType.frame), this.#globals),
    ])
  }

  #makeTitle(): XmlElement | undefined {
    const title = titleElement(this.#records, textTarget.chart, this.#globals)
    // Trend lines and error bars don't count, so one series with a trend line still gets the
    // automatic title. With two series or none, only a stored title is used.
    const shown = this.#series.filter(({ records }) => parentOf(records) === undefined)
    if (title || shown.length !== 1) return title
    return automaticTitle(this.#records, this.#globals)
  }

  /** The groups of series on one pair of axes, then the two axes. `before` is how many axes other pairs have already. */
  #makePlot(records: readonly ChartRecord[], before: number): XmlElement[] {
    const [across, up] = [before + 1, before + 2]
    const groups = readGroups(records)
    // One scatter group is enough to make the horizontal axis of the whole pair one of values
    // instead of categories.
    const isScatter = groups.some(isScattered)
    const axes = findAll(records, ChartRecordType.axis)
    const axisOf = (kind: number) => axes.find(({ open }) => open().u16() === kind)
    // Either may be undefined. Both axes are written all the same, because the groups refer to
    // both ids.
    const [acrossAxis, upAxis] = [axisOf(axisKind.categories), axisOf(axisKind.values)]
    const source = { globals: this.#globals, values: this.#values }
    return [
      ...groups.flatMap(group => {
        // A group that no series names is left out, though it has already counted for `isScatter`.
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
          title: titleElement(records, textTarget.categoryAxis, this.#globals),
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
          title: titleElement(records, textTarget.valueAxis, this.#globals),
          reachesEnds: !isScatter && reachesEnds(acrossAxis),
        },
        source,
      ),
    ]
  }

  /**
   * Trend lines and error bars are found by searching all series for those whose parent is this
   * index, so they are written within their parent.
   */
  #makeSeries(series: ChartSeries, group: SeriesGroup): XmlElement {
    return seriesElement(series, group, {
      globals: this.#globals,
      values: this.#values,
      budget: this.#budget,
      labels: this.#labels.listOf(series.index),
      trends: trendElements(
        this.#series
          .map(({ records }) => records)
          .filter(records => parentOf(records) === series.index),
      ),
    })
  }
}

/** What is drawn for empty cells, by number */
const blankKinds = ['gap', 'zero', 'span']

const settingFlag = { visibleOnly: 0x02, ownPlace: 0x08 } as const

/** The place of the axes, without their labels. */
function makePlotLayout(axes: ChartRecord | undefined): XmlElement | undefined {
  const record = axes?.open()
  // whether these are the first or the second pair of axes
  record?.skip(2)
  // The next four numbers are left, top, width and height in units of 1/4000 of the chart: a
  // stored 1000 becomes 0.25.
  return record && layoutElement(record)
}
