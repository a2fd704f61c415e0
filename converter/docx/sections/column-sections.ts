import { sortBy } from 'es-toolkit'
import type { ColumnSectionJson } from '../../document-json.ts'
import { readFlag } from '../../drawing/read-values.ts'
import { unbalanced } from '../../own-attributes.ts'
import { round } from '../../round.ts'
import { childElement } from '../../xml/xml-element.ts'
import type { DocxSource } from '../docx-source.ts'
import { type Columns, readColumns } from './columns.ts'
import type { BodyBlocks } from './page-sections.ts'
import { frameOfSection } from './section-frame.ts'
import { beginsColumn, beginsPage, type Sections } from './sections.ts'

/** The sections whose text runs in columns. */
export function readColumnSections(
  sections: Sections,
  { blocks, firstBlocks }: BodyBlocks,
  { page, settings }: DocxSource,
): ColumnSectionJson[] {
  return firstBlocks.flatMap((block, index) => {
    if (beginsColumn(sections, index)) return []
    const section = sections.all[index]
    const { width, margins } = frameOfSection(section, sections.main, page)
    const columns = readColumns(section, width)
    let next = index + 1
    while (beginsColumn(sections, next)) next++
    const end = firstBlocks[next] ?? blocks.length
    if (!columns || end === block) return []
    const { 'w:sep': line, [unbalanced]: fillsInOrder } =
      childElement(section, 'w:cols')?.attributes ?? {}
    // Columns are filled equally high only where text goes on below them, on the same page.
    const isBalanced =
      settings.balancesColumns &&
      !fillsInOrder &&
      next < firstBlocks.length &&
      !beginsPage(sections, next)
    const hasLines = readFlag(line)
    const lines = hasLines ? linesBetween(columns, margins?.left) : undefined
    return [
      {
        block,
        end,
        left: round(margins?.left ?? 0),
        columns,
        isBalanced: isBalanced || undefined,
        lines,
      },
    ]
  })
}

/** px from the left of the text to the lines between its columns, which begin `left` px from there. */
function linesBetween(columns: Columns, left = 0): number[] {
  const inOrder = sortBy(columns, ['left'])
  return inOrder.slice(1).map((column, index) => {
    const before = inOrder[index]!
    return round(left + (before.left + before.width + column.left) / 2)
  })
}
