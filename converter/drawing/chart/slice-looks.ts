import { childElement, childrenNamed, type XmlElement } from '../../xml/xml-element.ts'
import { cssColor } from '../color/paint-color.ts'
import type { ColorSource } from '../color/read-color.ts'
import { findFill } from '../read-fill.ts'
import { readInteger } from '../read-values.ts'
import type { DrawnLine } from './automatic-look.ts'
import { readBorder } from './border.ts'
import type { SeriesLook } from './chart-json.ts'
import { mostOwnLooks } from './chart-limits.ts'
import { readChartPaint, transparent } from './chart-paint.ts'
import type { ChartSource } from './chart-source.ts'
import { childValue, isOn, readNumber } from './child-values.ts'
import type { PlotGroup } from './plot-group.ts'
import { readPointFills, readPointLooks, shapeOf } from './point-looks.ts'

/** % of a ring's width */
const usualHole = 50
/** A larger hole would leave nothing of the ring. */
const largestHole = 90

/** How the slices of a pie or ring are filled, framed and placed. */
export function readSliceLooks(
  series: XmlElement,
  group: PlotGroup,
  count: number,
  source: ChartSource,
): SeriesLook {
  const properties = childElement(series, 'c:spPr')
  const own = readChartPaint(findFill(properties), source)
  const varies = !childElement(group.element, 'c:varyColors') || isOn(group.element, 'c:varyColors')
  const { colors, ...gradients } = readPointFills(
    series,
    count,
    source,
    at => own ?? source.look.fillOf(varies ? at : 0, count),
  )
  const hole = readNumber(childValue(group.element, 'c:holeSize')) ?? usualHole
  const firstAngle = readInteger(childValue(group.element, 'c:firstSliceAng')) % 360
  const isRing = group.element.name === 'c:doughnutChart'
  const ofSeries = readBorder(properties, source) ?? source.look.borderOf(0)
  // Where each slice has a border of its own, most of them are the same: the first one stands for all.
  const slices = childrenNamed(series, 'c:dPt')
  const ofSlice =
    slices[0] && slices.length >= count ? readBorder(shapeOf(slices[0]), source) : undefined
  const border = ofSlice ?? ofSeries
  return {
    pieColors: colors.map(color => color ?? transparent),
    ...gradients,
    firstAngle: firstAngle || undefined,
    // Only charts that came from OpenDocument files have it.
    isBackwards: childValue(group.element, 'c:clockwise') === '0' || undefined,
    ...readExplosion(series, count),
    holeSize: isRing ? Math.max(0, Math.min(largestHole, hole)) : undefined,
    pieBorderColor: border?.width ? cssColor(border.paint) : undefined,
    borderWidth: border?.width || undefined,
    sliceBorders: readSliceBorders(series, count, { border, ofSeries }, source),
  }
}

/** The borders of those slices that differ from `usual.border`. */
function readSliceBorders(
  series: XmlElement,
  count: number,
  usual: { readonly border?: DrawnLine; readonly ofSeries?: DrawnLine },
  source: ColorSource,
): SeriesLook['sliceBorders'] {
  const nameOf = (line: DrawnLine | undefined) =>
    line?.width ? `${cssColor(line.paint)} ${line.width}` : ''
  return readPointLooks(series, count, slice => {
    const own = readBorder(shapeOf(slice), source) ?? usual.ofSeries
    if (nameOf(own) === nameOf(usual.border)) return undefined
    return {
      borderColor: own ? cssColor(own.paint) : transparent,
      borderWidth: own?.width ?? 0,
    }
  })
}

/** % of the radius, as office programs allow it */
const furthestSlice = 400

/**
 * The engine moves all exploded slices by one distance, so this is the largest in the file. Slices that the file moves
 * by less than half of it stay with the others.
 */
function readExplosion(
  series: XmlElement,
  count: number,
): Pick<SeriesLook, 'explosion' | 'explodedSlices'> {
  const distanceOf = (element: XmlElement) => {
    const distance = childValue(element, 'c:explosion')
    if (distance === undefined) return undefined
    return Math.min(furthestSlice, Math.max(0, readInteger(distance)))
  }
  const own = readPointLooks(series, count, distanceOf)
  const ofSeries = distanceOf(series) ?? 0
  const distances = Array.from(
    { length: Math.min(count, mostOwnLooks) },
    (_, at) => own?.[at] ?? ofSeries,
  )
  const explosion = Math.max(0, ...distances)
  const isMoved = (distance: number) => distance > explosion / 2
  if (explosion === 0) return {}
  if (distances.every(isMoved)) return { explosion }
  return {
    explosion,
    explodedSlices: distances.flatMap((distance, at) => (isMoved(distance) ? [at] : [])),
  }
}
