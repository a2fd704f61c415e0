import type { NodeJson } from '../../document-json.ts'
import type { PlacedDrawing } from '../../drawing/placed-drawing.ts'
import { fillRooms, measureParagraph } from '../../measuring/fill-rooms.ts'
import type { UsualLook } from '../../measuring/usual-look.ts'
import { childElement, elements, type XmlElement } from '../../xml/xml-element.ts'
import { chosenContent } from './chosen-content.ts'
import { changeBox, lineWidthOf, type StoredBox, storedBoxOf } from './stored-box.ts'

/** Boxes that share a text, as the columns of a newspaper do: each takes what those before it have no room for. */
export class LinkedBoxes {
  readonly #body: XmlElement
  /** the names of all boxes that weren't read yet */
  #left: Set<string> | undefined
  /** by the name of the next box, what is left for it */
  readonly #rests = new Map<string, readonly NodeJson[]>()

  constructor(body: XmlElement) {
    this.#body = body
  }

  /** Gives the box its part of the text. Any other drawing stays as it is. */
  fill(drawing: PlacedDrawing, element: XmlElement, usual: UsualLook): PlacedDrawing {
    const link = findLink(element)
    const box = drawing.overlays ? undefined : storedBoxOf(drawing.node)
    if (!link || !box) return drawing
    const rest = this.#rests.get(link.name)
    const text = rest ?? box.blocks
    const goesOn = link.next !== undefined && this.#isLeft(link.next, link.name)
    if ((!rest && !goesOn) || !text.every(({ type }) => type === 'paragraph')) return drawing
    const [own = [], left = []] = goesOn ? partText(text, box, usual) : [text]
    if (goesOn) this.#rests.set(link.next!, left)
    const blocks: readonly NodeJson[] = own.length > 0 ? own : [{ type: 'paragraph' }]
    return { ...drawing, node: changeBox(drawing.node, { blocks }) }
  }

  /** Boxes that stand alone name themselves as the next. */
  #isLeft(next: string, own: string): boolean {
    this.#left ??= namesIn(this.#body)
    this.#left.delete(own)
    return this.#left.has(next)
  }
}

/** A box in a row of them. */
interface BoxLink {
  readonly name: string
  /** that of the box in which its text goes on */
  readonly next?: string | undefined
}

/** What tells of the text of a shape alone; texts in it have boxes of their own. */
function findLink(element: XmlElement): BoxLink | undefined {
  const own = linkOf(element)
  if (own) return own
  const content = element.name === 'mc:AlternateContent' ? chosenContent(element) : element
  for (const child of elements(content)) {
    const found = findLink(child)
    if (found) return found
  }
  return undefined
}

function linkOf(element: XmlElement): BoxLink | undefined {
  const { id, seq } = element.attributes
  if (element.name === 'wps:txbx' || element.name === 'wps:linkedTxbx') {
    const place = Number(seq) || 0
    return { name: `${id} ${place}`, next: id && `${id} ${place + 1}` }
  }
  const text = element.name.startsWith('v:') ? childElement(element, 'v:textbox') : undefined
  const next = /mso-next-textbox:\s*#([^;\s]+)/.exec(text?.attributes.style ?? '')?.[1]
  return text && { name: id ?? '', next }
}

function namesIn(body: XmlElement): Set<string> {
  const names = new Set<string>()
  const visit = (element: XmlElement) => {
    const link = linkOf(element)
    if (link) names.add(link.name)
    for (const child of elements(element)) visit(child)
  }
  visit(body)
  return names
}

function partText(text: readonly NodeJson[], box: StoredBox, usual: UsualLook): NodeJson[][] {
  const width = lineWidthOf(box)
  const height = box.height - box.insets.top - box.insets.bottom
  const measured = text.map(paragraph => measureParagraph(paragraph, width, usual))
  return fillRooms(measured, room => (room === 0 ? height : Number.POSITIVE_INFINITY))
}
