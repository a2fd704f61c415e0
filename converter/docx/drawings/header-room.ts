import type { AttrsJson } from '../../document-json.ts'
import type { AnchoredDrawing } from '../../drawing/placed-drawing.ts'
import { round } from '../../round.ts'
import type { Story } from '../docx-source.ts'
import type { PageSetup } from '../sections/page-setup.ts'
import type { GatheredParagraph } from '../text/gathered-paragraph.ts'
import { leftOf, topOnPage } from './anchor-place.ts'

/** A drawing at one side of the lines. Lengths are px. */
interface Side {
  readonly side: 'indentLeft' | 'indentRight'
  /** how much of the lines it takes */
  readonly width: number
  /** from the start of the next paragraph */
  readonly top: number
  readonly bottom: number
}

/** px; words run over a banner that leaves them less, as they would be torn into letters beside it */
const leastRoom = 96

export function leavesRoomBeside(drawing: AnchoredDrawing, page: PageSetup): boolean {
  const left = leftOf(drawing, page, { width: page.contentWidth, depth: 0 })
  return Math.max(left, page.contentWidth - left - drawing.width) >= leastRoom
}

/**
 * The text of headers and footers keeps clear of the drawings at its sides by indents: a header is low,
 * and a logo stands beside its words, not above them.
 */
export class HeaderRoom {
  readonly #page: PageSetup
  /** those that reach beside the next paragraph or below its start */
  #sides: readonly Side[] = []
  /** px from the page's upper edge to the next paragraph, roughly */
  #top: number

  constructor(page: PageSetup, kind: Story['kind']) {
    this.#page = page
    this.#top = kind === 'header' ? page.header : page.top + page.contentHeight
  }

  /**
   * Takes in the drawings of the next paragraph, and changes `attrs` so that its text keeps clear of them. `height` is that of
   * the paragraph in px. To be called for each paragraph in turn, also for one without drawings.
   */
  indent(
    attrs: AttrsJson<'paragraph'>,
    drawings: readonly AnchoredDrawing[],
    align: GatheredParagraph['align'],
    height: number,
  ): void {
    const added = drawings
      .filter(each => each.anchor.flowsBeside && leavesRoomBeside(each, this.#page))
      .map(each => this.#sideOf(each))
    this.#sides = [...this.#sides, ...added]
    // Lines run into the drawing at the side where they begin. Centred ones mostly end before both.
    const start = align === 'right' ? 'indentRight' : align === 'center' ? undefined : 'indentLeft'
    for (const { side, width, top, bottom } of this.#sides) {
      if (side !== start || top >= height || bottom <= 0) continue
      const extra = Math.max(0, width - Number(attrs[side] ?? 0))
      if (extra === 0) continue
      attrs[side] = round(width)
      if (side === 'indentLeft') attrs.indentFirst = round(Number(attrs.indentFirst ?? 0) + extra)
    }
    this.#top += height
    this.#sides = this.#sides
      .filter(({ bottom }) => bottom > height)
      .map(side => ({ ...side, top: side.top - height, bottom: side.bottom - height }))
  }

  #sideOf(drawing: AnchoredDrawing): Side {
    const { anchor, width, height } = drawing
    const textWidth = this.#page.contentWidth
    const left = leftOf(drawing, this.#page, { width: textWidth, depth: 0 })
    const right = textWidth - left - width
    const onPage = topOnPage(drawing, this.#page)
    const top = onPage === undefined ? anchor.vertical.offset : onPage - this.#top
    const isLeft = left < right
    const distance = isLeft ? anchor.distance.right : anchor.distance.left
    return {
      side: isLeft ? 'indentLeft' : 'indentRight',
      width: Math.max(0, textWidth - (isLeft ? right : left) + distance),
      top,
      bottom: top + height,
    }
  }
}
