import { readBox } from '../../drawing/box.ts'
import type { DrawingSource } from '../../drawing/drawing-source.ts'
import type { Figure } from '../../drawing/figure.ts'
import { localChild } from '../../drawing/names.ts'
import { readVmlFigures } from '../../drawing/vml/read-vml-figures.ts'
import { descendant, elements, type XmlElement } from '../../xml/xml-element.ts'

/**
 * How an embedded object or a control looked, where an older file keeps its picture apart: as a shape of
 * another part, which the object names.
 */
export function readLegacyPicture(frame: XmlElement, source: DrawingSource): Figure[] {
  const object = descendant(frame, 'a:graphic', 'a:graphicData', 'p:oleObj') ?? frame
  const id = object.attributes.spid
  if (!id) return []
  const drawings = [...source.relationships.values()].filter(({ type }) => type === 'vmlDrawing')
  for (const { target } of drawings) {
    const drawing = source.package.readXml(target)
    const shape = drawing && elements(drawing).find(({ attributes }) => isNamed(attributes, id))
    if (!shape) continue
    const relationships = source.package.relationshipsOf(target)
    const box = readBox(localChild(frame, 'xfrm'))
    const figures = readVmlFigures(shape, { ...source, relationships }, new Map())
    return figures.slice(0, 1).map(figure => ({ ...figure, ...(box && { box }) }))
  }
  return []
}

/** A shape whose author gave it a name has its number apart from that. Controls name the number alone. */
const isNamed = ({ id, 'o:spid': number }: XmlElement['attributes'], sought: string) =>
  [sought, `_x0000_s${sought}`].some(name => name === number || name === id)
