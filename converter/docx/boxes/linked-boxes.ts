import type { NodeJson } from '../../document-json.ts'
import { nodesOf, type PlacedDrawing } from '../../drawing/placed-drawing.ts'
import { countOn } from '../../measuring/count-on.ts'
import {
  fillRooms,
  heightOf,
  type MeasuredParagraph,
  measureParagraph,
} from '../../measuring/fill-rooms.ts'
import type { UsualLook } from '../../measuring/usual-look.ts'
import type { XmlElement } from '../../xml/xml-element.ts'
import type { ListJson } from '../numbering/list-map.ts'
import { type BoxLink, findLink, findUnfinished } from './box-links.ts'
import { giveLists } from './box-lists.ts'
import { changeBox, fillBox, lineWidthOf, type StoredBox, storedBoxOf } from './stored-box.ts'

/** Boxes that share a text, as the columns of a newspaper do: each takes what those before it have no room for. */
export class LinkedBoxes {
  readonly #body: XmlElement
  /** the boxes whose text goes on in one that is read later; found with the first that names a next one */
  #unfinished: ReadonlySet<XmlElement> | undefined
  /** by the name of the next box, what is left for it */
  readonly #rests = new Map<string, readonly NodeJson[]>()
  /**
   * Empty boxes that were read already, by name. Drawings aren't always read in the order in which text flows through
   * them.
   */
  readonly #waiting = new Map<string, WaitingBox>()

  constructor(body: XmlElement) {
    this.#body = body
  }

  /** Gives the box its part of the text. Any other drawing stays as it is. `lists` are those of all boxes. */
  fill(
    drawing: PlacedDrawing,
    element: XmlElement,
    usual: UsualLook,
    lists: Map<string, ListJson>,
  ): PlacedDrawing {
    const link = findLink(element)
    if (!link) return drawing
    const nodes = nodesOf(drawing)
    // Its filling or shadow may be a picture behind it.
    const at = nodes.findLastIndex(({ type }) => type === 'shape')
    const box = nodes[at] && storedBoxOf(nodes[at])
    if (!box) return drawing
    const rest = this.#rests.get(link.name)
    const text = rest ?? box.blocks
    if (!rest && text.every(isEmpty)) return drawing
    const goesOn = this.#goesOn(link)
    if ((!rest && !goesOn) || !text.every(({ type }) => type === 'paragraph')) return drawing
    // A later copy of the box has the same name, but not the same text.
    this.#rests.delete(link.name)
    const own = goesOn ? this.#takePart(text, box, link, usual, lists) : text
    const blocks: readonly NodeJson[] = own.length > 0 ? own : [{ type: 'paragraph' }]
    const [node, ...overlays] = nodes.with(at, changeBox(nodes[at]!, { blocks }))
    return { ...drawing, node: node!, ...(drawing.overlays && { overlays }) }
  }

  /**
   * Keeps an empty box, in case that text comes for it from a box that is read later. That text is put into the drawing
   * itself, so it mustn't be copied any more.
   */
  keepOpen(drawing: PlacedDrawing, element: XmlElement): void {
    const link = findLink(element)
    const shape = nodesOf(drawing).findLast(({ type }) => type === 'shape')
    const box = shape && storedBoxOf(shape)
    if (!link || !shape || !box?.blocks.every(isEmpty)) return
    this.#waiting.set(link.name, { link, shape, box })
  }

  #goesOn({ element, name, next }: BoxLink): boolean {
    if (next === undefined || next === name) return false
    this.#unfinished ??= findUnfinished(this.#body)
    return this.#unfinished.has(element) || this.#waiting.has(next)
  }

  /** Gives what the box has room for, and passes on the rest. */
  #takePart(
    text: readonly NodeJson[],
    box: StoredBox,
    link: BoxLink,
    usual: UsualLook,
    lists: Map<string, ListJson>,
  ): readonly NodeJson[] {
    const [own, rest] = partText(text, box, usual)
    this.#passOn(countOn(rest, own, lists), link, usual, lists)
    return own
  }

  /** Fills the boxes behind that of `from` as far as they were read already. What is left then is kept for the next one. */
  #passOn(
    text: readonly NodeJson[],
    from: BoxLink,
    usual: UsualLook,
    lists: Map<string, ListJson>,
  ): void {
    let rest = text
    let link = from
    for (;;) {
      // Copied boxes have the same names. One whose next box is still to be read has no use for an earlier one of that name.
      const next = this.#unfinished?.has(link.element) ? undefined : this.#waiting.get(link.next!)
      if (!next) {
        this.#rests.set(link.next!, rest)
        return
      }
      this.#waiting.delete(next.link.name)
      const goesOn = this.#goesOn(next.link)
      const [part, further] = goesOn ? partText(rest, next.box, usual) : [rest, []]
      if (part.length > 0) fillBox(next.shape, part)
      giveLists(next.shape, lists)
      if (!goesOn) return
      rest = countOn(further, part, lists)
      link = next.link
    }
  }
}

/** An empty box that was read before the text that goes on in it */
interface WaitingBox {
  readonly link: BoxLink
  readonly shape: NodeJson
  readonly box: StoredBox
}

const isEmpty = ({ type, content = [] }: NodeJson): boolean =>
  type === 'paragraph' && content.length === 0

/** What the box has room for, and the rest. */
function partText(
  text: readonly NodeJson[],
  box: StoredBox,
  usual: UsualLook,
): readonly [own: readonly NodeJson[], rest: readonly NodeJson[]] {
  const width = lineWidthOf(box)
  const height = box.height - box.insets.top - box.insets.bottom
  const measured: MeasuredParagraph[] = []
  // A book may be one such text: each box measures it up to the paragraph that begins below.
  let used = 0
  for (const paragraph of text) {
    const next = measureParagraph(paragraph, width, usual)
    measured.push(next)
    if (used > height) break
    used += heightOf(next)
  }
  const [own = [], rest = []] = fillRooms(measured, at =>
    at === 0 ? height : Number.POSITIVE_INFINITY,
  )
  return [own, [...rest, ...text.slice(measured.length)]]
}
