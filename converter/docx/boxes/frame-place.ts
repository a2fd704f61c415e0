import type { Size } from '#common/size.ts'
import type { Sides } from '../../drawing/figure.ts'
import { childElement, type XmlElement } from '../../xml/xml-element.ts'
import type { DocxSource } from '../docx-source.ts'
import { propertyValue, readPx } from '../property-values.ts'
import type { BoxAside } from './box-aside.ts'

/** Where a frame stands: the attributes of `w:framePr` */
export type Place = Readonly<Record<string, string>>

/**
 * Undefined for a paragraph in the text's flow. Initials are frames, too, but stay in it if they are as high as one
 * line, or where lines begin at the right.
 */
export function placeOf(
  block: XmlElement | undefined,
  { paragraphs }: DocxSource,
): Place | undefined {
  if (block?.name !== 'w:p') return undefined
  const properties = childElement(block, 'w:pPr')
  if (!properties || childElement(properties, 'w:sectPr')) return undefined
  const own = childElement(properties, 'w:framePr')?.attributes
  // One that says nothing takes away what a style says.
  if (own && saysNothing(own)) return undefined
  const place = { ...paragraphs.framePlaceOf(propertyValue(properties, 'w:pStyle')), ...own }
  if (saysNothing(place)) return undefined
  const staysInLine =
    isInitial(place) &&
    (!(Number(place['w:lines']) > 1) || paragraphs.propertiesOf(properties).rightToLeft)
  return staysInLine ? undefined : place
}

/** What a paragraph has without any frame. Word processors write it out to take a frame away. */
const unframedPlace: ReadonlyMap<string, string> = new Map([
  ['w:w', '0'],
  ['w:h', '0'],
  ['w:hRule', 'auto'],
  ['w:x', '0'],
  ['w:y', '0'],
  ['w:xAlign', 'left'],
  ['w:yAlign', 'inline'],
  ['w:hAnchor', 'text'],
  ['w:vAnchor', 'margin'],
  ['w:wrap', 'auto'],
  ['w:dropCap', 'none'],
])

/** Whether a paragraph with this place has no frame. Without a height, the rule for it counts for nothing. */
const saysNothing = (place: Place): boolean =>
  Object.entries(place).every(
    ([name, value]) =>
      unframedPlace.get(name) === value || (name === 'w:hRule' && !readPx(place['w:h'])),
  )

/** A drop cap, which has the first lines of its text beside itself. */
export function isInitial(place: Place): boolean {
  return (place['w:dropCap'] ?? 'none') !== 'none'
}

export function isSamePlace(place: Place, other: Place | undefined): boolean {
  const names = Object.keys(place)
  return (
    other !== undefined &&
    names.length === Object.keys(other).length &&
    names.every(name => place[name] === other[name])
  )
}

export function verticalOrigin(place: Place): string {
  const isInText = place['w:y'] === undefined && verticalAlign(place) === undefined
  return place['w:vAnchor'] ?? (isInText ? 'text' : 'margin')
}

const verticalAlign = ({ 'w:yAlign': align }: Place) => (align === 'inline' ? undefined : align)

/** px */
export interface FrameBox extends Size {
  /** what the box is wider at each side than `width`, which its text has */
  readonly side: number
  /** of an initial: how high the lines beside it are */
  readonly inLines: number
  /** of an initial: how far its box begins above them */
  readonly rise: number
}

export function distancesOf(place: Place, box: FrameBox): Sides {
  const across = readPx(place['w:hSpace']) ?? 0
  const down = readPx(place['w:vSpace']) ?? 0
  const bottom = isInitial(place) ? distanceBelowInitial(place, box) : down
  return { left: across, top: down - box.rise, right: across, bottom }
}

/**
 * The initial ends with the last line beside it. Lines are drawn a little lower or higher than in the file, so a quarter of one
 * is left out: otherwise the line below might give way, too.
 */
function distanceBelowInitial(place: Place, { height, inLines, rise }: FrameBox): number {
  const lineHeight = inLines / Number(place['w:lines'])
  return rise + inLines - lineHeight / 4 - height
}

export function startsOf(
  place: Place,
  { side, width, rise }: FrameBox,
): Pick<BoxAside, 'across' | 'down'> {
  const isInMargin = place['w:dropCap'] === 'margin'
  // It stands before the text, as far as it is wide.
  const outdent = isInMargin ? width : 0
  const horizontal = isInMargin ? 'text' : (place['w:hAnchor'] ?? 'text')
  const vertical = verticalOrigin(place)
  return {
    across: {
      from: horizontal === 'text' ? 'column' : horizontal,
      align: place['w:xAlign'],
      offset: (readPx(place['w:x']) ?? 0) - side - outdent,
    },
    down: {
      from: vertical === 'text' ? 'paragraph' : vertical,
      align: verticalAlign(place),
      offset: (readPx(place['w:y']) ?? 0) - rise,
    },
  }
}

export function isAtRight(place: Place, { page }: DocxSource): boolean {
  const start = place['w:hAnchor'] === 'page' ? 0 : page.left
  return start + (readPx(place['w:x']) ?? 0) > page.width / 2
}
