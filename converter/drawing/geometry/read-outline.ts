import type { Size } from '#common/size.ts'
import { customGeometryType, shapeTypeOfPreset } from '#office/drawing/geometry/shape-types.ts'
import type { GeometryDefinition } from '#office/drawing/geometry/stored-outline.ts'
import { readPresetText } from '#office/drawing/presets/preset-notation.ts'
import { childElement, type XmlElement } from '../../xml/xml-element.ts'
import type { Outline } from '../figure.ts'
import { evaluateGeometry } from './evaluate-geometry.ts'
import { findExtraPreset } from './late-presets.ts'
import { readDefinition, readFormulas } from './read-definition.ts'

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
