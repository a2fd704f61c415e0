import { once } from 'es-toolkit'
import type { OfficePackage } from '../container/office-package.ts'
import { findDividers, makeUnread } from '../text-dividers.ts'
import { type BlockNames, fillPages, parseTextTop } from '../text-top.ts'
import { parseXml, type XmlStart } from '../xml/parse-xml.ts'
import { childElement, childrenNamed, elements, type XmlElement } from '../xml/xml-element.ts'
import { findEmptyContents } from './fields/empty-contents.ts'
import { hasSetting } from './open-source.ts'
import { blockWrappers } from './sections/sections.ts'
import { isFixed } from './tables/stored-widths.ts'
import { textIn } from './text/text-in.ts'

/** Whether a cell says how wide it is. The width of others depends on the texts in all cells of their column. */
function hasWidth(cell: XmlElement): boolean {
  const width = childElement(childElement(cell, 'w:tcPr'), 'w:tcW')?.attributes
  return (
    width !== undefined && width['w:type'] !== 'auto' && Number.parseFloat(width['w:w'] ?? '') > 0
  )
}

const names: BlockNames = {
  blocks: new Set(['w:p', 'w:tbl']),
  table: 'w:tbl',
  rows: 'w:tr',
  tellsWidths: (row, table) => isFixed(table) || childrenNamed(row, 'w:tc').every(hasWidth),
  wrappers: new Set(['w:document', 'w:body', ...blockWrappers]),
}

/**
 * As `findDividers` takes it. A tracked change of a section holds its former properties: these end no section, and count as
 * a tag that begins nothing.
 */
const tags =
  /<(?<noStart>\/|(?:[\w.-]+:)?sectPrChange[^<>]*>\s*<)?(?:[\w.-]+:)?(?<name>p|tbl|tr|sectPr)(?=[\s/>])/
const section =
  /^<([\w.-]+:)?sectPr(?:\s[^>]*?)?(?:\/>|>[\s\S]*?<\/\1sectPr>(?!\s*<\/\1sectPrChange>))/
/** Characters of what a section says of its pages; people's have some 700. */
const longestSection = 20_000

/**
 * The main part of a long Word file, up to the end of its first pages. Undefined where they are most of it, or where nothing
 * can be read of them yet.
 */
export function readTop(file: OfficePackage): XmlElement | undefined {
  const xml = file.readBytes(file.mainPart)
  const start = xml && parseTextTop(xml, names, file.budget)
  const top = xml ? start && withUnread(start) : cutTree(file.readXml(file.mainPart))
  const body = top ? elements(childElement(top, 'w:body') ?? top) : []
  const updatesFields = once(() => hasSetting(file, file.mainPart, 'w:updateFields'))
  const contents = findEmptyContents(body, updatesFields)
  if (!top || contents === -1) return top
  // Blocks after this mark are only searched for sections.
  const end = makeUnread(0)
  // The contents need the whole text. If there is nothing to read above them, the person waits for the whole.
  return body.slice(0, contents).some(textIn)
    ? changeBody(top, blocks => blocks.toSpliced(contents, 0, end))
    : undefined
}

/** All sections of the file count for what its pages look like. */
function withUnread(start: XmlStart): XmlElement {
  const rest = readLaterSections(start)
  return changeBody(start.root, blocks => [...blocks, ...rest])
}

/** For a document that was made of another format. It is a whole tree already, and only takes long to be converted. */
function cutTree(root: XmlElement | undefined): XmlElement | undefined {
  const isFull = fillPages(names)
  return (
    root &&
    changeBody(root, blocks => {
      for (const [at, block] of blocks.entries()) {
        const rows = block.name === names.table ? elements(block) : []
        const lastRow = rows.findIndex(row => isFull(row, [block]))
        if (lastRow !== -1) {
          const top = { ...block, children: rows.slice(0, lastRow + 1) }
          return blocks.toSpliced(at, 1, top, makeUnread(0))
        }
        if (isFull(block, [])) return blocks.toSpliced(at + 1, 0, makeUnread(0))
      }
      return blocks
    })
  )
}

function changeBody(
  root: XmlElement,
  change: (blocks: readonly XmlElement[]) => readonly XmlElement[],
): XmlElement {
  const children = elements(root).map(child =>
    child.name === 'w:body' ? { ...child, children: change(elements(child)) } : child,
  )
  return { ...root, children }
}

function readLaterSections(start: XmlStart): XmlElement[] {
  const { text } = start
  const dividers = findDividers(start, tags, { table: 'tbl', row: 'tr' }, name => name === 'sectPr')
  const texts = dividers
    .slice(0, -1)
    .map(({ at }) => section.exec(text.slice(at, at + longestSection))?.[0])
  // Prefixes are declared at the root.
  const [opening = '', root] = /<([\w.:-]+)[^>]*>/.exec(text) ?? []
  const sections = elements(parseXml(`${opening}${texts.join('')}</${root}>`))
  if (sections.length !== texts.length) throw new Error("The text's sections can't be told apart.")
  return sections.flatMap((element, index) => [makeUnread(dividers[index]!.blocks), element])
}
