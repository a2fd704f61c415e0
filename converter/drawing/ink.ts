import { localChild } from '../xml/local-name.ts'
import { childElement, childrenNamed, descendant, type XmlElement } from '../xml/xml-element.ts'
import { type DrawingSource, findPart } from './drawing-source.ts'

/** Notes whether a marker pen drew the strokes among `alternates`, for the picture of them that is read instead. */
export function sourceOfInk<Source extends DrawingSource>(
  alternates: XmlElement,
  source: Source,
): Source {
  const strokes = findStrokes(alternates)
  if (!strokes) return source
  const part = findPart(source, strokes.attributes['r:id'])
  const ink = part ? source.package.readXml(part) : undefined
  return ink && isOfMarker(ink) ? { ...source, isMarkerInk: true } : source
}

/** In Word files, the frame of a drawing stands around the strokes. */
function findStrokes(alternates: XmlElement): XmlElement | undefined {
  const choice = localChild(alternates, 'Choice')
  const drawing = childElement(choice, 'w:drawing')
  const frame = childElement(drawing, 'wp:anchor') ?? childElement(drawing, 'wp:inline')
  return localChild(descendant(frame, 'a:graphic', 'a:graphicData') ?? choice, 'contentPart')
}

function isOfMarker(ink: XmlElement): boolean {
  const brushes = childrenNamed(childElement(ink, 'inkml:definitions'), 'inkml:brush')
  return brushes.some(brush =>
    childrenNamed(brush, 'inkml:brushProperty').some(
      ({ attributes }) => attributes.name === 'rasterOp' && attributes.value === 'maskPen',
    ),
  )
}
