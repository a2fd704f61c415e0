import type { OfficePackage, Relationship } from '../container/office-package.ts'
import type { ImageNames } from '../images/image-names.ts'
import { isElement, type XmlElement } from '../xml/xml-element.ts'
import type { PaintColor } from './color/paint-color.ts'
import type { ColorSource } from './color/read-color.ts'

/** What the figures of one part of an office file refer to. */
export interface DrawingSource extends ColorSource {
  readonly package: OfficePackage
  readonly relationships: ReadonlyMap<string, Relationship>
  readonly images: ImageNames
  /** The figures belong to a diagram: another one inside it isn't read. */
  readonly isDiagram?: boolean
  /** The pictures that are read show strokes of a marker pen. */
  readonly isMarkerInk?: boolean
  /** Letters get larger and smaller with the groups around them. */
  readonly scalesText?: boolean
}

/** What a style of the theme refers to: the theme's pictures, and the colour that it is used with. */
export function sourceOfStyle(
  source: DrawingSource,
  placeholder: PaintColor | undefined,
): DrawingSource {
  return { ...source, relationships: source.theme.relationships ?? none, placeholder }
}

const none: DrawingSource['relationships'] = new Map()

/** Stands before the name of a part in place of a relationship id, which can't begin with it. */
const partSign = '/'

/** The part that a relationship id names; what lies outside the file is never loaded. */
export function findPart(source: DrawingSource, id: string | undefined): string | undefined {
  if (id?.startsWith(partSign)) {
    const part = id.slice(partSign.length)
    return source.package.has(part) ? part : undefined
  }
  const relationship = id === undefined ? undefined : source.relationships.get(id)
  if (!relationship || relationship.external) return undefined
  return source.package.has(relationship.target) ? relationship.target : undefined
}

/**
 * The element with the names of its pictures' parts in place of relationship ids. Another page may inherit it, and there
 * the same ids mean other parts.
 */
export function withNamedParts(element: XmlElement, source: DrawingSource): XmlElement {
  const { 'r:embed': id, ...others } = element.attributes
  const part = findPart(source, id)
  return {
    ...element,
    attributes: part === undefined ? others : { ...others, 'r:embed': partSign + part },
    children: element.children.map(child =>
      isElement(child) ? withNamedParts(child, source) : child,
    ),
  }
}
