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
import { isSamePlace, placeOf } from './frame-place.ts'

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

/** A paragraph that takes up next to no room. */
function holder(boxes: readonly XmlElement[]): XmlElement {
  const flat = { 'w:before': '0', 'w:after': '0', 'w:line': '20', 'w:lineRule': 'exact' }
  const properties = makeElement('w:pPr', {}, [makeElement('w:spacing', flat)])
  return makeElement('w:p', {}, [properties, ...boxes])
}
