import { parseCssLength } from '#common/css-units.ts'
import { findScriptGap, hasGapBetween } from '#common/text/characters/script-gaps.ts'
import type { CanvasTextStyle } from '#common/text/measuring/canvas-text-style.ts'
import { firstDescendant } from '#office/model/dom/tree.ts'
import { findChildContainer } from '#office/view/core/pm-element/children.ts'
import { isTextElement } from '#office/view/core/pm-element/element-kinds.ts'
import type { SplitText } from './cut-texts.ts'
import { getInlineResult } from './element-results.ts'

interface Piece {
  readonly element: Element
  readonly text: string
  readonly style: CanvasTextStyle
}

/** On lines that have room for gaps which aren't drawn yet */
const undrawn = 'data-undrawn-gaps'

/** To be called for each line of a paragraph with gaps between scripts. */
export function noteScriptGaps(line: Element): void {
  line.setAttribute(undrawn, '')
}

/**
 * Draws the gaps between East Asian letters and other words, in all lines of a part of the page. Each takes an
 * element for the letter before it, which a long text only has where somebody sees it.
 */
export function drawScriptGaps(area: Element, split: SplitText): void {
  for (const line of area.querySelectorAll(`[${undrawn}]`)) {
    line.removeAttribute(undrawn)
    drawGapsOf(line, split)
  }
}

function drawGapsOf(line: Element, split: SplitText): void {
  let before: Piece | undefined
  let element = findChildContainer(line)?.firstElementChild
  for (; element; element = element.nextElementSibling) {
    const text = isTextElement(element) && firstDescendant(element)?.nodeValue
    // A piece that was cut off from the one before has no style of its own.
    const style = styleOf(element) ?? before?.style
    if (!text || !style) {
      before = undefined
      continue
    }
    if (before && hasGapBetween(before.text.charCodeAt(before.text.length - 1), text.charCodeAt(0)))
      widenEnd(before, style.scriptGap, split)
    const end = findScriptGap(text)
    const rest = split(element, end)
    if (rest) element.after(rest)
    before = { element, text: rest ? text.slice(0, end) : text, style }
  }
}

/** Adds the gap to the spacing of the last letter, so that underlines go on through it. */
function widenEnd({ element, text, style }: Piece, gap: number, split: SplitText): void {
  const field = element.querySelector<HTMLElement>('[data-page-field]')
  if (field) {
    // Each page writes its own number into it, so there is no fixed last letter.
    field.style.marginInlineEnd = `${gap}px`
    return
  }
  const letter = split(element, text.length - 1) ?? element
  if (letter !== element) element.after(letter)
  const drawn = firstDescendant(letter)!.parentElement!
  const own = parseCssLength(drawn.style.letterSpacing, 'px') || style.letterSpacing
  drawn.style.letterSpacing = `${own + gap}px`
}

function styleOf(element: Element): CanvasTextStyle | undefined {
  return getInlineResult(element)?.displayStyle
}
