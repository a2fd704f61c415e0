import { mostOwnLooks } from '../../drawing/chart/chart-limits.ts'
import { makeElement, value } from '../../xml/make-element.ts'
import type { XmlElement } from '../../xml/xml-element.ts'
import { type ChartRecord, ChartRecordType, findFirst } from './chart-records.ts'

/** What stands at a point, or at all points of a series. */
export interface PointLabel {
  readonly point: number
  /** what it shows, in bits of `labelFlag` */
  readonly flags: number
  /** Nothing is shown, whatever labels before it say. */
  readonly isDeleted?: boolean
  /** its own text */
  readonly words?: string | undefined
}

/** Stands in place of a point's number in what holds for all points of a series. */
export const allPoints = 0xffff

/** Bits that tell what labels show. */
export const labelFlag = {
  value: 1,
  percent: 2,
  nameAndPercent: 4,
  name: 16,
  size: 32,
  series: 64,
} as const

const flagsOf = (labels: ChartRecord | undefined): number => labels?.open().u16() ?? 0

/** The labels that stand with the formats of single points. */
export function listOwnLabels(formats: readonly ChartRecord[]): PointLabel[] {
  return formats.flatMap(({ open, children }) => {
    const labels = findFirst(children, ChartRecordType.labels)
    const point = open().u16()
    return labels && point !== allPoints ? { point, flags: flagsOf(labels) } : []
  })
}

/** `usual` has the labels of points that nothing is said of. */
export function labelsElement(
  labels: readonly PointLabel[],
  usual: ChartRecord | undefined,
): XmlElement {
  const whole: PointLabel = { point: allPoints, flags: flagsOf(usual) }
  const byPoint = new Map([[allPoints, whole]])
  for (const label of labels) {
    const former = label.isDeleted ? undefined : byPoint.get(label.point)
    byPoint.set(label.point, former ? { ...label, flags: label.flags | former.flags } : label)
  }
  const { flags } = byPoint.get(allPoints)!
  byPoint.delete(allPoints)
  return makeElement('c:dLbls', {}, [
    ...[...byPoint.values()].slice(0, mostOwnLooks).map(pointLabelElement),
    ...shownParts(flags),
  ])
}

function pointLabelElement({ point, flags, words }: PointLabel): XmlElement {
  const run = words && makeElement('a:r', {}, [makeElement('a:t', {}, [words])])
  const rich = run && makeElement('c:rich', {}, [makeElement('a:p', {}, [run])])
  return makeElement('c:dLbl', {}, [
    value('c:idx', point),
    rich ? makeElement('c:tx', {}, [rich]) : undefined,
    ...shownParts(flags),
  ])
}

function shownParts(flags: number): XmlElement[] {
  const shows = (name: string, bits: number) => value(name, flags & bits ? 1 : 0)
  return [
    shows('c:showVal', labelFlag.value),
    shows('c:showPercent', labelFlag.percent | labelFlag.nameAndPercent),
    shows('c:showCatName', labelFlag.name | labelFlag.nameAndPercent),
    shows('c:showBubbleSize', labelFlag.size),
    shows('c:showSerName', labelFlag.series),
  ]
}
