import { frameSize, readBox } from '../../drawing/box.ts'
import { localChild } from '../../xml/local-name.ts'
import { childElement, descendant, elements, type XmlElement } from '../../xml/xml-element.ts'
import { type DeckPage, shownBases } from './deck-page.ts'
import { placeholderOf } from './placeholders.ts'

/** px */
interface Frame {
  readonly left: number
  readonly top: number
  readonly right: number
  readonly bottom: number
}

/** Shapes of a layout or master that each slide gets a copy of, at most: a deck may have hundreds of slides. */
const mostOwn = 20

const known = new WeakMap<XmlElement, readonly XmlElement[]>()

/** All shapes and controls of a page, back to front, also placeholders that nobody sees. */
export function shapesOf({ xml }: DeckPage): XmlElement[] {
  const parts = ['p:spTree', 'p:controls'].map(name => descendant(xml, 'p:cSld', name))
  return parts.flatMap(part => (part ? elements(part) : []))
}

/**
 * The shapes of a layout or master that aren't drawn once with it, but copied into each slide: those that show the
 * slide's number, and those above them. Some layouts hide the number of their master under such a shape.
 */
export function ownShapes(page: DeckPage): readonly XmlElement[] {
  let own = known.get(page.xml)
  if (!own) {
    own = findOwn(page)
    known.set(page.xml, own)
  }
  return own
}

function findOwn(page: DeckPage): readonly XmlElement[] {
  const shapes = shapesOf(page).filter(shape => !placeholderOf(shape))
  // of all shapes that slides get copies of, also of those on the master below a layout
  const frames = shownBases(page).flatMap(ownShapes).map(frameOf)
  const own: XmlElement[] = []
  for (const shape of shapes) {
    const frame = frameOf(shape)
    if (!holdsNumber(shape) && !frames.some(below => overlap(below, frame))) continue
    // Too many lie above the number: only shapes that hold it are copied.
    if (own.length === mostOwn) return shapes.filter(holdsNumber).slice(0, mostOwn)
    own.push(shape)
    frames.push(frame)
  }
  return own
}

function holdsNumber(element: XmlElement): boolean {
  if (element.name === 'a:fld' && element.attributes.type === 'slidenum') return true
  return elements(element).some(holdsNumber)
}

function frameOf(shape: XmlElement): Frame | undefined {
  const properties = localChild(shape, 'spPr') ?? localChild(shape, 'grpSpPr')
  const box = readBox(childElement(properties, 'a:xfrm') ?? localChild(shape, 'xfrm'))
  if (!box) return undefined
  const { width, height } = frameSize(box)
  const [x, y] = [box.left + box.width / 2, box.top + box.height / 2]
  return { left: x - width / 2, top: y - height / 2, right: x + width / 2, bottom: y + height / 2 }
}

const overlap = (one: Frame | undefined, other: Frame | undefined): boolean =>
  one !== undefined &&
  other !== undefined &&
  one.left < other.right &&
  other.left < one.right &&
  one.top < other.bottom &&
  other.top < one.bottom
