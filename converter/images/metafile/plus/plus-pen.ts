import { short } from '../outline.ts'
import type { SvgDrawing } from '../svg-drawing.ts'
import { usualDashes, widthAttributes } from '../tool-attributes.ts'
import { type PlusBrush, readBrush } from './plus-brush.ts'
import { defineCap, type PlusCap, plainCap, readCap } from './plus-cap.ts'
import type { Ink } from './plus-ink.ts'
import { PlusReader } from './plus-reader.ts'

/** What lines are drawn with. */
export interface PlusPen {
  readonly kind: 'pen'
  readonly brush: PlusBrush
  readonly width: number
  /** the number of the unit that its width is in; `unitsInInch` in `plus-painter.ts` has their lengths */
  readonly unit: number
  /** of both ends, as SVG has but one: what the file says of the start */
  readonly cap: string
  readonly join: string
  readonly start: PlusCap | undefined
  readonly end: PlusCap | undefined
  /** in widths of the line */
  readonly dashes: readonly number[]
  /** Dashes have round ends, within their length. */
  readonly hasRoundDashes: boolean
}

const roundCap = 2
const caps = new Map([
  [1, 'square'],
  [roundCap, 'round'],
])
const joins = ['miter', 'bevel', 'round']

export function readPen(reader: PlusReader): PlusPen {
  reader.skipVersion()
  reader.skip(1) // always 0
  const flags = reader.u32()
  const unit = reader.u32()
  const width = reader.f32()
  const optional = <Value>(bit: number, read: () => Value): Value | undefined =>
    flags & bit ? read() : undefined
  // What isn't kept has to be read nevertheless: all stands in this order.
  optional(0x1, () => reader.matrix())
  const cap = optional(0x2, () => reader.i32())
  const end = optional(0x4, () => reader.i32())
  const join = optional(0x8, () => reader.i32()) ?? 0
  optional(0x10, () => reader.f32()) // how far corners may reach
  const style = optional(0x20, () => reader.i32()) ?? 0
  const dashCap = optional(0x40, () => reader.i32())
  optional(0x80, () => reader.f32()) // where in its dashes a line begins
  const dashes = optional(0x100, () => reader.numbers(reader.u32()))
  optional(0x200, () => reader.i32()) // on which side of its points a line is
  optional(0x400, () => reader.numbers(reader.u32())) // several lines side by side
  const readOwnCap = () => readCap(new PlusReader(reader.bytes(reader.u32())))
  const ownStart = optional(0x800, readOwnCap)
  const ownEnd = optional(0x1000, readOwnCap)
  return {
    kind: 'pen',
    brush: readBrush(reader),
    width,
    unit,
    cap: caps.get(cap ?? 0) ?? 'butt',
    join: joins[join] ?? 'miter',
    start: ownStart ?? plainCap(cap),
    end: ownEnd ?? plainCap(end),
    dashes: dashes ?? usualDashes.get(style) ?? [],
    hasRoundDashes: dashCap === roundCap,
  }
}

/** `widthUnit` is the length of the pen's unit, in px. */
export function strokeOf(
  { width, cap, join, start, end, dashes, hasRoundDashes }: PlusPen,
  widthUnit: number,
  { paint, opacity }: Ink,
  drawing: SvgDrawing,
): string {
  const px = Math.abs(width) * widthUnit
  // Browsers put round ends behind the dashes.
  const rounding = hasRoundDashes ? 1 : 0
  const lengths = dashes.map((length, at) => {
    const own = at % 2 ? length + rounding : Math.max(0, length - rounding)
    return short(own * Math.max(px, 1))
  })
  const dashCap = hasRoundDashes ? 'round' : 'butt'
  return (
    ` stroke="${paint}"${widthAttributes(px)}` +
    (opacity < 1 ? ` stroke-opacity="${short(opacity)}"` : '') +
    (start ? ` marker-start="${defineCap(start, paint, drawing)}"` : '') +
    (end ? ` marker-end="${defineCap(end, paint, drawing)}"` : '') +
    ` stroke-linecap="${lengths.length ? dashCap : cap}" stroke-linejoin="${join}"` +
    (lengths.length ? ` stroke-dasharray="${lengths.join(' ')}"` : '')
  )
}
