import { flatSpacing } from '../../word-elements.ts'
import { makeElement } from '../../xml/make-element.ts'
import {
  childElement,
  descendant,
  elements,
  isElement,
  type XmlElement,
} from '../../xml/xml-element.ts'
import type { DocxSource } from '../docx-source.ts'
import { boxOf } from './frame-box.ts'
import { isSamePlace, type Place, placeOf } from './frame-place.ts'

/**
 * Frames (`w:framePr`) are the older form of text boxes. Puts each, as such a box, into the paragraph that follows the frame,
 * which is where boxes are anchored. `width` is that of the lines in px. `boxesOfTable` gives the boxes that take the place
 * of a table, and none for a table that stands in the text.
 */
export function framesAsBoxes(
  parent: XmlElement,
  source: DocxSource,
  width: number,
  boxesOfTable: (table: XmlElement) => readonly XmlElement[] = () => [],
): readonly XmlElement[] {
  const blocks = elements(parent)
  if (isInFramedTable(parent, blocks, source)) return blocks
  const result: XmlElement[] = []
  /** They wait for the next paragraph. */
  let boxes: XmlElement[] = []
  /** Frames, such as large initials, go to the next page with their paragraph. Tables stay on theirs. */
  let areTables = true
  for (let at = 0; at < blocks.length; ) {
    const block = blocks[at]!
    const frame = frameAt(blocks, at, source)
    const aside = frame
      ? boxesOfFrame(frame, source, width)
      : block.name === 'w:tbl'
        ? boxesOfTable(block)
        : []
    at += frame?.paragraphs.length ?? 1
    if (aside.length > 0) {
      boxes.push(...aside)
      if (frame) areTables = false
      continue
    }
    const isPlace = block.name === 'w:p' || block.name === 'w:tbl'
    if (boxes.length === 0 || !isPlace) {
      result.push(block)
      continue
    }
    const takesBoxes = block.name === 'w:p' && !(areTables && beginsPage(block, source))
    if (takesBoxes) result.push(beginningWith(boxes, block))
    else result.push(holder(boxes), block)
    boxes = []
    areTables = true
  }
  if (boxes.length > 0) result.push(holder(boxes))
  return result
}

/** A table in a frame says so in each paragraph of its cells, also where a cell's turned text stands in a box. */
function isInFramedTable(
  parent: XmlElement,
  blocks: readonly XmlElement[],
  source: DocxSource,
): boolean {
  return (
    inTables.has(parent.name) &&
    blocks.every(block => block.name !== 'w:p' || placeOf(block, source) !== undefined)
  )
}

const inTables: ReadonlySet<string> = new Set(['w:tc', 'w:txbxContent'])

interface StoredFrame {
  readonly place: Place
  readonly paragraphs: readonly XmlElement[]
}

/** The frame that begins with the block at `start`: paragraphs with the same place share one. */
function frameAt(
  blocks: readonly XmlElement[],
  start: number,
  source: DocxSource,
): StoredFrame | undefined {
  const place = placeOf(blocks[start], source)
  if (!place) return undefined
  let end = start + 1
  while (isSamePlace(place, placeOf(blocks[end], source))) end++
  return { place, paragraphs: blocks.slice(start, end) }
}

function boxesOfFrame(
  { place, paragraphs }: StoredFrame,
  source: DocxSource,
  width: number,
): XmlElement[] {
  const besides = paragraphs.flatMap(paragraph => elements(paragraph).filter(isOnPage))
  return [...besides, boxOf(paragraphs.map(withoutDrawingsOnPage), place, source, width)]
}

const ofPage = new Set(['page', 'margin'])

/**
 * Whether a run holds a drawing that is placed by the page, such as the lines between the frames of a report. In a box, it
 * would be placed by that instead.
 */
function isOnPage(run: XmlElement): boolean {
  const anchor = descendant(run, 'w:drawing', 'wp:anchor')
  const starts = ['wp:positionH', 'wp:positionV'].map(name => childElement(anchor, name))
  return starts.every(start => ofPage.has(start?.attributes.relativeFrom ?? ''))
}

const withoutDrawingsOnPage = (paragraph: XmlElement): XmlElement => ({
  ...paragraph,
  children: paragraph.children.filter(child => !isElement(child) || !isOnPage(child)),
})

/** What stands above such a paragraph is on the page before it. */
const beginsPage = (paragraph: XmlElement, { paragraphs }: DocxSource): boolean =>
  paragraphs.propertiesOf(childElement(paragraph, 'w:pPr')).pageBreakBefore === true

/** Boxes come before the text: as a page may end in the paragraph, they would else go to the next one. */
function beginningWith(boxes: readonly XmlElement[], paragraph: XmlElement): XmlElement {
  const children = [...paragraph.children]
  const properties = children.findIndex(child => isElement(child) && child.name === 'w:pPr')
  children.splice(properties + 1, 0, ...boxes)
  return { ...paragraph, children }
}

/** A paragraph for boxes that no other one follows on their page. It takes up next to no room. */
function holder(boxes: readonly XmlElement[]): XmlElement {
  return makeElement('w:p', {}, [makeElement('w:pPr', {}, [flatSpacing]), ...boxes])
}
