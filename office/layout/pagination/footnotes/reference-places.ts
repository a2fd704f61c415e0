import { partitionPoint } from '#common/partition-point.ts'
import type { Node } from '#office/model/nodes/node.ts'
import type { FootnoteReference } from '#office/schema/footnote-attrs.ts'
import { findChildContainer } from '#office/view/core/pm-element/children.ts'
import { heightOf, peekRecord } from '#office/view/core/pm-element/element-record.ts'
import { PmElement } from '#office/view/core/pm-element/pm-element.ts'
import { isWhole, nextSegment, previousSegment } from '#office/view/core/pm-element/segments.ts'
import { getLineResult } from '../../lines/element-results.ts'
import type { ContentProvider } from '../filling/space-filler.ts'
import { cellMarginOf } from '../page-edges.ts'

/** The line or the row that a page has to show together with these footnotes; px from the top of the block. */
export interface ReferencePlace {
  readonly ids: readonly string[]
  readonly top: number
  readonly bottom: number
  /** px that the block keeps free below it when it is cut there */
  readonly below: number
  /** A page may also end within it. */
  readonly row?: Element
}

/** Where the segments of a block refer to footnotes, from the top of the first one down. They may cover many pages. */
export function* findReferencePlaces(
  segments: Iterable<Element>,
  provideContent: ContentProvider,
): Generator<ReferencePlace, void> {
  let top: number | undefined
  let below = 0
  for (const segment of segments) {
    const node = peekRecord(segment)?.node
    if (!node || referencesIn(node).length === 0) return
    if (top === undefined) {
      const measures = PmElement.fly(segment)!
      top = measures.getTopPaddingHeight()
      below = measures.getBottomPaddingHeight()
    }
    if (!node.is('Table')) provideContent(segment)
    for (const part of findChildContainer(segment)?.children ?? []) {
      const bottom: number = top + heightOf(part)
      const ids = node.is('Paragraph') ? idsInLine(segment, node, part) : idsIn(part)
      const row = node.is('Table') ? part : undefined
      if (ids.length > 0) yield { ids, top, bottom, below, row }
      top = bottom
    }
  }
}

/** The lines in a row that refer to footnotes, from the top down: cells stand side by side. */
export function findPlacesInRow(
  { row, top, below }: ReferencePlace,
  provideContent: ContentProvider,
): ReferencePlace[] {
  if (!row) return []
  provideContent(row)
  const places: ReferencePlace[] = []
  collectPlaces(row, top, below, places)
  return places.sort((a, b) => a.bottom - b.bottom)
}

/** `above`: px from the block's top to the element. `around`: px that what holds the element keeps free below it. */
function collectPlaces(
  element: Element,
  above: number,
  around: number,
  places: ReferencePlace[],
): void {
  const node = peekRecord(element)?.node
  if (!node || referencesIn(node).length === 0) return
  const measures = PmElement.fly(element)!
  let top = above + measures.getTopPaddingHeight()
  const margin = cellMarginOf(node, 'marginBottom')
  const below = around + measures.getBottomPaddingHeight() + margin
  for (const part of findChildContainer(element)?.children ?? []) {
    if (node.is('Paragraph')) {
      const ids = idsInLine(element, node, part)
      if (ids.length > 0) places.push({ ids, top, bottom: top + heightOf(part), below })
    } else {
      collectPlaces(part, top, below, places)
    }
    if (!node.is('TableRow')) top += heightOf(part)
  }
}

/** The footnotes that an element refers to. Blocks and rows that are whole on one page may be without their lines. */
export function idsIn(element: Element): readonly string[] {
  const node = peekRecord(element)?.node
  if (!node || referencesIn(node).length === 0) return []
  if (isWhole(element)) return referencesIn(node)
  const parts = [...(findChildContainer(element)?.children ?? [])]
  return node.is('Paragraph')
    ? parts.flatMap(line => idsInLine(element, node, line))
    : parts.flatMap(idsIn)
}

function idsInLine(paragraph: Element, node: Node, line: Element): readonly string[] {
  const own = (node.attrs.footnotes ?? []) as readonly FootnoteReference[]
  const result = getLineResult(line)
  if (!result) return []
  const isLast = !line.nextElementSibling && !nextSegment(paragraph)
  const end = isLast ? Number.POSITIVE_INFINITY : result.to
  // They stand in the order of the text: a long one is asked for each of its lines.
  const countBefore = (place: number) => partitionPoint(own, ({ at }) => at < place)
  const inLine = own.slice(countBefore(result.from), countBefore(end)).map(({ id }) => id)
  const isFirst = result.from === 0 && !previousSegment(paragraph)
  if (!isFirst) return inLine
  // Text boxes stand where their paragraph begins.
  const inText = new Set(own.map(({ id }) => id))
  const inBoxes = referencesIn(node).filter(id => !inText.has(id))
  return [...inBoxes, ...inLine]
}

/** Tables are asked again and again. */
const known = new WeakMap<Node, readonly string[]>()

/** The footnotes that the node and all in it refer to */
export function referencesIn(node: Node): readonly string[] {
  let ids = known.get(node)
  if (!ids) {
    const own = (node.attrs.footnotes ?? []) as readonly FootnoteReference[]
    ids = [...own.map(({ id }) => id), ...node.getContent().flatMap(referencesIn)]
    known.set(node, ids)
  }
  return ids
}
