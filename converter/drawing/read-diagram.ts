/*
 * Collects what a file holds of a diagram: the shapes that it was last drawn with, if they are
 * found, and its texts as a tree. `readDiagram` looks up the data part by the ids in the frame,
 * builds the tree from its points and links, and adds the drawing along with the relationships
 * that its ids refer to. Where there is no drawing, the texts are still returned.
 */
import { childElement, childrenNamed, descendant, type XmlElement } from '../xml/xml-element.ts'
import { type DrawingSource, findPart } from './drawing-source.ts'
import type { DiagramPoint } from './lay-out-diagram.ts'
import { localChild } from './names.ts'
import { readInteger } from './read-values.ts'

/** What a file stores of a diagram. */
export interface StoredDiagram {
  /** The shapes that it was last drawn with, for programs that can't lay it out. */
  readonly drawing?: { readonly tree: XmlElement; readonly source: DrawingSource }
  /** its texts */
  readonly points: readonly DiagramPoint[]
  /** Those below a text belong below it in the diagram, too. */
  readonly hasLevels: boolean
}

export function readDiagram(ids: XmlElement, source: DrawingSource): StoredDiagram {
  // Set below on the source of a stored drawing, so a diagram inside another one gives nothing.
  // Otherwise one that holds itself would be read without end.
  if (source.isDiagram) return noDiagram
  const dataPart = findPart(source, ids.attributes['r:dm'])
  const data = dataPart ? source.package.readXml(dataPart) : undefined
  const texts = data ? readTexts(data) : noDiagram
  const part = findDrawingPart(data, source)
  const tree = part ? localChild(source.package.readXml(part), 'spTree') : undefined
  if (!part || !tree) return texts
  const relationships = source.package.relationshipsOf(part)
  return { ...texts, drawing: { tree, source: { ...source, relationships, isDiagram: true } } }
}

const noDiagram: StoredDiagram = { points: [], hasLevels: false }

function findDrawingPart(data: XmlElement | undefined, source: DrawingSource): string | undefined {
  for (const extension of childrenNamed(descendant(data, 'dgm:extLst'), 'a:ext')) {
    const part = findPart(source, localChild(extension, 'dataModelExt')?.attributes.relId)
    if (part) return part
  }
  // Where the data names no drawing, a lone one is taken for this diagram's. Among several the
  // right one can't be told.
  const drawings = [...source.relationships].filter(([, { type }]) => type === 'diagramDrawing')
  return drawings.length === 1 ? findPart(source, drawings[0]![0]) : undefined
}

/** More of them can't be told apart. */
const mostPoints = 300
/** Deeper ones come from damaged files. */
const mostLevels = 20

function readTexts(data: XmlElement): StoredDiagram {
  const all = childrenNamed(childElement(data, 'dgm:ptLst'), 'dgm:pt')
  const root = all.find(({ attributes }) => attributes.type === 'doc')
  const texts = new Map(
    all
      .filter(({ attributes }) => ['node', 'asst'].includes(attributes.type ?? 'node'))
      .slice(0, mostPoints)
      .map(point => [point.attributes.modelId, readParagraphs(point)]),
  )
  const links = childrenNamed(childElement(data, 'dgm:cxnLst'), 'dgm:cxn')
    .map(({ attributes }) => attributes)
    .filter(({ type = 'parOf' }) => type === 'parOf')
    .sort((a, b) => readInteger(a.srcOrd) - readInteger(b.srcOrd))
  // Follows the links from `id` in their order. `texts` holds what has no place yet, so links that
  // run in a circle end at a text that is taken already.
  const pointsBelow = (id: string | undefined, depth: number): DiagramPoint[] =>
    links
      .filter(({ srcId }) => srcId === id)
      .flatMap(({ destId }) => {
        const paragraphs = texts.get(destId)
        if (!paragraphs || depth > mostLevels) return []
        // Each stands in one place, whatever a damaged file says.
        texts.delete(destId)
        return { paragraphs, points: pointsBelow(destId, depth + 1) }
      })
  const points = pointsBelow(root?.attributes.modelId, 1)
  // What no link from the root has reached, as a flat list. It serves where the root leads to no
  // text.
  const others = Array.from(texts.values(), paragraphs => ({ paragraphs, points: [] }))
  const category = childElement(root, 'dgm:prSet')?.attributes.loCatId
  return {
    points: (points.length > 0 ? points : others).filter(hasText),
    hasLevels: category === 'hierarchy',
  }
}

function readParagraphs(point: XmlElement): XmlElement[] {
  return childrenNamed(childElement(point, 'dgm:t'), 'a:p').filter(
    paragraph => childElement(paragraph, 'a:r') ?? childElement(paragraph, 'a:fld'),
  )
}

/**
 * An empty text stays while one below it has words, as these would be lost with it.
 */
const hasText = ({ paragraphs, points }: DiagramPoint): boolean =>
  paragraphs.length > 0 || points.some(hasText)
