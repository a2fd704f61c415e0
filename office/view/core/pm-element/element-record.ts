import type { Node } from '#office/model/nodes/node.ts'
import type { ElementData } from './element-data.ts'

/** Both sides of an element: [left, right] or [top, bottom], in px. */
export type SidePair = readonly [number, number]

/**
 * What layout knows of a drawn element. Everything is worked out and kept here, so that nothing has to be
 * read back from the page; sizes are in px.
 */
export interface ElementRecord {
  data?: Partial<ElementData>
  /** grows with every change of the element's content */
  version?: number
  childContainer?: Element
  node?: Node
  paddingWidth?: SidePair
  paddingHeight?: SidePair
  contentWidth?: number
  contentHeight?: number
  /** A node that was cut into pieces is drawn as a chain of elements. */
  nextSegment?: Element
  previousSegment?: Element
  /** added on top, to move the content below something that floats */
  blockerPadding?: number
  /** the inline padding-top without `blockerPadding` */
  savedPaddingTop?: string
  /** px that the element is moved to the right, into its column */
  aside?: number
  /** The attributes pm-size and pm-offset as numbers, once they were read or written. */
  size?: number
  offset?: number
}

const recordKey = Symbol('layout')

type RecordedElement = Element & { [recordKey]?: ElementRecord }

export function peekRecord(element: Element): ElementRecord | undefined {
  return (element as RecordedElement)[recordKey]
}

export function ensureRecord(element: Element): ElementRecord {
  const recorded = element as RecordedElement
  recorded[recordKey] ??= {}
  return recorded[recordKey]
}

export function dropRecord(element: Element): void {
  delete (element as RecordedElement)[recordKey]
}

/** Content and padding. */
export function heightOf(element: Element): number {
  const record = peekRecord(element)
  return record ? (record.contentHeight ?? 0) + sumOf(record.paddingHeight) : 0
}

export function sumOf(pair: SidePair | undefined): number {
  return pair ? pair[0] + pair[1] : 0
}
