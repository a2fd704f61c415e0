import type { Size } from '#common/size.ts'
import type { CommandDefinition } from '#office/drawing/geometry/stored-outline.ts'
import { readVmlPaths } from '../drawing/vml/path.ts'
import { pictureFrame, presetOfNumber } from '../drawing/vml/shape-numbers.ts'
import { makeElement } from '../xml/make-element.ts'
import type { XmlElement } from '../xml/xml-element.ts'
import { option } from './option-numbers.ts'
import { readAdjustments } from './preset-adjustments.ts'
import { type ArtBox, arc, type Shape, shapeParts } from './shape.ts'
import { readShapePath, type ShapePath } from './shape-path.ts'

/** Its wide side is at the top, unlike that of the preset of this name. */
const trapezoid = 8
const usualInset = shapeParts / 4

/** A quarter of an ellipse, which fills the shape: the preset of this name has the whole ellipse there. */
const quarter = `wr-${shapeParts},0,${shapeParts},${2 * shapeParts},0,0,${shapeParts},${shapeParts}`
const quarterPath: ShapePath = {
  space: { left: 0, top: 0, width: shapeParts, height: shapeParts },
  path: `${quarter}nfe${quarter}l0,${shapeParts}nsxe`,
}

/** The outline of a shape, as modern files write it. */
export function outlineElement(shape: Shape, size: Size): XmlElement {
  const { preset, options } = shape
  const own = preset === pictureFrame ? undefined : readShapePath(shape)
  if (own) return pathElement(own)
  if (preset === trapezoid) {
    return pathElement(trapezoidPath(options.number(option.firstAdjustment) ?? usualInset))
  }
  if (preset === arc && options.number(option.firstAdjustment) === undefined) {
    return pathElement(quarterPath)
  }
  const name = presetOfNumber.get(preset) ?? 'rect'
  const values = readAdjustments(name, options, size)
  // Presets with one value call it "adj". Only connectors call it "adj1", as longer ones have several.
  const isNumbered = values.length > 1 || name.endsWith('Connector3')
  const guides = values.map((value, at) =>
    makeElement('a:gd', { name: isNumbered ? `adj${at + 1}` : 'adj', fmla: `val ${value}` }),
  )
  return makeElement('a:prstGeom', { prst: name }, [makeElement('a:avLst', {}, guides)])
}

function trapezoidPath(inset: number): ShapePath {
  return {
    space: { left: 0, top: 0, width: shapeParts, height: shapeParts },
    path: `m0,0l${shapeParts},0,${shapeParts - inset},${shapeParts},${inset},${shapeParts}xe`,
  }
}

function pathElement({ space, path }: ShapePath): XmlElement {
  const [width, height] = [Math.max(1, space.width), Math.max(1, space.height)]
  const paths = readVmlPaths(path, width, height, () => 0).map(({ stroke, fill, paths }) =>
    makeElement(
      'a:path',
      { w: width, h: height, fill: fill ?? undefined, stroke: stroke ? undefined : 0 },
      paths.map(command => commandElement(command, space)),
    ),
  )
  return makeElement('a:custGeom', {}, [makeElement('a:pathLst', {}, paths)])
}

function commandElement(
  { action, point, points = point ? [point] : [], arcAttrs }: CommandDefinition,
  { left, top }: ArtBox,
): XmlElement {
  return makeElement(
    `a:${action}`,
    { ...arcAttrs },
    points.map(({ x, y }) => makeElement('a:pt', { x: Number(x) - left, y: Number(y) - top })),
  )
}
