/*
 * Builds the `a:gradFill` of a shape from its options. The colours come from the stored list if it
 * has at least two, or else from the two fill colours, and `withFocus` then arranges them. The
 * fill type decides between a gradient that runs out from an inner box and one that runs along an
 * angle.
 */
import { gradientDegrees, withFocus } from '../drawing/color/older-gradient.ts'
import { angleFromDegrees, shareUnit, unitsFromShare } from '../drawing/units.ts'
import { fixedUnit } from '../drawing/vml/read-vml-values.ts'
import { makeElement } from '../xml/make-element.ts'
import type { XmlElement } from '../xml/xml-element.ts'
import { listHeadSize } from './number-list.ts'
import { fillTypes, option, turningFillFlag } from './option-numbers.ts'
import type { PaintSource } from './paint-source.ts'
import type { ShapeOptions } from './shape-options.ts'
import { readStoredColor } from './stored-color.ts'
import { colorElement, shownColor, storedPaint } from './stored-paint.ts'

/** Of `fillType`: gradients that run from a place inside the shape to the sides of its place, or to its outline. */
const toSides = 5
const toOutline = 6

export function gradientElement(
  options: ShapeOptions,
  source: PaintSource,
  frames: 'rect' | 'shape',
): XmlElement {
  const ends = [
    stop(0, colorElement(storedPaint.fill, options, source)),
    stop(1, colorElement(storedPaint.fillEnd, options, source)),
  ]
  const between = readStops(options, source)
  // A single stored colour makes no gradient, so the two ends are used for it as for none.
  const colors = between.length > 1 ? between : ends
  // Stored in percent: 50 becomes 0.5.
  const focus = (options.number(option.fillFocus) ?? 0) / 100
  const type = options.number(option.fillType) ?? fillTypes.solid
  if (type === toSides || type === toOutline) {
    const side = (id: number) => unitsFromShare(options.fraction(id) ?? 0)
    // The stored right and lower places count from the left and top, but `a:fillToRect` wants
    // distances from its own sides. With left and right both at 0.25, `r` becomes three quarters,
    // and the box shrinks to a line a quarter of the way in.
    const inner = makeElement('a:fillToRect', {
      l: side(option.fillToLeft),
      t: side(option.fillToTop),
      r: shareUnit - side(option.fillToRight),
      b: shareUnit - side(option.fillToBottom),
    })
    const path = type === toOutline ? frames : 'rect'
    return gradient(withFocus(colors, focus), makeElement('a:path', { path }, [inner]))
  }
  const rotWithShape = options.flag(option.fillFlags, turningFillFlag) ? 1 : 0
  const angle = options.fraction(option.fillAngle) ?? 0
  // A turned gradient whose focus lies between its ends has the first colour there, others the last.
  const isTurned = angle < 0 && Math.abs(focus) < 1
  // At an angle below 0, a focus of 0.5 becomes -0.5, while 1 and -1 stay.
  const stops = withFocus(colors, isTurned ? -focus : focus)
  const ang = angleFromDegrees(gradientDegrees(angle))
  return gradient(stops, makeElement('a:lin', { ang, scaled: 1 }), { rotWithShape })
}

interface Stop {
  /** 0 to 1 */
  readonly at: number
  readonly color: XmlElement
}

const stop = (at: number, color: XmlElement): Stop => ({ at, color })

const gradient = (
  stops: readonly Stop[],
  direction: XmlElement,
  attributes: { readonly rotWithShape?: number } = {},
) =>
  makeElement('a:gradFill', attributes, [
    makeElement(
      'a:gsLst',
      {},
      stops.map(({ at, color }) => makeElement('a:gs', { pos: unitsFromShare(at) }, [color])),
    ),
    direction,
  ])

/** Bytes of a colour in a gradient, and then of its place there: four each */
const stopSize = 8

/** Colours between the first and the last one, with their places. */
function readStops(options: ShapeOptions, { colors }: PaintSource): Stop[] {
  const list = options.data(option.fillColors)
  if (!list || list.length < listHeadSize) return []
  // The count may promise more than the data holds: 30 bytes have room for (30 - 6) / 8 = 3
  // entries, even if it says 5.
  const count = Math.min(list.u16(0), Math.floor((list.length - listHeadSize) / stopSize))
  const [first, last] = [option.fillOpacity, option.fillBackOpacity].map(
    id => options.fraction(id) ?? 1,
  )
  return Array.from({ length: count }, (_, index) => {
    const entry = list.part(listHeadSize + index * stopSize, stopSize)
    const val = readStoredColor(entry.i32(0), options, colors) ?? 'ffffff'
    const at = entry.i32(4) / fixedUnit
    // Entries bring no opacity along, so it is worked out from their place: between 1 and 0.5, a
    // colour at 0.5 gets 0.75.
    return stop(at, shownColor(val, first! + (last! - first!) * at))
  })
}
