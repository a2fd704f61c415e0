import type { LineResult } from '#common/text/lines/line-results.ts'
import type { Node } from '#office/model/nodes/node.ts'
import { findChildContainer } from '#office/view/core/pm-element/children.ts'
import { heightOf, peekRecord } from '#office/view/core/pm-element/element-record.ts'
import {
  firstSegment,
  lastSegment,
  nextSegment,
  previousSegment,
  segmentsFrom,
} from '#office/view/core/pm-element/segments.ts'
import { getLineResult } from '../lines/element-results.ts'
import { findDrawingsOver } from '../lines/line-over.ts'
import { findColumns } from './columns/find-columns.ts'
import { largerThanPages, leavesRoomBeside } from './larger-than-pages.ts'
import { spaceBelow } from './page-edges.ts'

/*
 * Where a page ends follows from the document and the text above alone. But what comes behind may have been on a page
 * before, as texts are drawn in slices: it was cut there, and its lines kept clear of drawings. Whoever looks ahead takes
 * blocks from here, as they were drawn first. All lengths are px.
 */

export interface LineAhead {
  readonly height: number
  readonly result: LineResult | undefined
}

interface FirstMeasures {
  readonly height: number
  readonly spaceBelow: number
  /** only of paragraphs with noted page starts, or in columns */
  readonly lines: readonly LineAhead[]
}

const firstMeasures = new WeakMap<Node, FirstMeasures>()

/** To be called before the element gets other lines for its place, or is cut: its parts may be higher together. */
export function keepFirstMeasures(element: Element): void {
  const node = peekRecord(element)?.node
  if (!node || firstMeasures.has(node)) return
  const drawn = BlockAhead.inPlace(firstSegment(element))
  const isInLines = node.is('Paragraph') && (node.attrs.pageStarts || findColumns(element))
  const lines = isInLines ? [...drawn.lines()] : []
  firstMeasures.set(node, { height: drawn.height, spaceBelow: drawn.spaceBelow, lines })
}

/**
 * The lines of a paragraph in columns as they were drawn first, from the one on with which the element's text begins. Where two
 * begin there, the first one only holds drawings over the text.
 */
export function linesDrawnFirst(paragraph: Element): readonly LineAhead[] {
  const node = peekRecord(paragraph)?.node
  const known = node && firstMeasures.get(node)?.lines
  const lines = known ?? [...BlockAhead.inPlace(paragraph).lines()]
  const first = previousSegment(paragraph) && findChildContainer(paragraph)?.firstElementChild
  const from = (first && getLineResult(first)?.from) ?? 0
  return lines.slice(
    Math.max(
      0,
      lines.findLastIndex(({ result }) => (result?.from ?? 0) <= from),
    ),
  )
}

/** A block, or something in it, with all that goes on on further pages */
export class BlockAhead {
  readonly element: Element
  readonly node: Node | undefined
  readonly #isPlaced: boolean
  readonly #first: FirstMeasures | undefined

  /** Measures the block with the lines that it has where it stands. */
  static inPlace(element: Element): BlockAhead {
    return new BlockAhead(element, true)
  }

  /** Measures the block as it was drawn first, whatever places it has had since. */
  static asDrawn(element: Element): BlockAhead {
    return new BlockAhead(element, false)
  }

  private constructor(element: Element, isPlaced: boolean) {
    this.element = element
    this.node = peekRecord(element)?.node
    this.#isPlaced = isPlaced
    const isWhole = !isPlaced && !previousSegment(element)
    this.#first = isWhole && this.node ? firstMeasures.get(this.node) : undefined
  }

  /** Of a block that goes on over many pages, maybe only a part that is higher than any page. */
  get height(): number {
    if (this.node?.is('Table')) return this.#tableHeight
    if (this.node?.is('Paragraph') && !this.#isPlaced) return this.#paragraphHeight
    return this.#first?.height ?? this.#heightOfAll
  }

  /**
   * Lines keep clear of a drawing that stands at a place of the page (`over-page`) only once they are on that page. One that
   * leaves no room beside it will move them down by its height, which is added here.
   */
  get #paragraphHeight(): number {
    let height = this.#first?.height ?? this.#heightOfAll
    for (const { alignment, obstacle } of findDrawingsOver(this.node!)) {
      if (alignment === 'over-page' && obstacle && !leavesRoomBeside(obstacle))
        height += obstacle.bottom - obstacle.top
    }
    return height
  }

  get #heightOfAll(): number {
    if (!nextSegment(this.element)) return heightOf(this.element)
    let height = peekRecord(this.element)?.paddingHeight?.[0] ?? 0
    for (const segment of segmentsFrom(this.element)) {
      if (height > largerThanPages) break
      height += peekRecord(segment)?.contentHeight ?? 0
    }
    return height + this.#paddingBelow
  }

  /** The sum of its rows as each was drawn first: any of them may have been cut or got other lines since. */
  get #tableHeight(): number {
    if (!nextSegment(this.element) && !firstMeasures.has(this.node!)) return heightOf(this.element)
    let height = peekRecord(this.element)?.paddingHeight?.[0] ?? 0
    for (const row of this.rows()) {
      if (height > largerThanPages) return height
      height += row.height
    }
    return height + this.#paddingBelow
  }

  /** of a table, which may get more: it is drawn row by row */
  *rows(): Generator<BlockAhead, void> {
    for (const segment of segmentsFrom(this.element)) {
      for (const row of findChildContainer(segment)?.children ?? []) {
        // The rest of a row that was cut is measured with its beginning.
        if (segment === this.element || !previousSegment(row)) yield BlockAhead.asDrawn(row)
      }
    }
  }

  get #paddingBelow(): number {
    return peekRecord(lastSegment(this.element))?.paddingHeight?.[1] ?? 0
  }

  /** below the last letters of a paragraph */
  get spaceBelow(): number {
    return this.#first?.spaceBelow ?? spaceBelow(lastSegment(this.element))
  }

  /**
   * Of a paragraph as it was drawn first, only if it has noted page starts or stands in columns: the lines of others aren't
   * kept. Otherwise its lines have to be there as elements, which `provideContent` sees to.
   */
  *lines(): Generator<LineAhead, void> {
    if (this.#first) yield* this.#first.lines
    else for (const segment of segmentsFrom(this.element)) yield* linesIn(segment)
  }
}

function* linesIn(paragraph: Element): Generator<LineAhead, void> {
  for (const line of findChildContainer(paragraph)?.children ?? []) {
    yield { height: heightOf(line), result: getLineResult(line) }
  }
}

/**
 * What stands behind a place. The first block is where it is to stay, clear of the drawings there. Whoever has seen enough
 * should ask for no further block: one that goes on over a thousand pages has all of these looked at for the next.
 */
export function* blocksAhead(elements: Iterable<Element>): Generator<BlockAhead, void> {
  let isFirst = true
  for (const element of elements) {
    if (isFirst) yield BlockAhead.inPlace(element)
    else if (!previousSegment(element)) yield BlockAhead.asDrawn(element)
    isFirst = false
  }
}
