import { value } from '../../xml/make-element.ts'
import type { XmlElement } from '../../xml/xml-element.ts'
import { type ChartRecord, ChartRecordType, findAll, findFirst } from './chart-records.ts'
import type { SeriesGroup } from './series.ts'

/** Series that are drawn in the same way, on the same axes */
export interface StoredGroup extends SeriesGroup {
  /** by which its series refer to it */
  readonly number: number
  readonly settings: readonly XmlElement[]
  readonly records: readonly ChartRecord[]
}

/** Each point has a colour of its own. */
const variedFlag = 1

/**
 * The groups on a pair of axes, of which `records` has the children. Only damaged files give a number twice: each further
 * group with it would repeat all series of the first.
 */
export function readGroups(records: readonly ChartRecord[]): readonly StoredGroup[] {
  const groups = new Map<number, StoredGroup>()
  for (const record of findAll(records, ChartRecordType.group)) {
    const group = readGroup(record)
    if (!groups.has(group.number)) groups.set(group.number, group)
  }
  return [...groups.values()]
}

function readGroup({ open, children }: ChartRecord): StoredGroup {
  const head = open()
  // unused
  head.skip(16)
  const isVaried = (head.u16() & variedFlag) !== 0
  const number = head.u16()
  const [kind] = children.flatMap(child => groupReaders.get(child.type)?.(child) ?? [])
  const { name, settings = [], isFilled = false }: GroupKind = kind ?? { name: 'c:barChart' }
  const format = findFirst(children, ChartRecordType.pointFormat)
  return { name, settings, isFilled, isVaried, format, number, records: children }
}

interface GroupKind {
  readonly name: string
  readonly settings?: readonly XmlElement[]
  /** Its lines have areas inside. */
  readonly isFilled?: boolean
}

/** of lines and areas */
const stackFlag = { stacked: 1, shares: 2 } as const
const barFlag = { lying: 1, stacked: 2, shares: 4 } as const

const grouping = (isStacked: boolean, showsShares: boolean) =>
  value('c:grouping', showsShares ? 'percentStacked' : isStacked ? 'stacked' : 'standard')

const stackedKind =
  (name: string, settings: readonly XmlElement[] = []) =>
  ({ open }: ChartRecord): GroupKind => {
    const flags = open().u16()
    const stacking = grouping((flags & stackFlag.stacked) !== 0, (flags & stackFlag.shares) !== 0)
    return { name, settings: [stacking, ...settings] }
  }

/** How the series of a group are drawn, by the record that tells it. */
const groupReaders: ReadonlyMap<number, (record: ChartRecord) => GroupKind> = new Map([
  [ChartRecordType.bars, readBars],
  [ChartRecordType.lines, stackedKind('c:lineChart', [value('c:marker', 1)])],
  [ChartRecordType.areas, stackedKind('c:areaChart')],
  // The engine draws surfaces as areas, and pies with a second one for small slices as a single pie.
  [ChartRecordType.surface, () => ({ name: 'c:areaChart' })],
  [ChartRecordType.pie, readPie],
  [ChartRecordType.partedPie, () => ({ name: 'c:pieChart' })],
  [ChartRecordType.scatter, readScatter],
  [ChartRecordType.radar, () => ({ name: 'c:radarChart' })],
  [
    ChartRecordType.filledRadar,
    () => ({ name: 'c:radarChart', settings: [value('c:radarStyle', 'filled')], isFilled: true }),
  ],
])

function readBars({ open }: ChartRecord): GroupKind {
  const record = open()
  // How far bars overlap is stored the other way round.
  const [overlap, gap, flags] = [-record.i16(), record.u16(), record.u16()]
  return {
    name: 'c:barChart',
    settings: [
      grouping((flags & barFlag.stacked) !== 0, (flags & barFlag.shares) !== 0),
      value('c:barDir', flags & barFlag.lying ? 'bar' : 'col'),
      value('c:gapWidth', gap),
      value('c:overlap', overlap),
    ],
  }
}

function readPie({ open }: ChartRecord): GroupKind {
  const record = open()
  const turn = value('c:firstSliceAng', record.u16())
  const hole = record.u16()
  if (hole === 0) return { name: 'c:pieChart', settings: [turn] }
  return { name: 'c:doughnutChart', settings: [turn, value('c:holeSize', hole)] }
}

/** The points of a scatter chart are bubbles. */
const bubblesFlag = 1

function readScatter({ open }: ChartRecord): GroupKind {
  const record = open()
  const scale = record.u16()
  // whether sizes are those of areas or of widths
  record.skip(2)
  if ((record.u16() & bubblesFlag) === 0) return { name: 'c:scatterChart' }
  return { name: 'c:bubbleChart', settings: [value('c:bubbleScale', scale)] }
}
