import { pxFromPt } from '#common/css-units.ts'
import { layoutCosts as costs, paintingCosts } from '#common/painting/costs.ts'
import type { PageBudget } from '#common/painting/page-budget.ts'
import { startOfText } from '#common/text/code-points.ts'
import type { XmlElement } from '../../xml/xml-element.ts'
import type { BulletProperties } from './bullets.ts'
import { drawnSize, fontOf, usualSize } from './marks.ts'
import type { TextRun } from './read-runs.ts'
import type { RunProperties } from './run-properties.ts'
import { countLetters } from './shown-paragraphs.ts'

/**
 * Lets the runs of a text through as far as its page's budget allows. What a run costs depends on its look and on the
 * width of its lines: very large letters take a line each.
 */
export class AffordableRuns {
  readonly #paint: PageBudget
  /** ms of layout that have been taken from the page's budget for this text before it was read */
  #spare: number
  /** px */
  #lineWidth = Number.POSITIVE_INFINITY
  /** px of the latest line */
  #filled = 0
  /** the look of the latest text whose font the page has room for */
  #known: RunProperties = {}

  constructor(paint: PageBudget, spare = 0) {
    this.#paint = paint
    this.#spare = spare
  }

  /** Comes before the paragraph's runs. False where there is no room for one more, in lines that are so many px wide. */
  beginParagraph(lineWidth: number): boolean {
    this.#lineWidth = Math.max(lineWidth, 1)
    this.#filled = 0
    return this.#takeAll(costs.line)
  }

  /** Takes what an equation costs from the budget. False where there is no room for it. */
  addEquation(holder: XmlElement): boolean {
    return this.#takeAll(countLetters(holder) * costs.letter)
  }

  /** As much of the run as there is room for, in a font that the page has room for. */
  cut(run: TextRun): TextRun[] {
    const look = this.#inKnownFont(run.look)
    const text = this.#cutText(run.text, look)
    if (text === undefined) return []
    return look === run.look && text === run.text ? [run] : [{ ...run, look, text }]
  }

  /** The marker, as far as the page has room for its font. */
  markerIn(bullet: BulletProperties, { size }: RunProperties): BulletProperties {
    if (!bullet.font && !bullet.size) return bullet
    const isKnown = this.#paint.useFont(JSON.stringify([bullet.font, bullet.size, size]))
    return isKnown ? bullet : { ...bullet, font: undefined, size: undefined }
  }

  #cutText(text: string, look: RunProperties): string | undefined {
    if (text === '\n') {
      this.#filled = 0
      return this.#takeAll(costs.run + costs.line) ? text : undefined
    }
    const width = this.#filled + text.length * letterWidth(look)
    const lines = Math.floor(width / this.#lineWidth)
    this.#filled = lines > 0 ? width % this.#lineWidth : width
    // No text takes more lines than it has letters, however narrow these are.
    const ofLines = costs.line * Math.min(lines, text.length)
    const cost = text.length * costOfLetter(look) + ofLines
    const whole = costs.run + cost
    const taken = this.#take(whole)
    if (taken === whole) return text
    const length = Math.floor((text.length * (taken - costs.run)) / cost)
    return startOfText(text, length) || undefined
  }

  #takeAll(cost: number): boolean {
    return this.#take(cost) === cost
  }

  #take(cost: number): number {
    const spare = Math.min(cost, this.#spare)
    this.#spare -= spare
    const rest = cost - spare
    const taken = rest > 0 ? this.#paint.layOutPart('letters', rest) : 0
    // The sum of both could differ from `cost` by rounding, and callers compare the two.
    return taken === rest ? cost : spare + taken
  }

  #inKnownFont(look: RunProperties): RunProperties {
    if (this.#paint.useFont(nameOf(look))) {
      this.#known = look
      return look
    }
    const { size, isShrunk, letterShare, raise, bold, italic } = this.#known
    const { latin, eastAsia, complexScript } = this.#known
    const faces = { latin, eastAsia, complexScript }
    return { ...look, size, isShrunk, letterShare, raise, bold, italic, ...faces }
  }
}

/** Large ones also take the time to paint what they cover. */
const costOfLetter = (look: RunProperties): number =>
  costs.letter + paintingCosts.area * letterWidth(look) * pxFromPt(drawnSize(look))

/** px, roughly: letters are about half as wide as they are high */
export const letterWidth = ({ size = usualSize, spacing = 0 }: RunProperties): number =>
  Math.max(1, pxFromPt(size / 2 + spacing))

/** The same for all texts that are measured in the same fonts. `#inKnownFont` replaces all that it looks at. */
function nameOf(look: RunProperties): string {
  const { bold, italic, raise, eastAsia, complexScript } = look
  const parts = [fontOf(look), eastAsia, complexScript, drawnSize(look), bold, italic]
  return JSON.stringify([...parts, Boolean(raise)])
}
