import { sumBy } from 'es-toolkit'
import type { OfficePackage } from './container/office-package.ts'
import type { ReadingBudget } from './container/reading-budget.ts'
import { makeElement } from './xml/make-element.ts'
import { parseXmlStart, type XmlStart } from './xml/parse-xml.ts'
import type { ElementTaker } from './xml/tree-builder.ts'
import { childElement, elements, isElement, type XmlElement } from './xml/xml-element.ts'

/*
 * Of a long text, the top is read ahead of the rest: its first pages. Their tree is that of a whole document, in which
 * an element stands for all that is left out: later pages also decide on the look of the first ones.
 */

/**
 * The name of an element that stands for blocks which aren't read. Between two of them is what ends a section. No file can
 * have such an element, as names in XML hold no space.
 */
export const unreadBlocks = 'unread blocks'

/** bytes of XML. Reading the top by itself costs little: from here on its pages stand well ahead of the whole. */
const longText = 256 * 1024
/** Blocks and rows, which take as long. A file made of another format is a tree already, without a size in bytes. */
const manyBlocks = 400

/** Whether its first pages are there long before the rest. */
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

/** How many blocks a row of a table counts as, when the length of sections is estimated: most paragraphs have some lines. */
export const rowAsBlocks = 1 / 3

/** Ends of sections. Real texts have up to twenty, which are all read with the top. */
const mostDividers = 5000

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

/** What ends a section, and how many blocks stand between the one before and it. */
export interface Divider {
  readonly at: number
  readonly blocks: number
}

/**
 * Looks for the sections of the rest, without reading it. The second group of `pattern` holds the name of a tag. The first one
 * holds something only for tags that begin no element, such as closing ones. The last divider is the end of the text.
 */
export function findDividers(
  { text, end, around }: XmlStart,
  pattern: RegExp,
  { table, row }: { readonly table: string; readonly row: string },
  isDivider: (name: string, at: number) => boolean,
): Divider[] {
  const dividers: Divider[] = []
  const tags = new RegExp(pattern, 'g')
  tags.lastIndex = end
  let blocks = 0
  let depth = around.filter(open => open.endsWith(`:${table}`)).length
  for (let tag = tags.exec(text); tag; tag = tags.exec(text)) {
    const [, noStart, name = ''] = tag
    if (name === table) depth += noStart ? -1 : 1
    if (noStart) continue
    // The properties and columns of a table count as two rows.
    if (name === table) blocks += depth === 1 ? 2 * rowAsBlocks : 0
    else if (name === row) blocks += depth === 1 ? rowAsBlocks : 0
    else if (depth === 0 && isDivider(name, tag.index)) {
      dividers.push({ at: tag.index, blocks })
      if (dividers.length > mostDividers) throw new Error('The text has too many sections.')
      blocks = 0
    } else if (depth === 0) blocks += 1
  }
  return [...dividers, { at: text.length, blocks }]
}

export function makeUnread(blocks: number): XmlElement {
  return makeElement(unreadBlocks, { blocks })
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
