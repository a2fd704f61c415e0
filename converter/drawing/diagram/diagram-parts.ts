import type { XmlElement } from '../../xml/xml-element.ts'
import { type DrawingSource, findPart } from '../drawing-source.ts'
import { DiagramStyle } from './diagram-style.ts'

/** A part of the diagram that `dgm:relIds` names, such as its data (`r:dm`). */
export function readPart(
  ids: XmlElement,
  id: string,
  source: DrawingSource,
): XmlElement | undefined {
  const part = findPart(source, ids.attributes[id])
  return part ? source.package.readXml(part) : undefined
}

export const readStyle = (ids: XmlElement, source: DrawingSource): DiagramStyle =>
  new DiagramStyle(readPart(ids, 'r:cs', source), readPart(ids, 'r:qs', source), source)
