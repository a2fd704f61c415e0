import type { NodeJson } from '../../document-json.ts'
import type { ListJson } from '../numbering/list-map.ts'
import { ItemCounter } from './item-counter.ts'

/** A heading as headers repeat it. */
export interface ChapterTitle {
  readonly text: string
  /** "Chapter 2", without a point at its end; empty for headings without one */
  readonly number: string
}

/** For headers that can't know their heading: an empty one is better than a wrong one. */
export const untitled: ChapterTitle = { text: '', number: '' }

export interface Chapter {
  readonly level: number
  /** the place of its first block, which may be an empty one above the heading */
  readonly start: number
  readonly title: ChapterTitle
}

/** What is known of a text beside its blocks. */
export interface ChapterSource {
  /** More blocks may follow otherwise. */
  readonly isWhole: boolean
  /** See `TextSettings`: a page is in the chapter that its first line is in, also if that has no section yet. */
  readonly namesTopChapters: boolean
}

/** The headings of a text, in its order. */
export function findChapters(
  blocks: readonly NodeJson[],
  lists: ReadonlyMap<string, ListJson>,
  { namesTopChapters }: ChapterSource,
): readonly Chapter[] {
  const chapters: Chapter[] = []
  const counter = new ItemCounter(lists)
  let start = 0
  blocks.forEach((block, at) => {
    for (const { attrs, content = [] } of paragraphsIn(block)) {
      const number = counter.next(attrs)
      const text = textIn(content).replace(/\s+/g, ' ').trim()
      // Places that links lead to count as headings, too.
      if (attrs?.headingLevel === undefined || attrs.isLinkTarget || text === '') continue
      const level = Number(attrs.headingLevel)
      const above = chapters.at(-1)
      // Pages have the titles of their first headings, and a chapter begins with that of its first section.
      const isFirst = !namesTopChapters && above !== undefined && above.level < level
      chapters.push({ level, start: isFirst ? above.start : start, title: { text, number } })
    }
    if (block.type !== 'paragraph' || block.content) start = at + 1
  })
  return chapters
}

/** With those in tables: paragraphs with borders are drawn as tables. */
function* paragraphsIn(block: NodeJson): Iterable<NodeJson> {
  if (block.type === 'paragraph') yield block
  else for (const child of block.content ?? []) yield* paragraphsIn(child)
}

function textIn(content: readonly NodeJson[]): string {
  return content.map(({ type, text }) => (type === 'text' ? text : ' ')).join('')
}
