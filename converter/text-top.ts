import { sumBy } from 'es-toolkit'
import type { OfficePackage } from './container/office-package.ts'
import type { ReadingBudget } from './container/reading-budget.ts'
import { parseXmlStart, type XmlStart } from './xml/parse-xml.ts'
import type { ElementTaker } from './xml/tree-builder.ts'
import { childElement, elements, isElement, type XmlElement } from './xml/xml-element.ts'

/*
 * Of a long text, the top is read ahead of the rest: its first pages. Their tree is that of a whole document, in which
 * an element stands for all that is left out (`text-dividers.ts`): later pages also decide on the look of the first ones.
 */

/** bytes of XML. Reading the top by itself costs little: from here on its pages stand well ahead of the whole. */
const longText = 256 * 1024
/** Blocks and rows, which take as long. A file made of another format is a tree already, without a size in bytes. */
const manyBlocks = 400

/** Whether its first pages are there long before the rest. `leastSize` is in bytes of XML. */
export function isLongText(file: OfficePackage, leastSize = longText): boolean {
  const { mainPart } = file
  const size = file.sizeOf(mainPart)
  if (size > 0) return size > leastSize
  const body = childElement(file.readXml(mainPart), 'w:body')
  const blocks = body ? elements(body) : []
  return (
    sumBy(blocks, ({ name, children }) => (name === 'w:tbl' ? children.length : 1)) > manyBlocks
  )
}

/** A text that needs more than this share of itself for some pages is as well read whole. */
const largestShare = 0.4
/** Characters, which take two thirds of a second. A text whose first pages need more is read whole. */
const longestStart = 2 * 1024 * 1024

/** The lines of some three pages: more than a screen shows. */
const enoughLines = 150
const lettersInLine = 80

/** How a format calls what a text consists of. */
export interface BlockNames {
  readonly blocks: ReadonlySet<string>
  /** The top of a text may end within one, after any row. */
  readonly table: string
  readonly rows: string
  /** Whether the columns of a table are as wide if it ends with this row. */
  readonly tellsWidths: (row: XmlElement, table: XmlElement) => boolean
  /** elements that may stand around blocks of the text itself */
  readonly wrappers: ReadonlySet<string>
}

/** The beginning of a long text. Undefined where it would spare little. */
export function parseTextTop(
  xml: Uint8Array,
  names: BlockNames,
  budget: ReadingBudget,
): XmlStart | undefined {
  const limit = Math.min(xml.length * largestShare, longestStart)
  return parseXmlStart(xml, fillPages(names), limit, budget)
}

/** Gives a function that is asked of each block and row in turn, and says true when the first pages are full. */
export function fillPages(names: BlockNames): ElementTaker {
  let lines = 0
  /** of the rows of the table that is open */
  let linesOfRows = 0
  return (element, around) => {
    const isRow = element.name === names.rows
    if (!isRow && !names.blocks.has(element.name)) return false
    const blocksAround = isRow && around.at(-1)?.name === names.table ? around.slice(0, -1) : around
    if (!blocksAround.every(({ name }) => names.wrappers.has(name))) return false
    if (isRow) {
      linesOfRows += countLines(element, names)
      return lines + linesOfRows >= enoughLines && names.tellsWidths(element, around.at(-1)!)
    }
    lines += countLines(element, names)
    linesOfRows = 0
    return lines >= enoughLines
  }
}

function countLines(block: XmlElement, { rows }: BlockNames): number {
  let letters = 0
  let rowCount = 0
  const visit = (element: XmlElement) => {
    if (element.name === rows) rowCount += 1
    for (const child of element.children) {
      if (isElement(child)) visit(child)
      else letters += child.length
    }
  }
  visit(block)
  return Math.max(1, rowCount, Math.ceil(letters / lettersInLine))
}
