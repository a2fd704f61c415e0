import { cssFont, measuringContext } from '#common/measuring-context.ts'
import type { Size } from '#common/size.ts'
import { emuFromPx, pxFromEmu } from '../../drawing/units.ts'
import { readVmlBox } from '../../drawing/vml/read-vml-figures.ts'
import { eastAsianLetters } from '../../fonts/east-asian-letters.ts'
import {
  childElement,
  elements,
  isElement,
  ownText,
  type XmlElement,
} from '../../xml/xml-element.ts'
import type { DocxSource } from '../docx-source.ts'
import { propertyValue, readPx } from '../property-values.ts'
import { cellPadding } from '../tables/cell-margins.ts'
import { paragraphHeight, spacedLine } from './text-extent.ts'

/** px; lower boxes beside text are taken for signs, which stand at the start of its line */
const leastHeight = 33

/** px beside text with lines at its sides: they stand off it, and the box would cut them off */
const lineRoom = cellPadding + 1

/** Initials are seldom longer. */
const mostDrawn = 10

/** How wide a letter is in terms of its font's size: on average, and so that a short text surely fits. */
const usualLetter = 0.47
const wideLetter = 0.55

/** A frame with a page's number is the same on all pages. Where it was saved, the number may have been a short one. */
const moreDigits = 3
const pageCode = /^\s*(?:PAGE|NUMPAGES)\b/i

/**
 * Frames (`w:framePr`) are the older form of text boxes. Puts each, as such a box, into the paragraph that
 * follows its own, which is where boxes are anchored. `width` is that of the lines in px.
 */
export function framesAsBoxes(
  parent: XmlElement,
  source: DocxSource,
  width: number,
): readonly XmlElement[] {
  const blocks = elements(parent)
  const paragraphs = blocks.filter(({ name }) => name === 'w:p')
  const framed = paragraphs.filter(paragraph => placeOf(paragraph, source))
  // A table in a frame says so in each paragraph of its cells.
  const isOfTable = parent.name === 'w:tc' && framed.length === paragraphs.length
  if (framed.length === 0 || isOfTable) return blocks
  const result: XmlElement[] = []
  let boxes: XmlElement[] = []
  for (let i = 0; i < blocks.length; i++) {
    const block = blocks[i]!
    const place = placeOf(block, source)
    if (place) {
      const framed = [block]
      while (isSamePlace(place, placeOf(blocks[i + 1], source))) framed.push(blocks[++i]!)
      boxes.push(boxOf(framed, place, source, width))
      continue
    }
    if (boxes.length > 0 && block.name === 'w:p') {
      result.push({ ...block, children: [...block.children, ...boxes] })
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
  // One without attributes takes away what a style says.
  if (own && Object.keys(own).length === 0) return undefined
  const place = { ...paragraphs.framePlaceOf(propertyValue(properties, 'w:pStyle')), ...own }
  const staysInLine =
    isInitial(place) &&
    (!(Number(place['w:lines']) > 1) || paragraphs.propertiesOf(properties, undefined).rightToLeft)
  return !staysInLine && Object.keys(place).length > 0 ? place : undefined
}

/** A large first letter, which has the first lines of its text beside itself. */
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
  const { width, height } = sizeOf(paragraphs, place, source, textWidth)
  const side = hasSideLines(paragraphs, source) ? lineRoom : 0
  const align = place['w:xAlign'] ?? (isAtRight(place, source) ? 'right' : 'left')
  const isFitted = !readPx(place['w:w'])
  const content = paragraphs.map(paragraph => {
    const besides = side ? [indentBy(side, paragraph, source)] : []
    return unframed(paragraph, isFitted ? align : undefined, besides)
  })
  const shape = element(
    'wps:wsp',
    {},
    element('wps:spPr', {}, element('a:prstGeom', { prst: 'rect' })),
    element('wps:txbx', {}, { name: 'w:txbxContent', attributes: {}, children: content }),
    element('wps:bodyPr', { lIns: '0', tIns: '0', rIns: '0', bIns: '0' }),
  )
  const anchor = element(
    'wp:anchor',
    distancesOf(place),
    ...positionsOf(place, side, width),
    element('wp:extent', { cx: emu(width + 2 * side), cy: emu(height) }),
    element(
      /^(?:notBeside|none)$/.test(place['w:wrap'] ?? '') ? 'wp:wrapTopAndBottom' : 'wp:wrapSquare',
    ),
    element('a:graphic', {}, element('a:graphicData', {}, shape)),
  )
  return element('w:r', {}, element('w:drawing', {}, anchor))
}

/** px; what the frame doesn't say, its text does. */
function sizeOf(
  paragraphs: readonly XmlElement[],
  place: Place,
  source: DocxSource,
  textWidth: number,
): Size {
  const extents = paragraphs.map(paragraph => extentOf(paragraph, source))
  const widthOf = (extent: Extent) => (isInitial(place) ? extent.drawnWidth() : extent.width)
  const longest = extents.reduce((most, extent) => Math.max(most, widthOf(extent)), 0)
  const width = readPx(place['w:w']) || Math.min(longest, textWidth)
  const ownHeight = readPx(place['w:h']) ?? 0
  if (place['w:hRule'] === 'exact') return { width, height: ownHeight }
  const needed = extents.reduce((sum, { heightIn }) => sum + heightIn(width), 0)
  const least = verticalOrigin(place) === 'text' ? leastHeight : 0
  return { width, height: Math.max(ownHeight, needed - extents.at(-1)!.after, least) }
}

const emu = (px: number) => String(emuFromPx(px))

function verticalOrigin(place: Place): string {
  const isInText = place['w:y'] === undefined && verticalAlign(place) === undefined
  return place['w:vAnchor'] ?? (isInText ? 'text' : 'margin')
}

const verticalAlign = ({ 'w:yAlign': align }: Place) => (align === 'inline' ? undefined : align)

function distancesOf(place: Place): Record<string, string> {
  const across = emu(readPx(place['w:hSpace']) ?? 0)
  const down = emu(readPx(place['w:vSpace']) ?? 0)
  return { distL: across, distR: across, distT: down, distB: down }
}

/** `side` px of the box stand before its text. An initial in the margin is `width` px wide. */
function positionsOf(place: Place, side: number, width: number): XmlElement[] {
  const isInMargin = place['w:dropCap'] === 'margin'
  const outdent = isInMargin ? width : 0
  const position = (name: string, from: string, align?: string, offset = 0) =>
    element(
      name,
      { relativeFrom: from },
      align ? element('wp:align', {}, align) : element('wp:posOffset', {}, emu(offset)),
    )
  const horizontal = isInMargin ? 'text' : (place['w:hAnchor'] ?? 'text')
  const vertical = verticalOrigin(place)
  return [
    position(
      'wp:positionH',
      horizontal === 'text' ? 'column' : horizontal,
      place['w:xAlign'],
      (readPx(place['w:x']) ?? 0) - side - outdent,
    ),
    position(
      'wp:positionV',
      vertical === 'text' ? 'paragraph' : vertical,
      verticalAlign(place),
      readPx(place['w:y']),
    ),
  ]
}

function isAtRight(place: Place, { page }: DocxSource): boolean {
  const start = place['w:hAnchor'] === 'page' ? 0 : page.left
  return start + (readPx(place['w:x']) ?? 0) > page.width / 2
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
  const twips = (length: number) => String(Math.round(15 * (length + px)))
  return element('w:ind', { 'w:start': twips(start), 'w:end': twips(end) })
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

export interface Extent {
  /** px of all of it in one line, at most */
  readonly width: number
  /** px of a few letters as they are drawn */
  drawnWidth(): number
  /** px below the paragraph */
  readonly after: number
  heightIn(width: number): number
}

/** The room that a paragraph needs, before it is read. */
export function extentOf(paragraph: XmlElement, source: DocxSource): Extent {
  const properties = source.paragraphs.propertiesOf(childElement(paragraph, 'w:pPr'), undefined)
  const style = source.paragraphs.textStyleOf(properties.styleId, undefined, undefined, {})
  const found = measure(paragraph)
  const { latin, marks } = source.runs.of(style, found.look)
  const { size, lineHeight, name } = latin
  const font = `${marks.some(({ _ }) => _ === 'strong') ? 'bold ' : ''}${cssFont(size / 0.75, name)}`
  const indent = Math.max(0, (properties.start ?? 0) + (properties.firstLine ?? 0))
  const letters = (found.letters * size) / 0.75
  const later = (found.laterLetters * size) / 0.75
  const height = Math.max(spacedLine(lineHeight, properties.line), found.pictureHeight)
  return {
    width: Math.ceil(Math.max((letters + later) * wideLetter, found.pictureWidth)),
    drawnWidth: () =>
      Math.ceil(
        indent + Math.max(drawnTextWidth(found.start, font) ?? letters, found.pictureWidth),
      ),
    after: properties.after ?? 0,
    heightIn: width =>
      Math.ceil(
        paragraphHeight({ length: letters * usualLetter, lineHeight: height }, properties, width),
      ),
  }
}

function drawnTextWidth(text: string, font: string): number | undefined {
  const context = measuringContext()
  if (!context) return undefined
  context.font = font
  return context.measureText(text).width
}

interface Found {
  letters: number
  /** that other pages may have besides */
  laterLetters: number
  /** the first few of them */
  start: string
  /** of the first run */
  look?: XmlElement
  pictureWidth: number
  pictureHeight: number
}

/** East Asian ones are twice as wide. */
function lettersIn(text: string): number {
  return text
    .split(eastAsianLetters)
    .reduce((sum, part, at) => sum + part.length * (1 + (at % 2)), 0)
}

function measure(
  parent: XmlElement,
  found: Found = { letters: 0, laterLetters: 0, start: '', pictureWidth: 0, pictureHeight: 0 },
): Found {
  for (const child of elements(parent)) {
    if (child.name === 'w:t') {
      const text = ownText(child)
      found.letters += lettersIn(text)
      if (found.start.length < mostDrawn) found.start += text.slice(0, mostDrawn)
    } else if (child.name === 'w:instrText') {
      if (pageCode.test(ownText(child))) found.laterLetters += moreDigits
    } else if (child.name === 'wp:extent') {
      const { cx, cy } = child.attributes
      found.pictureWidth = Math.max(found.pictureWidth, pxFromEmu(Number(cx)) || 0)
      found.pictureHeight = Math.max(found.pictureHeight, pxFromEmu(Number(cy)) || 0)
    } else if (child.name === 'v:shape') {
      const { width, height } = readVmlBox(child)
      found.pictureWidth = Math.max(found.pictureWidth, width)
      found.pictureHeight = Math.max(found.pictureHeight, height)
    } else {
      if (child.name === 'w:r') found.look ??= childElement(child, 'w:rPr')
      if (child.name === 'w:pgNum' || pageCode.test(child.attributes['w:instr'] ?? '')) {
        found.laterLetters += moreDigits
      }
      measure(child, found)
    }
  }
  return found
}
