import type { Node } from '#office/model/nodes/node.ts'
import type { BlockAhead } from './blocks-ahead.ts'
import { firstKeptWithNext } from './filling/kept-with-next.ts'

/*
 * A note stands in the text that begins a page: where that is an empty line or a link, the page has none. Which line it
 * was follows from the next note. Pages before it are full, so those that fill them most evenly are taken. All lengths are px.
 */

/** So many pages without a note may follow each other. */
const mostPages = 4

/** How full a page is that ends by itself, with its footnotes: shares of its height */
const leastFull = 0.8
const mostFull = 1.05

/** What is on the page already, above the block where the search begins */
export interface PageSoFar {
  readonly pageHeight: number
  readonly used: number
  /** what it can still take */
  readonly room: number
  /** the last block on it */
  readonly last: Element | undefined
}

interface Place {
  /** from the top of the first block, with the footnotes that are referred to above it */
  readonly top: number
  /** from the top of the first block, without footnotes */
  readonly textTop: number
}

type MeasureFootnotes = (block: Element) => number

/**
 * How far below the top of the first block the page is to end, before an empty line or a link. Null where that can't be told yet:
 * too few blocks are drawn.
 */
export function findUnnotedEnd(
  blocks: Iterable<BlockAhead>,
  { pageHeight, used, room, last }: PageSoFar,
  measureFootnotes: MeasureFootnotes,
): number | null | undefined {
  const end = pageHeight * mostPages - used
  const places = findPlaces(blocks, { end, room, last }, measureFootnotes)
  if (!places) return places
  const start: Place = { top: -used, textTop: -used }
  // The first place on the way to each one, and how full its fullest page is
  const ways: { readonly first: Place; readonly fullest: number }[] = []
  for (const [index, place] of places.entries()) {
    const shareOf = (from: Place) => (place.top - from.top) / pageHeight
    const isFull = (share: number) => share >= leastFull && share <= mostFull
    let best: (typeof ways)[number] | undefined
    const whole = shareOf(start)
    if (place.top <= room && isFull(whole)) best = { first: place, fullest: whole }
    for (let at = index - 1; at >= 0; at--) {
      const way = ways[at]
      const share = shareOf(places[at]!)
      if (share > mostFull) break
      if (!way || !isFull(share)) continue
      const fullest = Math.max(way.fullest, share)
      if (!best || fullest < best.fullest) best = { first: way.first, fullest }
    }
    if (best) ways[index] = best
  }
  return ways[places.length - 1]?.first.textTop
}

/** The empty lines and links that may begin a page, up to the next note, and the place of that. */
function findPlaces(
  blocks: Iterable<BlockAhead>,
  { end, room, last }: { end: number; room: number; last: Element | undefined },
  measureFootnotes: MeasureFootnotes,
): Place[] | null | undefined {
  const places: Place[] = []
  let top = 0
  let footnotes = 0
  let above = last
  for (const block of blocks) {
    const { element, node } = block
    if (!node || node.is('PageBreak')) return undefined
    const share = shareAboveNote(node)
    if (share !== undefined) {
      if (places.length === 0) return undefined
      const aboveNote = node.is('Table') ? heightAboveNote(block, end) : share * block.height
      if (aboveNote === null) return null
      const textTop = top + aboveNote
      places.push({ top: textTop + footnotes, textTop })
      return places.at(-1)!.top > room ? places : undefined
    }
    if (beginsUnnoted(node) && !firstKeptWithNext(above))
      places.push({ top: top + footnotes, textTop: top })
    top += block.height
    footnotes += measureFootnotes(element)
    above = element
    if (top + footnotes > end) return undefined
  }
  return null
}

/** From the table's top, roughly, as far as `most`; null where the row with the note isn't drawn yet. */
function heightAboveNote(table: BlockAhead, most: number): number | null {
  let height = 0
  for (const row of table.rows()) {
    const share = row.node && shareAboveNote(row.node)
    if (share !== undefined) return height + share * row.height
    height += row.height
    if (height > most) return height
  }
  return null
}

/** Whether a page that begins with the block has no note. */
export function beginsUnnoted(block: Node): boolean {
  if (!block.is('Paragraph')) return false
  return block.content.size === 0 || block.firstChild!.marks.some(mark => mark.is('Link'))
}

/** Long tables are asked again and again. */
const shares = new WeakMap<Node, number | null>()

/** Of the block's height, roughly; undefined if no page is noted in it. */
export function shareAboveNote(node: Node): number | undefined {
  let share = shares.get(node)
  if (share === undefined) {
    share = findShare(node) ?? null
    shares.set(node, share)
  }
  return share ?? undefined
}

function findShare(node: Node): number | undefined {
  const starts = node.attrs.pageStarts as readonly number[] | undefined
  if (starts) return starts[0]! / Math.max(node.content.size, 1)
  if (node.is('Paragraph')) return undefined
  const parts = node.getContent()
  for (const [index, part] of parts.entries()) {
    const share = shareAboveNote(part)
    if (share !== undefined) return (index + share) / parts.length
  }
  return undefined
}
