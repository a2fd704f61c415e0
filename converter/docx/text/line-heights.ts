import { fitLine, lineHeightFactor } from '../../fonts/line-height.ts'
import type { DocxSource } from '../docx-source.ts'
import type { GatheredParagraph } from './gathered-paragraph.ts'
import { pictureLineHeight } from './picture-line.ts'
import type { LineFont } from './run-formats.ts'
import { spacedLine } from './spaced-line.ts'
import { WholeLines } from './whole-lines.ts'

/** How high a paragraph's lines are drawn. Factors count from the size of their font. */
export interface DrawnHeights {
  readonly factor: number
  /** of a line with nothing but the paragraph's end */
  readonly emptyFactor: number
  /** px that the space below them is higher, or lower */
  readonly madeUp: number
  /** px of these that the engine spreads between the lines: all of them below a paragraph are seen */
  readonly spaceInLines: number
  /** px that the letters stand above the middle of their lines */
  readonly raised: number
  /** See the attribute `leastTextSize`. */
  readonly leastSize: number | undefined
}

/** px, more or less than which a text may stand where its author didn't see it */
const leastRaised = 2

/** Gives lines their heights, paragraph by paragraph: those of one page make up for each other. */
export class LineHeights {
  readonly #source: DocxSource
  readonly #lines = new WholeLines()

  constructor(source: DocxSource) {
    this.#source = source
  }

  /** The next paragraph stands at the top of a page. */
  beginPage(): void {
    this.#lines.beginPage()
  }

  next(paragraph: GatheredParagraph): DrawnHeights {
    const { content, properties, lineFont: font, frame } = paragraph
    const leastSize = this.#leastSizeOf(paragraph)
    const text = this.#ofText(paragraph, leastSize)
    // Rows of tables are no higher than their pictures need.
    const grid = frame.cell ? undefined : this.#gridOf(paragraph)
    const pictures = pictureLineHeight(content.parts, font.lineHeight, properties.line, grid)
    return {
      factor:
        pictures === undefined
          ? text.factor
          : lineHeightFactor(pictures, font.size, font.name, leastSize),
      emptyFactor: leastSize
        ? lineHeightFactor(this.#heightInFile(paragraph, font), font.size, font.name)
        : text.factor,
      madeUp: text.madeUp,
      spaceInLines: text.count > 1 && content.parts.length === 1 ? Math.max(0, text.madeUp) : 0,
      raised: pictures === undefined ? this.#raisedBy(paragraph, leastSize) : 0,
      leastSize,
    }
  }

  /** Lines that have a height of their own have it whatever stands in them. */
  #leastSizeOf(paragraph: GatheredParagraph): number | undefined {
    const rule = paragraph.properties.line?.rule ?? 'multiple'
    const areEven = rule !== 'multiple' || this.#gridOf(paragraph) !== undefined
    return areEven ? undefined : paragraph.content.smallSize
  }

  /** Word processors have all that spaced lines are higher than others below their letters. */
  #raisedBy(paragraph: GatheredParagraph, leastSize: number | undefined): number {
    const { properties, lineFont: font } = paragraph
    const { rule, value } = properties.line ?? { rule: 'multiple', value: 1 }
    const own = rule === 'multiple' ? Math.round(font.raised ?? 0) : 0
    if (rule !== 'multiple' || value <= 1) return own
    const ascentAt = (height: number) => fitLine(height, font.size, font.name, leastSize).ascent
    const single = spacedLine(font.lineHeight, undefined, this.#gridOf(paragraph))
    const raised = Math.round(ascentAt(this.#heightInFile(paragraph, font)) - ascentAt(single))
    return own + (raised < leastRaised ? 0 : raised)
  }

  /** The factor of a paragraph's only line where larger letters stand before it. */
  besideMarker(paragraph: GatheredParagraph, marker: LineFont): number | undefined {
    const { content, frame, lineFont } = paragraph
    const isHigher = marker.size > lineFont.size && marker.lineHeight > lineFont.lineHeight
    if (!isHigher || content.parts.length > 1 || content.linesIn(frame.width) > 1) return undefined
    return lineHeightFactor(this.#heightInFile(paragraph, marker), marker.size, marker.name)
  }

  #ofText(
    paragraph: GatheredParagraph,
    leastSize: number | undefined,
  ): { factor: number; madeUp: number; count: number } {
    const { content, properties, lineFont: font, frame } = paragraph
    const height = this.#heightInFile(paragraph, font)
    const draw = (whole: number) => fitLine(whole, font.size, font.name, leastSize)
    if (!frame.isBody && !frame.cell) return { factor: draw(height).factor, madeUp: 0, count: 0 }
    const { after = 0, contextualSpacing, pageBreakBefore } = properties
    const space = contextualSpacing ? 0 : after
    const lines = { height, count: content.linesIn(frame.width), space }
    if (frame.cell) {
      const drawn = frame.lines ?? new WholeLines()
      const { line, madeUp } = drawn.takeNearest(lines, draw)
      return { factor: line.factor, madeUp, count: lines.count }
    }
    if (pageBreakBefore) this.beginPage()
    const { line, madeUp } = this.#lines.take(lines, draw)
    if (content.parts.length > 1) this.beginPage()
    return { factor: line.factor, madeUp, count: lines.count }
  }

  /** px */
  #heightInFile(paragraph: GatheredParagraph, font: LineFont): number {
    return spacedLine(font.lineHeight, paragraph.properties.line, this.#gridOf(paragraph))
  }

  /** px between the page's lines, where the paragraph keeps to them */
  #gridOf({ properties, frame }: GatheredParagraph): number | undefined {
    const { page, boxes } = this.#source
    // Boxes have lines of their own.
    const hasGrid = properties.snapsToGrid !== false && (boxes.depth === 0 || frame.isTurned)
    return hasGrid ? page.lineGrid : undefined
  }
}
