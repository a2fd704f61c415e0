import type { BinaryView } from '../container/binary-view.ts'
import { noFill } from '../drawing/color/no-paint.ts'
import { gradientDegrees, withFocus } from '../drawing/color/older-gradient.ts'
import { angleFromDegrees, shareUnit, unitsFromShare } from '../drawing/units.ts'
import { fixedUnit } from '../drawing/vml/read-vml-values.ts'
import { pictureFrame, presetOfNumber } from '../drawing/vml/shape-numbers.ts'
import { makeElement } from '../xml/make-element.ts'
import type { XmlElement } from '../xml/xml-element.ts'
import { listHeadSize } from './number-list.ts'
import { patternName } from './pattern-name.ts'
import { arc, type Shape } from './shape.ts'
import {
  filledFlag,
  fillTypes,
  option,
  type ShapeOptions,
  turningFillFlag,
} from './shape-options.ts'
import { readStoredColor } from './stored-color.ts'
import type { StoredPicture } from './stored-picture.ts'

/** What the paint of shapes refers to. */
export interface PaintSource {
  /** "rrggbb" of the colours that files name by number */
  readonly colors: readonly string[]
  /** The relationship id of a picture, counted from 1. */
  pictureId(number: number): string | undefined
  /** The relationship id of a picture that a shape stores itself, as a record. */
  ownPictureId?(picture: BinaryView): string | undefined
  /** The picture of this number, counted from 1. */
  pictureOf(number: number): StoredPicture | undefined
}

/** Shapes that show a picture are painted only where they say so. */
export const isPainted = ({ preset }: Shape) => preset !== pictureFrame

/** Whether the shape shows the part of the page's background that lies behind it. */
export function showsBackground(shape: Shape): boolean {
  return isFilled(shape) && shape.options.number(option.fillType) === fillTypes.behind
}

const isFilled = (shape: Shape) =>
  shape.options.flag(option.fillFlags, filledFlag) ?? (isPainted(shape) && shape.preset !== arc)

export function fillElement(shape: Shape, source: PaintSource): XmlElement {
  if (!isFilled(shape)) return noFill
  const { options } = shape
  const type = options.number(option.fillType) ?? fillTypes.solid
  const paint = colorElement(storedPaint.fill, options, source)
  if (type === fillTypes.texture || type === fillTypes.picture) {
    const own = options.data(option.fillPicture)
    const picture = own
      ? source.ownPictureId?.(own)
      : source.pictureId(options.number(option.fillPicture) ?? 0)
    const layout = type === fillTypes.texture ? 'a:tile' : 'a:stretch'
    if (picture) return pictureElement('a:blipFill', picture, [makeElement(layout)])
  }
  if (type === fillTypes.pattern) {
    const ground = colorElement(storedPaint.ground, options, source)
    const picture = source.pictureOf(options.number(option.fillPicture) ?? 0)
    const prst = picture?.extension === 'bmp' ? patternName(picture.bytes) : 'pct50'
    return makeElement('a:pattFill', { prst }, [
      makeElement('a:fgClr', {}, [paint]),
      makeElement('a:bgClr', {}, [ground]),
    ])
  }
  const frames = isBox(shape) ? 'rect' : 'shape'
  return plainFill(options, source, frames) ?? makeElement('a:solidFill', {}, [paint])
}

/** Whether the outline is that of the shape's place, with round corners or without: unknown ones are drawn so, too. */
const isBox = ({ preset }: Shape) =>
  /^(?:rect|roundRect)$/.test(presetOfNumber.get(preset) ?? 'rect')

/**
 * One colour, or several that run into each other. Undefined for pictures and patterns. `frames` is for colours that
 * spread from a place inside: they form rectangles, or smaller copies of the shape's outline.
 */
export function plainFill(
  options: ShapeOptions,
  source: PaintSource,
  frames: 'rect' | 'shape' = 'rect',
): XmlElement | undefined {
  const type = options.number(option.fillType) ?? fillTypes.solid
  if (type >= fillTypes.firstGradient && type < fillTypes.behind) {
    return gradientElement(options, source, frames)
  }
  if (type > fillTypes.solid) return undefined
  const color = colorElement(storedPaint.fill, options, source)
  return makeElement('a:solidFill', {}, [color])
}

export function pictureElement(
  name: string,
  id: string,
  layout: readonly XmlElement[],
  effects: readonly XmlElement[] = [],
): XmlElement {
  return makeElement(name, {}, [makeElement('a:blip', { 'r:embed': id }, effects), ...layout])
}

/** The options that have the colour and opacity of one thing, and its colour where the shape says none */
interface StoredPaint {
  readonly color: number
  readonly opacity: number
  readonly missing: string
}

export const storedPaint = {
  fill: { color: option.fillColor, opacity: option.fillOpacity, missing: 'ffffff' },
  /** the last colour of a gradient */
  fillEnd: { color: option.fillBackColor, opacity: option.fillBackOpacity, missing: 'ffffff' },
  /** the colour behind a pattern */
  ground: { color: option.fillBackColor, opacity: option.fillOpacity, missing: 'ffffff' },
  line: { color: option.lineColor, opacity: option.lineOpacity, missing: '000000' },
} satisfies Record<string, StoredPaint>

export function colorElement(
  { color, opacity, missing }: StoredPaint,
  options: ShapeOptions,
  { colors }: PaintSource,
): XmlElement {
  const value = options.number(color)
  const val = (value !== undefined && readStoredColor(value, options, colors)) || missing
  return shownColor(val, options.fraction(opacity) ?? 1)
}

function shownColor(val: string, opacity: number): XmlElement {
  const alpha = makeElement('a:alpha', { val: unitsFromShare(opacity) })
  return makeElement('a:srgbClr', { val }, opacity < 1 ? [alpha] : [])
}

/** Of `fillType`: gradients that run from a place inside the shape to the sides of its place, or to its outline. */
const toSides = 5
const toOutline = 6

function gradientElement(
  options: ShapeOptions,
  source: PaintSource,
  frames: 'rect' | 'shape',
): XmlElement {
  const ends = [
    stop(0, colorElement(storedPaint.fill, options, source)),
    stop(1, colorElement(storedPaint.fillEnd, options, source)),
  ]
  const between = readStops(options, source)
  const colors = between.length > 1 ? between : ends
  const focus = (options.number(option.fillFocus) ?? 0) / 100
  const type = options.number(option.fillType) ?? fillTypes.solid
  if (type === toSides || type === toOutline) {
    const side = (id: number) => unitsFromShare(options.fraction(id) ?? 0)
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
  const count = Math.min(list.u16(0), Math.floor((list.length - listHeadSize) / stopSize))
  const [first, last] = [option.fillOpacity, option.fillBackOpacity].map(
    id => options.fraction(id) ?? 1,
  )
  return Array.from({ length: count }, (_, index) => {
    const entry = list.part(listHeadSize + index * stopSize, stopSize)
    const val = readStoredColor(entry.i32(0), options, colors) ?? 'ffffff'
    const at = entry.i32(4) / fixedUnit
    return stop(at, shownColor(val, first! + (last! - first!) * at))
  })
}
