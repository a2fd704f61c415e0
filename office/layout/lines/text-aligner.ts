import type { TextDirection } from '#common/text/characters/text-direction.ts'
import type { LineEndReason } from '#common/text/lines/line-results.ts'

export type TextAlign = 'left' | 'right' | 'center' | 'justify'

/** px from the start of the line's room */
export type AlignedRange = readonly [start: number, end: number]

/** Aligns the lines of a paragraph in their rooms. */
export class TextAligner {
  readonly #textAlign: TextAlign
  readonly #stretched: readonly LineEndReason[]

  /** Justified lines that end for one of the reasons in `stretched` are as wide as their room. */
  constructor(textAlign: TextAlign, stretched: readonly LineEndReason[] = ['overflow']) {
    this.#textAlign = textAlign
    this.#stretched = stretched
  }

  getTextAlign(): TextAlign {
    return this.#textAlign
  }

  /** Of a content of this width in a room of `total` px. What is too wide sticks out at the end. */
  computeAlignedContentRange(
    width: number,
    total: number,
    direction: TextDirection = 'ltr',
  ): AlignedRange {
    const start = Math.max((total - width) * this.#freeShareBefore(direction), 0)
    return [start, start + width]
  }

  #freeShareBefore(direction: TextDirection): number {
    if (this.#textAlign === 'right') return 1
    if (this.#textAlign === 'justify') return direction === 'rtl' ? 1 : 0
    return this.#textAlign === 'center' ? 0.5 : 0
  }

  /** Whether a line that ends for this reason is as wide as its room. */
  stretches(reason: LineEndReason): boolean {
    return this.#textAlign === 'justify' && this.#stretched.includes(reason)
  }

  /** To the browser, each line is the last one of a block of its own, which `text-align` alone doesn't justify. */
  applyTextAlign(line: HTMLElement, reason: LineEndReason): void {
    if (this.stretches(reason)) line.style.textAlignLast = 'justify'
  }
}
