import type { NodeJson } from '../../document-json.ts'
import type { ReadParagraph } from '../text/paragraph-builder.ts'

/** Whether nothing stands above the first page break in it. */
export function beginsInBreak({ parts, above }: ReadParagraph): boolean {
  return parts.length > 1 && !parts[0]!.content && above.length === 0
}

/** What stands below the first break. */
export const belowFirstBreak = (paragraph: ReadParagraph): ReadParagraph => ({
  ...paragraph,
  parts: paragraph.parts.slice(1),
  endsColumns: paragraph.endsColumns.slice(1),
})

/** The parts of a paragraph with the breaks between and below them. `endsColumns` says which of these end a column. */
export function partsAndBreaks(
  parts: readonly NodeJson[],
  endsColumns: readonly boolean[],
): NodeJson[] {
  const nodes: NodeJson[] = []
  for (let at = 0; at < Math.max(parts.length, endsColumns.length); at++) {
    const part = parts[at]
    if (part) nodes.push(part)
    if (at < endsColumns.length) nodes.push(breakNode({ endsColumn: endsColumns[at] }))
  }
  return nodes
}

/** With `endsColumn`, the page only ends where there is no other column. */
export const breakNode = ({ endsColumn = false }: { endsColumn?: boolean } = {}): NodeJson => ({
  type: 'page_break',
  ...(endsColumn && { attrs: { endsColumn } }),
})
