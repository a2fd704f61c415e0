import type { Relationship } from '../../container/office-package.ts'
import { childElement, childrenNamed, descendant, type XmlElement } from '../../xml/xml-element.ts'
import { type DrawingSource, findPart } from '../drawing-source.ts'
import { readInteger, readShare } from '../read-values.ts'
import { readStyle } from './diagram-parts.ts'
import type { DiagramStyle } from './diagram-style.ts'
import { readRuns, type WrittenParagraph } from './written-paragraph.ts'

/** What a diagram is laid out from. */
export interface DiagramPlan {
  /** its texts */
  readonly points: readonly DiagramPoint[]
  /** the shapes that show all texts together, in the layout's order, for layouts without shapes for each text */
  readonly shapes: readonly PointShape[]
  /** the name of its layout, such as "vList5" */
  readonly layout: string
  /** what kind of layout that is: "list", "process", … */
  readonly category: string
  readonly runsLeft: boolean
  readonly style: DiagramStyle
  /** what its texts' links refer to */
  readonly relationships: ReadonlyMap<string, Relationship>
}

/** A text of a diagram, with those below it. */
export interface DiagramPoint {
  readonly paragraphs: readonly WrittenParagraph[]
  readonly points: readonly DiagramPoint[]
  /** the fill, line and outline that its author chose for its shape */
  readonly properties?: XmlElement
  /** the colours and effects that its author chose for its shape */
  readonly style?: XmlElement
  /** how its author turned its words, as office files name it */
  readonly direction?: string
  /** the shapes that show it and the texts below it, in the layout's order */
  readonly shapes: readonly PointShape[]
}

export interface PointShape {
  /** the name of its colours and effects in the diagram's style, such as "node1" */
  readonly label: string
  /** in widths and heights that its layout gives it */
  readonly width: number
  readonly height: number
  /** how far its author moved it to the right and down, in the same widths and heights */
  readonly shift: number
  readonly drop: number
  /** The shape only holds the words of the one before it. */
  readonly isText: boolean
  /** The shape shows the words of its point itself, rather than those below it, or none. */
  readonly isHead: boolean
}

/** Undefined for a diagram without any text. */
export function readDiagramPlan(ids: XmlElement, source: DrawingSource): DiagramPlan | undefined {
  const part = source.isDiagram ? undefined : findPart(source, ids.attributes['r:dm'])
  const data = part ? source.package.readXml(part) : undefined
  if (!part || !data) return undefined
  const all = childrenNamed(childElement(data, 'dgm:ptLst'), 'dgm:pt')
  const shapes = readShapes(all, data)
  const root = all.find(({ attributes }) => attributes.type === 'doc')
  const points = joinPoints(readTexts(all, shapes, source), root, data)
  if (points.length === 0) return undefined
  const { loTypeId = '', loCatId = '' } = childElement(root, 'dgm:prSet')?.attributes ?? {}
  return {
    points,
    shapes: shapes.get(root?.attributes.modelId ?? '') ?? [],
    // Copies of a layout have a number: ".../default#1".
    layout: loTypeId.slice(loTypeId.lastIndexOf('/') + 1).replace(/#.*/, ''),
    category: loCatId,
    runsLeft: all.some(point => directionOf(point) === 'rev'),
    style: readStyle(ids, source),
    relationships: source.package.relationshipsOf(part),
  }
}

const directionOf = (point: XmlElement) =>
  descendant(point, 'dgm:prSet', 'dgm:presLayoutVars', 'dgm:dir')?.attributes.val

/** People's diagrams have up to a hundred, and more can't be told apart. */
const mostPoints = 300

/** The texts of a diagram by their id, without what is below each. */
function readTexts(
  all: readonly XmlElement[],
  shapes: ReadonlyMap<string, readonly PointShape[]>,
  source: DrawingSource,
): Map<string, Omit<DiagramPoint, 'points'>> {
  return new Map(
    all
      .filter(({ attributes }) => ['node', 'asst'].includes(attributes.type ?? 'node'))
      .slice(0, mostPoints)
      .map(point => {
        const { modelId = '' } = point.attributes
        const properties = childElement(point, 'dgm:spPr')
        const style = descendant(point, 'dgm:prSet', 'dgm:style')
        const direction = descendant(point, 'dgm:t', 'a:bodyPr')?.attributes.vert
        const paragraphs = readParagraphs(point, source)
        const look = { properties, style, direction, shapes: shapes.get(modelId) ?? [] }
        return [modelId, { paragraphs, ...look }]
      }),
  )
}

/** Puts each text below the one that it belongs to. Where the file has no such links, all texts stand side by side. */
function joinPoints(
  texts: ReadonlyMap<string, Omit<DiagramPoint, 'points'>>,
  root: XmlElement | undefined,
  data: XmlElement,
): DiagramPoint[] {
  const left = new Map(texts)
  const links = readLinks(data)
    .filter(({ type = 'parOf' }) => type === 'parOf')
    .sort((a, b) => readInteger(a.srcOrd) - readInteger(b.srcOrd))
  const pointsBelow = (id: string | undefined): DiagramPoint[] =>
    links
      .filter(({ srcId }) => srcId === id)
      .flatMap(({ destId = '' }) => {
        const point = left.get(destId)
        if (!point) return []
        // Each stands in one place, whatever a damaged file says.
        left.delete(destId)
        return { ...point, points: pointsBelow(destId) }
      })
  const points = pointsBelow(root?.attributes.modelId)
  const others = Array.from(left.values(), point => ({ ...point, points: [] }))
  const shown = points.length > 0 ? points : others
  return shown.some(hasText) ? shown : []
}

const readLinks = (data: XmlElement) =>
  childrenNamed(childElement(data, 'dgm:cxnLst'), 'dgm:cxn').map(({ attributes }) => attributes)

/** The layout's shapes, by the id of the point that they show. */
function readShapes(all: readonly XmlElement[], data: XmlElement): Map<string, PointShape[]> {
  const shapes = new Map<string, PointShape[]>()
  const heads = new Set(
    readLinks(data)
      .filter(({ type }) => type === 'presOf')
      .map(({ srcId, destId }) => `${srcId} ${destId}`),
  )
  for (const point of all) {
    if (point.attributes.type !== 'pres') continue
    const look = childElement(point, 'dgm:prSet')?.attributes
    if (!look?.presAssocID || !look.presStyleLbl) continue
    const shown = shapes.get(look.presAssocID) ?? []
    shown.push({
      label: look.presStyleLbl,
      width: readShare(look.custScaleX) || 1,
      height: readShare(look.custScaleY) || 1,
      shift: readShare(look.custLinFactX) + readShare(look.custLinFactNeighborX),
      drop: readShare(look.custLinFactY) + readShare(look.custLinFactNeighborY),
      // Such as "tile1text", the words of "tile1".
      isText: /\dtext$/.test(look.presName ?? ''),
      isHead: heads.has(`${look.presAssocID} ${point.attributes.modelId}`),
    })
    shapes.set(look.presAssocID, shown)
  }
  return shapes
}

function readParagraphs(point: XmlElement, source: DrawingSource): WrittenParagraph[] {
  return childrenNamed(childElement(point, 'dgm:t'), 'a:p')
    .map(written => ({ written, runs: readRuns(written, source) }))
    .filter(({ runs }) => runs.length > 0)
}

const hasText = ({ paragraphs, points }: DiagramPoint): boolean =>
  paragraphs.length > 0 || points.some(hasText)
