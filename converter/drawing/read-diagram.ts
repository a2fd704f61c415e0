import { childElement, childrenNamed, descendant, type XmlElement } from '../xml/xml-element.ts'
import { uprightBox } from './box.ts'
import { type DrawingSource, findPart } from './drawing-source.ts'
import type { Figure } from './figure.ts'
import { localChild } from './names.ts'
import { type FigureFrame, readMembers } from './read-figures.ts'

/**
 * A diagram is stored as its data and, for programs that can't lay it out, as the shapes that it was
 * last drawn with. Without these its texts are shown one below the other.
 */
export function readDiagram(ids: XmlElement, source: DrawingSource, frame: FigureFrame): Figure[] {
  const dataPart = findPart(source, ids.attributes['r:dm'])
  const data = dataPart ? source.package.readXml(dataPart) : undefined
  const drawingPart = findDrawingPart(data, source)
  const drawing = drawingPart ? source.package.readXml(drawingPart) : undefined
  const box = frame.box ?? uprightBox(0, 0)
  const tree = localChild(drawing, 'spTree')
  const figures =
    drawingPart && tree
      ? readMembers(
          tree,
          { ...source, relationships: source.package.relationshipsOf(drawingPart) },
          { depth: frame.depth + 1 },
        )
      : []
  if (figures.length) {
    return figures.map(figure => ({
      ...figure,
      box: { ...figure.box, left: figure.box.left + box.left, top: figure.box.top + box.top },
    }))
  }
  const content = data && collectPoints(data)
  if (!content) return []
  const insets = { left: 0, top: 0, right: 0, bottom: 0 }
  const text = { content, anchor: 't', insets } as const
  return [{ kind: 'shape', box, outline: { type: 'rect' }, fill: undefined, text }]
}

function findDrawingPart(data: XmlElement | undefined, source: DrawingSource): string | undefined {
  for (const extension of childrenNamed(descendant(data, 'dgm:extLst'), 'a:ext')) {
    const part = findPart(source, localChild(extension, 'dataModelExt')?.attributes.relId)
    if (part) return part
  }
  const drawings = [...source.relationships].filter(([, { type }]) => type === 'diagramDrawing')
  return drawings.length === 1 ? findPart(source, drawings[0]![0]) : undefined
}

/** The paragraphs of all points as one text body. */
function collectPoints(data: XmlElement): XmlElement | undefined {
  const children = childrenNamed(childElement(data, 'dgm:ptLst'), 'dgm:pt')
    .flatMap(point => childrenNamed(childElement(point, 'dgm:t'), 'a:p'))
    .filter(paragraph => paragraph.children.length > 0)
  return children.length ? { name: 'a:txBody', attributes: {}, children } : undefined
}
