import type { NodeJson } from '../../document-json.ts'
import type { PlacedDrawing } from '../../drawing/placed-drawing.ts'
import { fillRooms, measureParagraph } from '../../measuring/fill-rooms.ts'
import type { UsualLook } from '../../measuring/usual-look.ts'
import { elements, type XmlElement } from '../../xml/xml-element.ts'
import { chosenContent } from './chosen-content.ts'
import { changeBox, lineWidthOf, type StoredBox, storedBoxOf } from './stored-box.ts'

/** Boxes that share a text, as the columns of a newspaper do: each takes what those before it have no room for. */
export class LinkedBoxes {
  readonly #body: XmlElement
  /** by the text's id, in how many boxes it goes on */
  #followers: ReadonlyMap<string, number> | undefined
  /** by the text's id, what no box has taken yet */
  readonly #rests = new Map<string, readonly NodeJson[]>()

  constructor(body: XmlElement) {
    this.#body = body
  }

  /** Gives the box its part of the text. Any other drawing stays as it is. */
  fill(drawing: PlacedDrawing, element: XmlElement, usual: UsualLook): PlacedDrawing {
    const link = findLink(element)
    const id = link?.attributes.id
    const box = drawing.overlays ? undefined : storedBoxOf(drawing.node)
    if (!link || id === undefined || !box) return drawing
    const text = link.name === followerName ? this.#rests.get(id) : box.blocks
    if (!text?.every(({ type }) => type === 'paragraph')) return drawing
    const isLast = placeOf(link) >= this.#followersOf(id)
    const [own = [], rest = []] = isLast ? [text] : partText(text, box, usual)
    this.#rests.set(id, rest)
    const blocks: readonly NodeJson[] = own.length > 0 ? own : [{ type: 'paragraph' }]
    return { ...drawing, node: changeBox(drawing.node, { blocks }) }
  }

  #followersOf(id: string): number {
    this.#followers ??= countFollowers(this.#body)
    return this.#followers.get(id) ?? 0
  }
}

const followerName = 'wps:linkedTxbx'
const placeOf = ({ attributes }: XmlElement): number => Number(attributes.seq) || 0

/** What tells of the text of a shape alone; texts in it have boxes of their own. */
function findLink(element: XmlElement): XmlElement | undefined {
  if (element.name === 'wps:txbx' || element.name === followerName) return element
  const content = element.name === 'mc:AlternateContent' ? chosenContent(element) : element
  for (const child of elements(content)) {
    const found = findLink(child)
    if (found) return found
  }
  return undefined
}

function countFollowers(body: XmlElement): ReadonlyMap<string, number> {
  const counts = new Map<string, number>()
  const visit = (element: XmlElement) => {
    if (element.name === followerName) {
      const { id = '' } = element.attributes
      counts.set(id, Math.max(counts.get(id) ?? 0, placeOf(element)))
    }
    for (const child of elements(element)) visit(child)
  }
  visit(body)
  return counts
}

function partText(text: readonly NodeJson[], box: StoredBox, usual: UsualLook): NodeJson[][] {
  const width = lineWidthOf(box)
  const height = box.height - box.insets.top - box.insets.bottom
  const measured = text.map(paragraph => measureParagraph(paragraph, width, usual))
  return fillRooms(measured, room => (room === 0 ? height : Number.POSITIVE_INFINITY))
}
