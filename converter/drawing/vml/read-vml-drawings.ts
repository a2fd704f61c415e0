import { elements, type XmlElement } from '../../xml/xml-element.ts'
import { uprightBox } from '../box.ts'
import { toShare } from '../color/paint-color.ts'
import { placeDrawings } from '../document/place-drawings.ts'
import { deepestGroup } from '../drawing-limits.ts'
import type { Figure } from '../figure.ts'
import type { DrawingSurroundings, PlacedDrawing } from '../placed-drawing.ts'
import { readVmlAnchor, relativeSize } from './read-vml-anchor.ts'
import { isVmlFigure, readVmlBox, readVmlFigures } from './read-vml-figures.ts'
import { readVmlFlag } from './read-vml-values.ts'

/** The shapes of `w:pict` and `w:object`. */
export function readVmlDrawings(
  parent: XmlElement,
  surroundings: DrawingSurroundings,
): PlacedDrawing[] {
  const { shapeTypes: types } = surroundings
  addTypes(parent, types)
  return elements(parent)
    .filter(isVmlFigure)
    .flatMap(child => {
      const isRule = readVmlFlag(child.attributes['o:hr'], false)
      const shape = isRule ? { ...child, attributes: { ...usualRule, ...child.attributes } } : child
      const stored = readVmlBox(shape)
      const box = { ...stored, ...relativeSize(shape, surroundings.page) }
      const figures = readVmlFigures(shape, surroundings, types, box)
      if (isRule) return placeRule(shape, figures, surroundings)
      const anchor = readVmlAnchor(shape, box)
      return placeDrawings(figures, box, anchor, surroundings)
    })
}

/** A type stands beside the first shape of it, also inside of a group; others come long after that. */
function addTypes(parent: XmlElement, types: Map<string, XmlElement>, depth = 0): void {
  for (const child of elements(parent)) {
    if (child.name === 'v:shapetype') types.set(child.attributes.id ?? '', child)
    else if (child.name === 'v:group' && depth < deepestGroup) addTypes(child, types, depth + 1)
  }
}

/** Rules are thin grey bars where a file says nothing else of them; other shapes are white with a black outline. */
const usualRule = { fillcolor: '#a0a0a0', stroked: 'f' }

/** A rule without a width is as wide as the text, or has a share of that (`o:hrpct`, in tenths of a percent). */
function placeRule(
  shape: XmlElement,
  figures: readonly Figure[],
  surroundings: DrawingSurroundings,
): PlacedDrawing[] {
  const share = Number(shape.attributes['o:hrpct'] ?? 1000) / 1000 || 1
  const { width, height } = readVmlBox(shape)
  const box = uprightBox(
    width || surroundings.page.contentWidth * toShare(share),
    Math.max(1, height),
  )
  return placeDrawings(
    figures.map(figure => ({ ...figure, box })),
    box,
    undefined,
    surroundings,
  )
}
