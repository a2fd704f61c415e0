import { rangeToMeasure } from '#office/model/dom/ranges.ts'
import { runsLeftToRight } from '#office/text/embedding-levels.ts'
import type { CoordsOptions } from '#office/view/plugins/dompos/dom-pos-options.ts'
import type { DomPosPlugin } from '#office/view/plugins/dompos/dom-pos-plugin.ts'
import type { Sides } from './covered-lines.ts'

/** px: elements without text have rectangles of about no width */
const narrowest = 0.5

/** px: browsers round the sides of neighbouring rectangles apart */
const widestSeam = 1

/** Some text of a line by its offsets */
interface TextInLine {
  readonly line: Element
  readonly from: number
  readonly to: number
}

/**
 * Where the text stands in the line's wrapper, in px: it may be in several pieces if some of the line runs from right to left.
 * Undefined if none does.
 */
export function measureTurnedText(
  { line, from, to }: TextInLine,
  wrapper: HTMLElement,
  dompos: DomPosPlugin,
  coords: CoordsOptions,
): readonly Sides[] | undefined {
  const direction = wrapper.dir === 'rtl' ? 'rtl' : 'ltr'
  if (runsLeftToRight(line.textContent, direction)) return undefined
  const start = dompos.DOMFromOffset(line, from)
  const end = dompos.DOMFromOffset(line, to)
  const origin = dompos.rectAtDOM(wrapper, coords).left
  const range = rangeToMeasure(start.node, start.offset)
  range.setEnd(end.node, end.offset)
  const sides = Array.from(range.getClientRects(), ({ left, top, right, bottom }) => {
    const ends = [
      { x: left, y: top },
      { x: right, y: bottom },
    ]
    const [a = 0, b = 0] = ends.map(corner => dompos.convertCoords(corner, coords).x - origin)
    return { left: Math.min(a, b), right: Math.max(a, b) }
  })
  return joinSides(sides)
}

/** Joins rectangles that overlap or touch: an element and its text each have one, and marks cut words into several. */
function joinSides(sides: readonly Sides[]): readonly Sides[] {
  const joined: Sides[] = []
  for (const { left, right } of sides.toSorted((a, b) => a.left - b.left)) {
    const last = joined.at(-1)
    if (right - left < narrowest) continue
    if (last && left - last.right < widestSeam) {
      joined[joined.length - 1] = { left: last.left, right: Math.max(last.right, right) }
    } else {
      joined.push({ left, right })
    }
  }
  return joined
}
