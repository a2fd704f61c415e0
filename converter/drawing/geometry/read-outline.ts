import type { Size } from '#common/size.ts'
import type { GuideOperand } from '#office/drawing/geometry/guides.ts'
import type { OperandPoint } from '#office/drawing/geometry/path-commands.ts'
import { customGeometryType, shapeTypeOfPreset } from '#office/drawing/geometry/shape-types.ts'
import type {
  CommandDefinition,
  GeometryDefinition,
  NamedFormula,
  PathDefinition,
  PathFill,
} from '#office/drawing/geometry/stored-outline.ts'
import { readPresetText } from '#office/drawing/presets/preset-notation.ts'
import { localName } from '../../xml/local-name.ts'
import { childElement, childrenNamed, elements, type XmlElement } from '../../xml/xml-element.ts'
import type { Outline } from '../figure.ts'
import { readInteger } from '../read-values.ts'
import { evaluateGeometry } from './evaluate-geometry.ts'
import { findExtraPreset } from './late-presets.ts'

export const rectangle: Outline = { type: 'rect' }

/** The outline that a shape's properties hold (`a:prstGeom`, `a:custGeom`). */
export function readOutline(properties: XmlElement | undefined, size: Size): Outline {
  const preset = childElement(properties, 'a:prstGeom')
  if (preset) {
    const adjustValues = readAdjustValues(childElement(preset, 'a:avLst'))
    return presetOutline(preset.attributes.prst ?? '', size, adjustValues)
  }
  const custom = childElement(properties, 'a:custGeom')
  return custom ? customOutline(readDefinition(custom), size) : rectangle
}

/** The outline of a preset by the name that office files give it; a rectangle for an unknown one. */
export function presetOutline(
  name: string,
  size: Size,
  adjustValues?: Readonly<Record<string, number>>,
): Outline {
  const type = shapeTypeOfPreset(name)
  // The engine's type for outlines that a file brings along is no preset, though a damaged file may name it as one.
  if (type && type !== customGeometryType) return { type, adjustValues }
  const text = findExtraPreset(name)
  return text ? customOutline(readPresetText(text), size, adjustValues) : rectangle
}

/** A rectangle when a formula can't be read. */
export function customOutline(
  definition: GeometryDefinition,
  { width, height }: Size,
  adjustValues?: Readonly<Record<string, number>>,
): Outline {
  try {
    return {
      type: customGeometryType,
      definition: evaluateGeometry(definition, width, height, adjustValues),
    }
  } catch (error) {
    console.warn('A shape is drawn as a rectangle: its outline has a formula that fails.', error)
    return rectangle
  }
}

export function readAdjustValues(list: XmlElement | undefined): Record<string, number> {
  const values: Record<string, number> = Object.create(null)
  for (const { name, fmla } of readFormulas(list)) {
    const value = Number(/^val\s+(-?\d+(?:\.\d+)?)$/.exec(fmla.trim())?.[1])
    if (Number.isFinite(value)) values[name] = value
  }
  return values
}

function readFormulas(list: XmlElement | undefined): NamedFormula[] {
  return childrenNamed(list, 'a:gd').map(({ attributes }) => ({
    name: attributes.name ?? '',
    fmla: attributes.fmla ?? 'val 0',
  }))
}

function readDefinition(geometry: XmlElement): GeometryDefinition {
  const rect = childElement(geometry, 'a:rect')?.attributes
  return {
    adjustValueList: readFormulas(childElement(geometry, 'a:avLst')),
    shapeGuideList: readFormulas(childElement(geometry, 'a:gdLst')),
    connectionList: childrenNamed(childElement(geometry, 'a:cxnLst'), 'a:cxn').map(site => ({
      ang: operand(site.attributes.ang),
      pos: point(childElement(site, 'a:pos')),
    })),
    rect: rect && {
      l: operand(rect.l ?? 'l'),
      t: operand(rect.t ?? 't'),
      r: operand(rect.r ?? 'r'),
      b: operand(rect.b ?? 'b'),
    },
    pathList: childrenNamed(childElement(geometry, 'a:pathLst'), 'a:path').map(readPath),
  }
}

const fills: readonly PathFill[] = ['none', 'darken', 'darkenLess', 'lighten', 'lightenLess']

function readPath(path: XmlElement): PathDefinition {
  const { w, h, fill, stroke } = path.attributes
  return {
    w: readInteger(w),
    h: readInteger(h),
    fill: fills.find(one => one === fill) ?? 'norm',
    stroke: stroke !== '0' && stroke !== 'false',
    paths: elements(path).flatMap(readCommand),
  }
}

function readCommand(element: XmlElement): CommandDefinition[] {
  const action = localName(element)
  const points = childrenNamed(element, 'a:pt').map(point)
  switch (action) {
    case 'moveTo':
    case 'lnTo':
      return points[0] ? [{ action, point: points[0] }] : []
    case 'quadBezTo':
    case 'cubicBezTo':
      return [{ action, points }]
    case 'arcTo': {
      const { wR, hR, stAng, swAng } = element.attributes
      const arcAttrs = {
        wR: operand(wR),
        hR: operand(hR),
        stAng: operand(stAng),
        swAng: operand(swAng),
      }
      return [{ action, arcAttrs }]
    }
    case 'close':
      return [{ action }]
    default:
      return []
  }
}

function operand(text = '0'): GuideOperand {
  const number = Number(text)
  return Number.isNaN(number) ? text : number
}

const point = (element: XmlElement | undefined): OperandPoint => ({
  x: operand(element?.attributes.x),
  y: operand(element?.attributes.y),
})
