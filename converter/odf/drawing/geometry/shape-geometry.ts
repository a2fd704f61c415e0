import { getPresetShape } from '#office/drawing/presets/preset-shapes.ts'
import { shareUnit } from '../../../drawing/units.ts'
import { makeElement } from '../../../xml/make-element.ts'
import { childrenNamed, elements, type XmlElement } from '../../../xml/xml-element.ts'
import { emuPerHundredthMm } from '../../lengths.ts'
import type { Place } from '../place.ts'
import { readEnhancedPath } from './enhanced-path.ts'
import { Equations } from './equations.ts'
import { customGeometry, readViewBox, type ViewBox } from './outline-path.ts'
import { moveToEnd, stretchBox } from './stretched-box.ts'

/** Shapes that modern files know too, where nothing is to be said of them but their name. */
const presets: ReadonlyMap<string, string> = new Map([
  ['rectangle', 'rect'],
  ['ellipse', 'ellipse'],
  ['circle', 'ellipse'],
  ['diamond', 'diamond'],
  ['right-triangle', 'rtTriangle'],
  ['flowchart-process', 'flowChartProcess'],
  ['flowchart-decision', 'flowChartDecision'],
  ['flowchart-terminator', 'flowChartTerminator'],
  ['flowchart-document', 'flowChartDocument'],
  ['flowchart-predefined-process', 'flowChartPredefinedProcess'],
  ['flowchart-connector', 'flowChartConnector'],
  ['heart', 'heart'],
])

/** Shapes whose one changeable length is a share of 21600 in OpenDocument and of 100000 in modern files. */
const adjustedPresets: ReadonlyMap<string, string> = new Map([
  ['round-rectangle', 'roundRect'],
  ['isosceles-triangle', 'triangle'],
])
const usualSpace = 21_600
/** of `usualSpace`, at the corners of a round rectangle that doesn't say it */
const usualRadius = 3600
const usualBox: ViewBox = { left: 0, top: 0, width: usualSpace, height: usualSpace }

/**
 * Whether a shape without a view box of its own measures in `usualBox`. Free drawings and shapes from modern files use
 * the units of the page then.
 */
const hasUsualBox = (type: string) => type !== '' && !/non-primitive|^ooxml-/.test(type)

export const presetGeometry = (
  name: string,
  adjusts: Readonly<Record<string, number>> = {},
): XmlElement =>
  makeElement('a:prstGeom', { prst: name }, [
    makeElement(
      'a:avLst',
      {},
      Object.entries(adjusts).map(([name, value]) =>
        makeElement('a:gd', { name, fmla: `val ${Math.round(value)}` }),
      ),
    ),
  ])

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
  const box = stretchBox(written, place, attributes)
  const values = new Equations(readFormulas(geometry), modifiers, constantsOf(box, place))
  const resolve = (operand: string, at: number) =>
    /^\d/.test(operand)
      ? moveToEnd(Number(operand), at % 2 === 0 ? 'x' : 'y', { written, stretched: box })
      : values.resolve(operand)
  const sizes = readPathSizes(attributes['drawooo:sub-view-size'])
  const paths = readEnhancedPath(text, box, resolve, joinedArcs.test(type)).map((path, at) => {
    const fill = path.attributes.fill ?? litSides.get(type)?.[at]
    return makeElement(path.name, { ...path.attributes, fill, ...sizes[at] }, path.children)
  })
  const area = splitList(attributes['draw:text-areas'])
  return customGeometry(
    type === 'non-primitive' ? paths : withLinesInFront(paths),
    area.length >= 4 ? textArea(area.map(resolve), box, place) : undefined,
  )
}

/**
 * The edges within a shape, such as those of a scroll's rolls, may come before the area that they are seen on. Drawings
 * that are no kind of shape mean the order that they have.
 */
function withLinesInFront(paths: readonly XmlElement[]): readonly XmlElement[] {
  const isLine = (path: XmlElement) => elements(path).at(-1)?.name !== 'a:close'
  const lastArea = paths.findLastIndex(path => !isLine(path))
  const covered = new Set(
    paths.filter((path, at) => at < lastArea && isLine(path) && path.attributes.stroke !== '0'),
  )
  return covered.size === 0
    ? paths
    : [
        ...paths.map(path => (covered.has(path) ? changed(path, { stroke: 0 }) : path)),
        ...Array.from(covered, path => changed(path, { fill: 'none' })),
      ]
}

const changed = (
  { name, attributes, children }: XmlElement,
  look: Readonly<Record<string, string | number>>,
) => makeElement(name, { ...attributes, ...look }, children)

const darkBehind = [undefined, 'darkenLess', 'darkenLess']

/** The light on the parts of older shapes, of which their outlines say nothing. */
const litSides: ReadonlyMap<string, readonly (string | undefined)[]> = new Map([
  ['can', [undefined, 'lighten']],
  ['cube', [undefined, 'lightenLess', 'darkenLess']],
  ['quad-bevel', [undefined, 'lightenLess', 'darken', 'darkenLess', 'lighten']],
  // a bevelled octagon, which has no other name
  ['col-60da8460', [undefined, 'darkenLess', 'darken', 'darken', 'lightenLess', 'lighten']],
  // a bevelled diamond
  ['col-502ad400', [undefined, 'darkenLess', 'darken', 'darkenLess', 'lighten']],
  ['smiley', darkBehind],
  ['paper', darkBehind],
  ['vertical-scroll', darkBehind],
  ['horizontal-scroll', darkBehind],
  ...[102, 103, 104, 105].map(kind => [`mso-spt${kind}`, darkBehind] as const),
])

/** Arrows that are bent in space: files leave out that their edges go on from arc to arc. */
const joinedArcs = /^mso-spt10[2-5]$/

/** The parts of "10 20,30" */
const splitList = (text = ''): string[] => text.split(/[\s,]+/).filter(Boolean)

/** Each path of a shape from a modern file may measure in units of its own. */
function readPathSizes(text: string | undefined): ({ w: string; h: string } | undefined)[] {
  const numbers = splitList(text)
  return Array.from({ length: Math.floor(numbers.length / 2) }, (_, at) => {
    const [w = '', h = ''] = numbers.slice(2 * at, 2 * at + 2)
    return Number(w) > 0 && Number(h) > 0 ? { w, h } : undefined
  })
}

function findPreset(type: string, modifiers: readonly number[]): XmlElement | undefined {
  const plain = presets.get(type)
  if (plain) return presetGeometry(plain)
  const adjusted = adjustedPresets.get(type)
  if (!adjusted) return undefined
  const usual = adjusted === 'triangle' ? usualSpace / 2 : usualRadius
  const share = (modifiers[0] ?? usual) / usualSpace
  return presetGeometry(adjusted, { adj: share * shareUnit })
}

/** Shapes that came from a modern file keep its names and values. */
function findModernPreset(type: string, modifiers: readonly number[]): XmlElement | undefined {
  const modern = /^ooxml-(\w+)$/.exec(type)?.[1]
  if (!modern) return undefined
  const names = getPresetShape(modern)?.getAdjustValueNames() ?? []
  const adjusts = names.slice(0, modifiers.length).map((name, at) => [name, modifiers[at]!])
  return presetGeometry(modern, Object.fromEntries(adjusts))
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
