import type { LabelConfig } from '../config/label.ts'
import { closeBy } from './labels-beside.ts'
import { getWidest } from './measure-lines.ts'
import { findDirections, type LabelledSlice, type PieShape } from './slice-label-places.ts'
import { type TextOptions, toTextOptions } from './text-options.ts'

/** In px; `x` and `y` are the way from the middle of the pie to the middle of the label. */
interface LabelBox {
  readonly x: number
  readonly y: number
  readonly width: number
  readonly height: number
}

/** From the highest letters of a line to its lowest, in sizes of its text. The usual room between lines isn't in it. */
const lineHeight = 1.1

/** px that a label may reach beyond its room above or below the pie: too little to meet what stands there */
const mostExcess = 4

/** px that a pie has above and below it for labels which stand around it */
export function getHeightAround(label: LabelConfig): number {
  const lines = label.getShowCat() && label.getSeparator() === '\n' ? 2 : 1
  return lines * lineHeight * toTextOptions(label.ensureTextStyle()).fontSize
}

interface RoomAround {
  /** px from the middle of the pie to either side of the chart */
  readonly aside: number
  /** px from there up and down */
  readonly upright: number
  /** px around each text, on a ground of its own */
  readonly padding: number
  /** whether the label of the slice at this place stands inside it instead */
  readonly isInside: (at: number) => boolean
}

/**
 * Where labels stand that touch the pie from outside, each in the direction of its slice: px from the point halfway
 * between the middle and the edge of the pie, where the library has them by itself. Undefined for other labels, and for
 * all at a side of the pie where one of them would leave the chart or cover another.
 */
export function placeLabelsAround(
  slices: readonly LabelledSlice[],
  style: TextOptions,
  shape: PieShape,
  { aside, upright, padding, isInside }: RoomAround,
): ([x: number, y: number] | undefined)[] {
  const directions = findDirections(slices, shape)
  const boxes = slices.map(({ label }, at): LabelBox | undefined => {
    if (isInside(at) || !label) return undefined
    const lines = label.split('\n')
    const size = {
      width: getWidest(lines, style) + 2 * padding,
      height: lines.length * lineHeight * style.fontSize + 2 * padding,
    }
    const { x, y } = directions[at]!
    const distance = findDistance(size, { x, y }, shape.radius + closeBy)
    return { x: x * distance, y: y * distance, ...size }
  })
  const fits = (box: LabelBox) =>
    Math.abs(box.x) + box.width / 2 <= aside &&
    Math.abs(box.y) + box.height / 2 <= upright + mostExcess
  const isFull = (isLeft: boolean) =>
    boxes.some((one, at) => {
      if (!one || one.x < 0 !== isLeft) return false
      return !fits(one) || boxes.some((other, place) => place !== at && other && meets(one, other))
    })
  const [left, right] = [isFull(true), isFull(false)]
  return boxes.map((box, at) => {
    if (!box || (box.x < 0 ? left : right)) return undefined
    const { x, y } = directions[at]!
    return [box.x - (x * shape.radius) / 2, box.y - (y * shape.radius) / 2]
  })
}

/** px from the middle of a circle to that of the closest box in this direction which is outside of the circle */
function findDistance(
  { width, height }: Pick<LabelBox, 'width' | 'height'>,
  { x, y }: { readonly x: number; readonly y: number },
  radius: number,
): number {
  let [near, far] = [radius, radius + width / 2 + height / 2]
  // Half a px is near enough.
  while (far - near > 0.5) {
    const middle = (near + far) / 2
    const aside = Math.max(0, Math.abs(x * middle) - width / 2)
    const above = Math.max(0, Math.abs(y * middle) - height / 2)
    if (Math.hypot(aside, above) < radius) near = middle
    else far = middle
  }
  return far
}

const meets = (one: LabelBox, other: LabelBox): boolean =>
  Math.abs(one.x - other.x) < (one.width + other.width) / 2 &&
  Math.abs(one.y - other.y) < (one.height + other.height) / 2
