/*
 * Turns a shape into VML: a `v:group` if it has a coordinate space of its own, otherwise a
 * `v:shape` whose children carry fill, stroke, picture, letters and text. Members of a group go
 * back through `shapeElement`, so groups may nest, and the surroundings are handed down unchanged
 * to supply relationship ids and text blocks. The caller gives the place of the outermost shape,
 * while that of a member is worked out from its box.
 */
import type { Shape } from '../art/shape.ts'
import { option, type ShapeOptions } from '../art/shape-options.ts'
import { turnOf, uprightBox } from '../art/shape-place.ts'
import { makeElement } from '../xml/make-element.ts'
import type { XmlElement } from '../xml/xml-element.ts'
import { pathAttributes } from './path-attributes.ts'

/** What shapes refer to. */
export interface ShapeSurroundings {
  /** The relationship id of a picture, counted from 1. */
  pictureId(number: number): string | undefined
  /** The blocks of the text in a shape. */
  textOf(shape: Shape): readonly XmlElement[] | undefined
}

/** Declarations of a shape's place, such as "width:20pt". */
export type PlaceStyle = readonly string[]

/**
 * An inch has 914,400 EMU and 72 points, so a line width of 19,050 becomes 1.5pt.
 */
const emuPerPoint = 12_700

/** The shape in the older of the two forms that Word files have for drawings: it names the same things. */
export function shapeElement(
  shape: Shape,
  place: PlaceStyle,
  surroundings: ShapeSurroundings,
  others: readonly XmlElement[] = [],
): XmlElement {
  const { options, space } = shape
  const style = [...place, ...turnStyle(shape)]
  // A group takes only its place and turn from here; its own paint, name and text options are not
  // written. The size is kept at 1 or more, because members are scaled by it and zero would leave
  // them no scale.
  if (space) {
    return makeElement(
      'v:group',
      {
        style: style.join(';'),
        coordorigin: `${space.left},${space.top}`,
        coordsize: `${Math.max(1, space.width)},${Math.max(1, space.height)}`,
      },
      [...shape.members.map(member => memberElement(member, surroundings)), ...others],
    )
  }
  // The remainder folds higher numbers onto the three names: 4 gives "middle", like 1. A shape
  // that doesn't say it has its text at the top.
  const anchor = ['top', 'middle', 'bottom'][(options.number(option.textAnchor) ?? 0) % 3]
  const name = options.text(option.name)
  return makeElement(
    'v:shape',
    {
      ...(name && { id: name }),
      'o:spt': String(shape.preset),
      style: [...style, `v-text-anchor:${anchor}`].join(';'),
      ...pathAttributes(options),
      ...paintAttributes(options),
    },
    [
      ...fillElements(options, surroundings),
      strokeElement(options),
      ...pictureElements(shape, surroundings),
      ...letterElements(options),
      ...textElements(shape, surroundings),
      ...others,
    ],
  )
}

/**
 * The numbers have no unit, as they count in the `coordorigin` and `coordsize` of the group around
 * the member. One without a box is still written, starting from an empty box at 0,0.
 */
function memberElement(member: Shape, surroundings: ShapeSurroundings): XmlElement {
  const box = uprightBox(member.box ?? { left: 0, top: 0, width: 0, height: 0 }, member)
  const place = [`left:${box.left}`, `top:${box.top}`, `width:${box.width}`, `height:${box.height}`]
  return shapeElement(member, place, surroundings)
}

/**
 * Both flips together give "flip:xy". Without a turn or flip nothing is added to the style.
 */
function turnStyle({ options, flipH, flipV }: Shape): string[] {
  const degrees = turnOf(options)
  return [
    ...(degrees ? [`rotation:${degrees}`] : []),
    ...(flipH || flipV ? [`flip:${flipH ? 'x' : ''}${flipV ? 'y' : ''}`] : []),
  ]
}

/**
 * A flag has three states: undefined leaves the attribute out, so that the default of VML holds,
 * which is to fill and to stroke. A width of 0 is left out like a missing one.
 */
function paintAttributes(options: ShapeOptions): Record<string, string> {
  const isFilled = options.flag(option.fillFlags, 0x10)
  const isStroked = options.flag(option.lineFlags, 0x08)
  const fill = options.color(option.fillColor)
  const line = options.color(option.lineColor)
  const width = options.number(option.lineWidth)
  return {
    ...(isFilled !== undefined && { filled: isFilled ? 't' : 'f' }),
    ...(isStroked !== undefined && { stroked: isStroked ? 't' : 'f' }),
    ...(fill && { fillcolor: fill }),
    ...(line && { strokecolor: line }),
    ...(width && { strokeweight: `${width / emuPerPoint}pt` }),
  }
}

/** The fills from this number on run from one colour to another. */
const firstGradient = 4
const pictureFills = new Map([
  [2, 'tile'],
  [3, 'frame'],
])

/**
 * A gradient needs its second colour and a picture its relationship id; without them no type is
 * written and the plain `fillcolor` remains. The two can't meet, as the picture types lie below
 * `firstGradient`.
 */
function fillElements(options: ShapeOptions, surroundings: ShapeSurroundings): XmlElement[] {
  const type = options.number(option.fillType) ?? 0
  const opacity = options.number(option.fillOpacity)
  const second = options.color(option.fillBackColor)
  const picture = pictureFills.has(type)
    ? surroundings.pictureId(options.number(option.fillPicture) ?? 0)
    : undefined
  // The "f" marks 65536ths: 32768f is half opaque.
  const attributes = {
    ...(opacity !== undefined && { opacity: `${opacity}f` }),
    ...(type >= firstGradient && second && { type: 'gradient', color2: second }),
    ...(picture && { type: pictureFills.get(type)!, 'r:id': picture }),
  }
  return Object.keys(attributes).length > 0 ? [makeElement('v:fill', attributes)] : []
}

/**
 * The position is the number that the options store, so the order must stay. The same goes for
 * `lineEnds`.
 */
const dashStyles = [
  'solid',
  'shortdash',
  'shortdot',
  'shortdashdot',
  'shortdashdotdot',
  'dot',
  'dash',
  'longdash',
  'dashdot',
  'longdashdot',
  'longdashdotdot',
]
const lineEnds = ['none', 'block', 'classic', 'diamond', 'oval', 'open']

function strokeElement(options: ShapeOptions): XmlElement {
  // A missing number counts as 0, and one past the end of the list also gets the first name.
  const name = (names: readonly string[], id: number) => names[options.number(id) ?? 0] ?? names[0]!
  return makeElement('v:stroke', {
    dashstyle: name(dashStyles, option.lineDashes),
    startarrow: name(lineEnds, option.lineStart),
    endarrow: name(lineEnds, option.lineEnd),
  })
}

function pictureElements({ options }: Shape, surroundings: ShapeSurroundings): XmlElement[] {
  const number = options.number(option.picture) ?? 0
  const id = number > 0 ? surroundings.pictureId(number) : undefined
  if (!id) return []
  // Crops are 65536ths of the picture's size too: 16384f cuts a quarter off that side.
  const crop = (side: number) => `${options.number(side) ?? 0}f`
  return [
    makeElement('v:imagedata', {
      'r:id': id,
      cropleft: crop(option.cropLeft),
      croptop: crop(option.cropTop),
      cropright: crop(option.cropRight),
      cropbottom: crop(option.cropBottom),
    }),
  ]
}

/** Letters that are drawn as an outline. */
function letterElements(options: ShapeOptions): XmlElement[] {
  const string = options.text(option.letters)
  if (!string) return []
  // The name goes into a style list, where a semicolon or colon would be read as syntax. If
  // nothing is left of it, the style is omitted.
  const font = (options.text(option.letterFont) ?? '').replace(/[;:"]/g, '')
  return [makeElement('v:textpath', { string, ...(font && { style: `font-family:${font}` }) })]
}

function textElements(shape: Shape, surroundings: ShapeSurroundings): XmlElement[] {
  const blocks = surroundings.textOf(shape)
  if (!blocks) return []
  const { options } = shape
  // An empty entry keeps the default margin of its side, while 0 is written as "0pt". With only
  // the left one given as 91,440, the result is "7.2pt,,,".
  const inset = [option.textLeft, option.textTop, option.textRight, option.textBottom].map(side => {
    const emu = options.number(side)
    return emu === undefined ? '' : `${emu / emuPerPoint}pt`
  })
  const content = makeElement('w:txbxContent', {}, blocks)
  return [makeElement('v:textbox', { inset: inset.join() }, [content])]
}
