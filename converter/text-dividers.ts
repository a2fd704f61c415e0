import { makeElement } from './xml/make-element.ts'
import type { XmlStart } from './xml/parse-xml.ts'
import type { XmlElement } from './xml/xml-element.ts'

/**
 * The name of an element that stands for blocks which aren't read. Between two of them is what ends a section. No file can
 * have such an element, as names in XML hold no space.
 */
export const unreadBlocks = 'unread blocks'

/** How many blocks a row of a table counts as, when the length of sections is estimated: most paragraphs have some lines. */
export const rowAsBlocks = 1 / 3

/** Ends of sections. Real texts have up to twenty, which are all read with the top. */
const mostDividers = 5000

/** What ends a section, and how many blocks stand between the one before and it. */
interface Divider {
  readonly at: number
  readonly blocks: number
}

/**
 * Looks for the sections of the rest, without reading it. The group `name` of `pattern` holds the name of a tag, without its
 * prefix, as `table` and `row` are given. The group `noStart` holds something only for tags that begin no element, such as closing
 * ones. The last divider is the end of the text.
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
    const { noStart, name = '' } = tag.groups ?? {}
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

/** Stands for so many blocks. */
export function makeUnread(blocks: number): XmlElement {
  return makeElement(unreadBlocks, { blocks })
}
