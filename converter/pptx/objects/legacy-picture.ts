import { readBox } from '../../drawing/box.ts'
import type { DrawingSource } from '../../drawing/drawing-source.ts'
import type { Figure } from '../../drawing/figure.ts'
import { readVmlFigures } from '../../drawing/vml/read-vml-figures.ts'
import { localChild } from '../../xml/local-name.ts'
import { descendant, type XmlElement } from '../../xml/xml-element.ts'
import { legacyDrawings } from './legacy-drawings.ts'

/**
 * How an embedded object or a control looked, where an older file keeps its picture apart: as a shape of
 * another part, which the object names.
 */
export function readLegacyPicture(frame: XmlElement, page: DrawingSource): Figure[] {
  const object = descendant(frame, 'a:graphic', 'a:graphicData', 'p:oleObj') ?? frame
  const id = object.attributes.spid
  if (!id) return []
  for (const { shapes, source } of legacyDrawings(page)) {
    const shape = shapes.find(({ attributes }) => isNamed(attributes, id))
    if (!shape) continue
    const box = readBox(localChild(frame, 'xfrm'))
    const figures = readVmlFigures(shape, source, new Map())
    return figures.slice(0, 1).map(figure => ({ ...figure, ...(box && { box }) }))
  }
  return []
}

/** A shape whose author gave it a name has its number apart from that. Controls name the number alone. */
const isNamed = ({ id, 'o:spid': number }: XmlElement['attributes'], sought: string) =>
  [sought, `_x0000_s${sought}`].some(name => name === number || name === id)
