import type { BoundingBox } from '#office/drawing/math/bounding-box.ts'
import { isTextNode } from '#office/model/dom/node-kinds.ts'
import { firstDescendant } from '#office/model/dom/tree.ts'
import { isOffsetElement, readSize } from '../../core/pm-element/element-kinds.ts'
import { PmElement } from '../../core/pm-element/pm-element.ts'
import type { LineHit } from './pos-at-coords.ts'

/** Where something on a line is, in the coordinates of the wanted place. Only the horizontal extent counts. */
interface LineRects {
  ofElement(element: Element): BoundingBox
  ofText(text: Text, from: number, to: number): BoundingBox
}

/** A part of a line that no caret can stand in. */
interface LinePiece {
  /** how many positions it takes */
  readonly size: number
  readonly rect: BoundingBox
}

/** The caret's place on the line that is nearest to `x`. */
export function findOffsetInLine(line: Element, x: number, rects: LineRects): LineHit {
  const pmLine = new PmElement(line)
  let offset = pmLine.getOffset()
  for (let child = pmLine.firstChild(); child; child = new PmElement(child).nextSibling()) {
    // A line break: the caret goes before it, however far to the right the point is.
    if (child.matches('[orlibr]') || child.querySelector('[orlibr]')) return { offset, bias: 1 }
    for (const { size, rect } of measurePieces(child, rects)) {
      if (x <= rect.right) {
        const isInFirstHalf = x < (rect.left + rect.right) / 2
        return isInFirstHalf ? { offset, bias: 1 } : { offset: offset + size, bias: -1 }
      }
      offset += size
    }
  }
  return { offset, bias: 1 }
}

/** A text by its characters, anything else as a whole. */
function* measurePieces(element: Element, rects: LineRects): Generator<LinePiece, void> {
  const text = new PmElement(element).isTextElement() ? firstDescendant(element) : null
  if (!text || !isTextNode(text)) {
    const size = isOffsetElement(element) ? (readSize(element) ?? 0) : 0
    yield { size, rect: rects.ofElement(element) }
    return
  }
  let from = 0
  for (const character of text.data) {
    const to = from + character.length
    yield { size: character.length, rect: rects.ofText(text, from, to) }
    from = to
  }
}
