import type { Size } from '#common/size.ts'
import { cellPadding } from '#common/text/engine-measures.ts'
import { twipsFromPx } from '../../drawing/units.ts'
import {
  childElement,
  descendant,
  elements,
  isElement,
  type XmlElement,
} from '../../xml/xml-element.ts'
import type { DocxSource } from '../docx-source.ts'
import { extentOf } from '../lines/paragraph-extent.ts'
import { propertyValue, readPx } from '../property-values.ts'
import { type BoxAside, type BoxDistance, boxAside } from './box-aside.ts'

/** px; lower boxes beside text are taken for signs, which stand at the start of its line */
const leastHeight = 33

/** px that lines around text take above and below it, with the thin paragraph that stands before them in any box */
const linesAround = 10

/** px beside text with lines at its sides: they stand off it, and the box would cut them off */
const lineRoom = cellPadding + 1

/**
 * Frames (`w:framePr`) are the older form of text boxes. Puts each, as such a box, into the paragraph that
 * follows its own, which is where boxes are anchored. `width` is that of the lines in px, and `boxesOfTable` gives the boxes of
 * tables that don't stand in the text either.
 */
export function framesAsBoxes(
  parent: XmlElement,
  source: DocxSource,
  width: number,
  boxesOfTable: (table: XmlElement) => readonly XmlElement[] = () => [],
): readonly XmlElement[] {
  const blocks = elements(parent)
  const paragraphs = blocks.filter(({ name }) => name === 'w:p')
  const framed = paragraphs.filter(paragraph => placeOf(paragraph, source))
  // A table in a frame says so in each paragraph of its cells, also where a cell's turned text stands in a box.
  const isOfTable = inTables.has(parent.name) && framed.length === paragraphs.length
  const tables = new Map<XmlElement, readonly XmlElement[]>()
  for (const block of blocks) {
    const ofTable = block.name === 'w:tbl' ? boxesOfTable(block) : []
    if (ofTable.length > 0) tables.set(block, ofTable)
  }
  if ((framed.length === 0 && tables.size === 0) || isOfTable) return blocks
  const result: XmlElement[] = []
  let boxes: XmlElement[] = []
  for (let i = 0; i < blocks.length; i++) {
    const block = blocks[i]!
    const table = tables.get(block)
    if (table) {
      boxes.push(...table)
      continue
    }
    const place = placeOf(block, source)
    if (place) {
      const framed = [block]
      while (isSamePlace(place, placeOf(blocks[i + 1], source))) framed.push(blocks[++i]!)
      const besides = framed.flatMap(paragraph => elements(paragraph).filter(isOnPage))
      boxes.push(...besides, boxOf(framed.map(withoutDrawingsOnPage), place, source, width))
      continue
    }
    if (boxes.length > 0 && block.name === 'w:p') {
      result.push(beginningWith(boxes, block))
      boxes = []
      continue
    }
    if (boxes.length > 0 && block.name === 'w:tbl') {
      result.push(holder(boxes))
      boxes = []
    }
    result.push(block)
  }
  if (boxes.length > 0) result.push(holder(boxes))
  return result
}

const ofPage = new Set(['page', 'margin'])

/** Reports have the lines between their frames in these. In a box, such a drawing would count from there. */
function isOnPage(run: XmlElement): boolean {
  const anchor = descendant(run, 'w:drawing', 'wp:anchor')
  const starts = ['wp:positionH', 'wp:positionV'].map(name => childElement(anchor, name))
  return starts.every(start => ofPage.has(start?.attributes.relativeFrom ?? ''))
}

const withoutDrawingsOnPage = (paragraph: XmlElement): XmlElement => ({
  ...paragraph,
  children: paragraph.children.filter(child => !isElement(child) || !isOnPage(child)),
})

const inTables: ReadonlySet<string> = new Set(['w:tc', 'w:txbxContent'])

/** A page may end in the paragraph: they stand where it begins. */
function beginningWith(boxes: readonly XmlElement[], paragraph: XmlElement): XmlElement {
  const children = [...paragraph.children]
  const properties = children.findIndex(child => isElement(child) && child.name === 'w:pPr')
  children.splice(properties + 1, 0, ...boxes)
  return { ...paragraph, children }
}

type Place = Readonly<Record<string, string>>

/**
 * Undefined for a paragraph in the text's flow. Initials are frames, too, but stay in it if they are as high as one
 * line, or where lines begin at the right.
 */
function placeOf(block: XmlElement | undefined, { paragraphs }: DocxSource): Place | undefined {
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
    (!(Number(place['w:lines']) > 1) || paragraphs.propertiesOf(properties, undefined).rightToLeft)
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

/** Without a height, none is exact. */
const saysNothing = (place: Place): boolean =>
  Object.entries(place).every(
    ([name, value]) =>
      unframedPlace.get(name) === value || (name === 'w:hRule' && !readPx(place['w:h'])),
  )

/** A drop cap, which has the first lines of its text beside itself. */
function isInitial(place: Place): boolean {
  return (place['w:dropCap'] ?? 'none') !== 'none'
}

function isSamePlace(place: Place, other: Place | undefined): boolean {
  const names = Object.keys(place)
  return (
    other !== undefined &&
    names.length === Object.keys(other).length &&
    names.every(name => place[name] === other[name])
  )
}

const element = (
  name: string,
  attributes: Record<string, string> = {},
  ...children: (XmlElement | string)[]
): XmlElement => ({ name, attributes, children })

/** A paragraph that takes up next to no room. */
function holder(boxes: readonly XmlElement[]): XmlElement {
  const flat = { 'w:before': '0', 'w:after': '0', 'w:line': '20', 'w:lineRule': 'exact' }
  return element('w:p', {}, element('w:pPr', {}, element('w:spacing', flat)), ...boxes)
}

/** A run with the frame's text box. */
function boxOf(
  paragraphs: readonly XmlElement[],
  place: Place,
  source: DocxSource,
  textWidth: number,
): XmlElement {
  const { width, height, below } = sizeOf(paragraphs, place, source, textWidth)
  const side = hasSideLines(paragraphs, source) ? lineRoom : 0
  const align = place['w:xAlign'] ?? (isAtRight(place, source) ? 'right' : 'left')
  const isFitted = !readPx(place['w:w'])
  const filled = below > 0 ? [...paragraphs, emptyLine(below, paragraphs.at(-1)!)] : paragraphs
  const content = filled.map(paragraph => {
    const besides = side ? [indentBy(side, paragraph, source)] : []
    return unframed(paragraph, isFitted ? align : undefined, besides)
  })
  return boxAside({
    content,
    width: width + 2 * side,
    height,
    ...startsOf(place, side, width),
    distance: distancesOf(place, height),
    flowsBeside: place['w:wrap'] !== 'notBeside',
    liesOver: place['w:wrap'] === 'none',
  })
}

/** Lines around a frame's text, and its ground, are as high as the frame: more of the same paragraph fills it. */
function emptyLine(height: number, { name, children }: XmlElement): XmlElement {
  const spacing = {
    'w:before': '0',
    'w:after': '0',
    'w:line': twips(height),
    'w:lineRule': 'exact',
  }
  const look = children.filter(isElement).filter(child => child.name === 'w:pPr')
  const own = look.flatMap(elements).filter(child => !/^w:(?:spacing|numPr)$/.test(child.name))
  return element(name, {}, element('w:pPr', {}, ...own, element('w:spacing', spacing)))
}

interface FrameSize extends Size {
  /** px between its text and its lower end, where they can be seen */
  readonly below: number
}

/** px; what the frame doesn't say, its text does. */
function sizeOf(
  paragraphs: readonly XmlElement[],
  place: Place,
  source: DocxSource,
  textWidth: number,
): FrameSize {
  const extents = paragraphs.map(paragraph => extentOf(paragraph, source))
  // Lines around the text stand off it.
  const besides = hasSideLines(paragraphs, source) ? 2 * lineRoom : 0
  const longest = extents.reduce((most, { width }) => Math.max(most, width), 0) + besides
  const width = readPx(place['w:w']) || Math.min(longest, textWidth)
  const ownHeight = readPx(place['w:h']) ?? 0
  const text = extents.reduce((sum, { heightIn }) => sum + heightIn(width), -extents.at(-1)!.after)
  const below = isFramed(paragraphs, source) ? ownHeight - text - linesAround : 0
  if (place['w:hRule'] === 'exact' && ownHeight > 0) return { width, height: ownHeight, below }
  const least = verticalOrigin(place) === 'text' ? leastHeight : 0
  return { width, height: Math.max(ownHeight, text + besides, least), below }
}

const twips = (px: number) => String(Math.round(twipsFromPx(px)))

function verticalOrigin(place: Place): string {
  const isInText = place['w:y'] === undefined && verticalAlign(place) === undefined
  return place['w:vAnchor'] ?? (isInText ? 'text' : 'margin')
}

const verticalAlign = ({ 'w:yAlign': align }: Place) => (align === 'inline' ? undefined : align)

function distancesOf(place: Place, height: number): BoxDistance {
  const across = readPx(place['w:hSpace']) ?? 0
  const down = readPx(place['w:vSpace']) ?? 0
  // An initial ends with the last of its lines, which are drawn a little lower or higher than they are in the file.
  const bottom = isInitial(place) ? -height / (2 * Number(place['w:lines'])) : down
  return { left: across, top: down, right: across, bottom }
}

/** `side` px of the box stand before its text. An initial in the margin is `width` px wide. */
function startsOf(place: Place, side: number, width: number): Pick<BoxAside, 'across' | 'down'> {
  const isInMargin = place['w:dropCap'] === 'margin'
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
      offset: readPx(place['w:y']),
    },
  }
}

function isAtRight(place: Place, { page }: DocxSource): boolean {
  const start = place['w:hAnchor'] === 'page' ? 0 : page.left
  return start + (readPx(place['w:x']) ?? 0) > page.width / 2
}

/** Whether it can be seen how high the text's own place is. */
function isFramed(paragraphs: readonly XmlElement[], source: DocxSource): boolean {
  return paragraphs.some(paragraph => {
    const properties = childElement(paragraph, 'w:pPr')
    const { borders, background } = source.paragraphs.propertiesOf(properties, undefined)
    return Boolean(background || borders?.bottom?.width)
  })
}

function hasSideLines(paragraphs: readonly XmlElement[], source: DocxSource): boolean {
  return paragraphs.some(paragraph => {
    const properties = childElement(paragraph, 'w:pPr')
    const { borders } = source.paragraphs.propertiesOf(properties, undefined)
    return Boolean(borders?.left?.width || borders?.right?.width)
  })
}

/** Moves both ends of the lines inwards. */
function indentBy(px: number, paragraph: XmlElement, source: DocxSource): XmlElement {
  const properties = childElement(paragraph, 'w:pPr')
  const { start = 0, end = 0 } = source.paragraphs.propertiesOf(properties, undefined)
  return element('w:ind', { 'w:start': twips(start + px), 'w:end': twips(end + px) })
}

/** A frame as wide as its text stands where its lines do: they take its side, if they have none. */
function unframed(
  paragraph: XmlElement,
  align: string | undefined,
  besides: readonly XmlElement[],
): XmlElement {
  const children = paragraph.children.map(child => {
    if (!isElement(child) || child.name !== 'w:pPr') return child
    const kept = elements(child).filter(({ name }) => name !== 'w:framePr')
    const isAligned = !align || kept.some(({ name }) => name === 'w:jc')
    const others = isAligned ? kept : [...kept, element('w:jc', { 'w:val': align })]
    // Without attributes it takes away what a style says.
    return { ...child, children: [element('w:framePr'), ...others, ...besides] }
  })
  return { ...paragraph, children }
}
