import { makeElement } from '../../xml/make-element.ts'
import { replaceChildren } from '../../xml/replace-children.ts'
import {
  childElement,
  descendant,
  elements,
  isElement,
  type XmlElement,
} from '../../xml/xml-element.ts'

/** The properties of a paragraph whose line nobody sees, and which stays on the page of the table below it. */
const unseenLine = makeElement('w:pPr', {}, [
  makeElement('w:keepNext'),
  makeElement('w:spacing', {
    'w:before': 0,
    'w:after': 0,
    'w:line': 1,
    'w:lineRule': 'exact',
  }),
])

/**
 * For its author, a table with a place of its own begins beside the paragraph that follows it in the file, so the drawings of
 * this paragraph are placed from the table's top. Here such a table stands in the text, above the paragraph: the drawings go
 * to an unseen line above the table, to stay where they were.
 */
export function drawingsAtTables(blocks: readonly XmlElement[]): readonly XmlElement[] {
  if (!blocks.some(isPlacedByText)) return blocks
  const result: XmlElement[] = []
  for (const block of blocks) {
    const table = result.at(-1)
    const isBelow = table && block.name === 'w:p' && isPlacedByText(table)
    const drawings = isBelow ? elements(block).flatMap(drawingsOf) : []
    if (drawings.length === 0) {
      result.push(block)
      continue
    }
    // What hides a run hides its drawings.
    const runs = elements(block).flatMap(run =>
      drawingsOf(run).map(drawing => makeElement('w:r', {}, [childElement(run, 'w:rPr'), drawing])),
    )
    result.splice(-1, 0, makeElement('w:p', {}, [unseenLine, ...runs]))
    result.push(without(block, new Set(drawings)))
  }
  return result
}

function isPlacedByText(block: XmlElement): boolean {
  if (block.name !== 'w:tbl') return false
  return descendant(block, 'w:tblPr', 'w:tblpPr')?.attributes['w:vertAnchor'] === 'text'
}

/** Drawings of a run that the text runs over or under, and that count from its paragraph. */
function drawingsOf(run: XmlElement): XmlElement[] {
  return run.name === 'w:r' ? elements(run).filter(countsFromParagraph) : []
}

function countsFromParagraph(element: XmlElement): boolean {
  const drawing =
    element.name === 'mc:AlternateContent' ? descendant(element, 'mc:Choice', 'w:drawing') : element
  const anchor = drawing?.name === 'w:drawing' ? childElement(drawing, 'wp:anchor') : undefined
  const from = childElement(anchor, 'wp:positionV')?.attributes.relativeFrom
  return from === 'paragraph' && childElement(anchor, 'wp:wrapNone') !== undefined
}

function without(paragraph: XmlElement, drawings: ReadonlySet<XmlElement>): XmlElement {
  return replaceChildren(paragraph, run => {
    if (run.name !== 'w:r') return run
    const kept = run.children.filter(child => !isElement(child) || !drawings.has(child))
    return { ...run, children: kept }
  })
}
