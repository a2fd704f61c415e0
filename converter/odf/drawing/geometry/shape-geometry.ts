import { makeElement } from '../../../xml/make-element.ts'
import { childrenNamed, type XmlElement } from '../../../xml/xml-element.ts'
import { emuPerHundredthMm } from '../../lengths.ts'
import type { Place } from '../place.ts'
import { readEnhancedPath } from './enhanced-path.ts'
import { Equations } from './equations.ts'
import { customGeometry, readViewBox, type ViewBox } from './outline-path.ts'
import { findModernPreset, findPreset, presetGeometry, usualSpace } from './preset-geometry.ts'
import { completePaths, type PathSize } from './shape-paths.ts'
import { moveToEnd, stretchBox } from './stretched-box.ts'

const usualBox: ViewBox = { left: 0, top: 0, width: usualSpace, height: usualSpace }

/**
 * Whether a shape without a view box of its own measures in `usualBox`. Free drawings and shapes from modern files use
 * the units of the page then.
 */
const hasUsualBox = (type: string) => type !== '' && !/non-primitive|^ooxml-/.test(type)

/** The outline that `draw:enhanced-geometry` describes. */
export function readShapeGeometry(geometry: XmlElement | undefined, place: Place): XmlElement {
  const { attributes = {} } = geometry ?? {}
  const type = attributes['draw:type'] ?? ''
  const modifiers = splitList(attributes['draw:modifiers']).map(text => Number(text) || 0)
  // Programs with more commands than others have their own path beside the one for these.
  const text = attributes['drawooo:enhanced-path'] ?? attributes['draw:enhanced-path']
  const space = readViewBox(attributes['svg:viewBox'])
  // In another space than the usual one, the path of a shape may leave its box, as that of a preset never does.
  const mayLeaveBox = Boolean(text && space && space.width !== usualSpace)
  const preset =
    findModernPreset(type, modifiers) ?? (mayLeaveBox ? undefined : findPreset(type, modifiers))
  if (preset) return preset
  if (!geometry || !text) return presetGeometry('rect')
  const written = space ?? (hasUsualBox(type) ? usualBox : boxOf(place))
  return makeOutline(geometry, { type, modifiers, text, written }, place)
}

interface WrittenOutline {
  readonly type: string
  readonly modifiers: readonly number[]
  /** its commands */
  readonly text: string
  /** the space that these measure in */
  readonly written: ViewBox
}

function makeOutline(
  geometry: XmlElement,
  { type, modifiers, text, written }: WrittenOutline,
  place: Place,
): XmlElement {
  const { attributes } = geometry
  const box = stretchBox(written, place, attributes)
  const values = new Equations(readFormulas(geometry), modifiers, constantsOf(box, place))
  const resolve = (operand: string, at: number) =>
    /^\d/.test(operand)
      ? moveToEnd(Number(operand), at % 2 === 0 ? 'x' : 'y', { written, stretched: box })
      : values.resolve(operand)
  const paths = readEnhancedPath(text, box, resolve, joinedArcs.test(type))
  const sizes = readPathSizes(attributes['drawooo:sub-view-size'])
  const area = splitList(attributes['draw:text-areas'])
  return customGeometry(
    completePaths(paths, type, sizes),
    area.length >= 4 ? textArea(area.map(resolve), box, place) : undefined,
  )
}

/** Arrows that are bent in space: files leave out that their edges go on from arc to arc. */
const joinedArcs = /^mso-spt10[2-5]$/

/** The parts of "10 20,30" */
const splitList = (text = ''): string[] => text.split(/[\s,]+/).filter(Boolean)

/** Each path of a shape from a modern file may measure in units of its own. */
function readPathSizes(text: string | undefined): (PathSize | undefined)[] {
  const numbers = splitList(text)
  return Array.from({ length: Math.floor(numbers.length / 2) }, (_, at) => {
    const [w = '', h = ''] = numbers.slice(2 * at, 2 * at + 2)
    return Number(w) > 0 && Number(h) > 0 ? { w, h } : undefined
  })
}

const boxOf = ({ width, height }: Place): ViewBox => ({
  left: 0,
  top: 0,
  width: Math.round(width / emuPerHundredthMm),
  height: Math.round(height / emuPerHundredthMm),
})

function readFormulas(geometry: XmlElement): Map<string, string> {
  const equations = childrenNamed(geometry, 'draw:equation')
  return new Map(
    equations.map(({ attributes }) => [
      attributes['draw:name'] ?? '',
      attributes['draw:formula'] ?? '0',
    ]),
  )
}

function constantsOf({ left, top, width, height }: ViewBox, place: Place): Map<string, number> {
  const { width: logWidth, height: logHeight } = boxOf(place)
  return new Map([
    ['pi', Math.PI],
    ['left', left],
    ['top', top],
    ['right', left + width],
    ['bottom', top + height],
    ['width', width],
    ['height', height],
    ['logwidth', logWidth],
    ['logheight', logHeight],
    ['hasstroke', 1],
    ['hasfill', 1],
  ])
}

/** The room for the shape's text, in the units of its place. */
function textArea(
  [left = 0, top = 0, right = 0, bottom = 0]: readonly number[],
  box: ViewBox,
  place: Place,
): XmlElement | undefined {
  if (right <= left || bottom <= top) return undefined
  const across = (x: number) => Math.round(((x - box.left) / (box.width || 1)) * place.width)
  const down = (y: number) => Math.round(((y - box.top) / (box.height || 1)) * place.height)
  return makeElement('a:rect', { l: across(left), t: down(top), r: across(right), b: down(bottom) })
}
