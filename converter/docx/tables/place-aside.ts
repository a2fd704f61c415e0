import { cellPadding } from '#common/text/engine-measures.ts'
import { leastRoom } from '#common/text/lines/paragraph-rules.ts'
import type { BoxAside, BoxStart } from '../boxes/box-aside.ts'
import type { DocxSource } from '../docx-source.ts'
import { readPx } from '../property-values.ts'

/** What a table says of its place: the attributes of `w:tblpPr` */
type Place = Readonly<Record<string, string>>

export type BoxPlace = Pick<BoxAside, 'across' | 'down' | 'distance' | 'flowsBeside'>

interface PlaceAside extends BoxPlace {
  /** px from the left edge of the text */
  readonly left: number
  /** It stands beside the text, not between its edges. */
  readonly isOutside: boolean
  readonly hasTextBeside: boolean
}

/** Where a table of so many px stands beside the text, and what room it leaves there. */
export function asidePlace(
  said: Place,
  width: number,
  textWidth: number,
  source: DocxSource,
): PlaceAside {
  const distance = {
    left: readPx(said['w:leftFromText']) ?? 0,
    top: readPx(said['w:topFromText']) ?? 0,
    right: readPx(said['w:rightFromText']) ?? 0,
    bottom: readPx(said['w:bottomFromText']) ?? 0,
  }
  const start = startAcross(said, source)
  const wanted = leftOf(start, width, textWidth, source)
  // It may reach into the margin, but not over the paper's edge.
  const left = Math.min(wanted, Math.max(0, source.page.width - source.page.left - width))
  const room = Math.max(left - distance.left, textWidth - left - width - distance.right)
  const isOutside = left + width <= cellPadding || left >= textWidth - cellPadding
  return {
    across: left < wanted ? { from: 'column', offset: left } : start,
    down: startDown(said),
    distance,
    // Where words have no room, empty lines still run down beside it.
    flowsBeside: true,
    left,
    isOutside,
    hasTextBeside: isOutside || room >= leastRoom,
  }
}

function startAcross(place: Place, { settings }: DocxSource): BoxStart {
  const from = place['w:horzAnchor'] ?? 'text'
  // Older documents line up a table's text with the text around it, not its border.
  const overhang = settings.alignsTableBorders ? 0 : cellPadding
  return {
    from: from === 'text' ? 'column' : from,
    align: place['w:tblpXSpec'],
    offset: (readPx(place['w:tblpX']) ?? 0) - overhang,
  }
}

function startDown(place: Place): BoxStart {
  const from = place['w:vertAnchor'] ?? 'margin'
  const offset = readPx(place['w:tblpY']) ?? 0
  const align = place['w:tblpYSpec'] === 'inline' ? undefined : place['w:tblpYSpec']
  // Without a distance it is where it would stand anyway, whatever that would count from.
  if (from === 'text' || (!align && offset === 0)) return { from: 'paragraph', offset }
  return { from, align, offset }
}

/** px from the left edge of the text */
function leftOf(
  { from, align, offset = 0 }: BoxStart,
  width: number,
  textWidth: number,
  { page }: DocxSource,
): number {
  const [start, room] = from === 'page' ? [-page.left, page.width] : [0, textWidth]
  if (align === 'center') return start + (room - width) / 2
  if (align === 'right' || align === 'outside') return start + room - width
  return start + (align ? 0 : offset)
}
