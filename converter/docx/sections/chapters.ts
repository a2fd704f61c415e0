import { groupBy, once, range } from 'es-toolkit'
import { isBulletFormat } from '#office/schema/lists/formats/list-formats.ts'
import {
  type CountedLevel,
  countListItem,
  fillListText,
} from '#office/schema/lists/formats/list-items.ts'
import type { ListLevelJson, NodeJson } from '../../document-json.ts'
import type { ListJson } from '../numbering/list-map.ts'
import { levelCount } from '../text-limits.ts'

/** A heading as headers repeat it. */
export interface ChapterTitle {
  readonly text: string
  /** "Chapter 2", without a point at its end; empty for headings without one */
  readonly number: string
}

/** For headers that can't know their heading: an empty one is better than a wrong one. */
export const untitled: ChapterTitle = { text: '', number: '' }

interface Chapter {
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

/** The headings of a text, asked for in the order of its pages: `moveTo` goes on to a later block and never back. */
export class Chapters {
  readonly #all: () => readonly Chapter[]
  readonly #byLevel: () => Readonly<Record<number, readonly Chapter[]>>
  readonly #source: ChapterSource
  readonly #latest = new Map<number, number>()
  #block = 0

  /** `lists` are those of the blocks, by id. */
  constructor(
    blocks: readonly NodeJson[],
    lists: ReadonlyMap<string, ListJson>,
    source: ChapterSource,
  ) {
    this.#source = source
    this.#all = once(() => findChapters(blocks, lists, source))
    this.#byLevel = once(() =>
      source.namesTopChapters
        ? withHigherLevels(this.#all())
        : groupBy(this.#all(), ({ level }) => level),
    )
  }

  moveTo(block: number): void {
    this.#block = Math.max(this.#block, block)
  }

  /** Whether a heading of one of these levels stands here that counts for all of its page. */
  beginsHere(levels: readonly number[]): boolean {
    if (this.#source.namesTopChapters) {
      // Above all others there is a chapter that pages go by: only the first one names the page on which it begins.
      return levels.length > 0 && this.#all()[0]?.start === this.#block
    }
    return levels.some(level => {
      const chapter = this.#byLevel()[level]?.[this.#find(level)]
      return chapter?.start === this.#block
    })
  }

  /**
   * The title that a page which begins here repeats. Pages before the first heading of the level show that one, or none with
   * `namesTopChapters`. Undefined where the whole text has no such heading: what the file has stored is shown then.
   */
  titleOf(level: number): ChapterTitle | undefined {
    const chapters = this.#byLevel()[level]
    const { isWhole, namesTopChapters } = this.#source
    if (namesTopChapters) return chapters?.[this.#find(level)]?.title ?? untitled
    if (!chapters) return isWhole ? undefined : untitled
    return chapters[Math.max(this.#find(level), 0)]?.title
  }

  /** The next block at which one of these titles changes; Infinity if none does. */
  nextStart(levels: Iterable<number>): number {
    const starts = Array.from(levels, level => {
      const next = this.#byLevel()[level]?.[this.#find(level) + 1]
      return next?.start ?? Number.POSITIVE_INFINITY
    })
    return Math.min(...starts)
  }

  /** The place of the latest chapter in those of its level; -1 before the first one. */
  #find(level: number): number {
    const chapters = this.#byLevel()[level] ?? []
    let at = this.#latest.get(level) ?? -1
    while (chapters[at + 1] && chapters[at + 1]!.start <= this.#block) at++
    this.#latest.set(level, at)
    return at
  }
}

/** By level, the chapters of that and of all higher ones. */
function withHigherLevels(chapters: readonly Chapter[]): readonly Chapter[][] {
  return range(levelCount).map(own => chapters.filter(({ level }) => level <= own))
}

function findChapters(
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

/** Gives list items the numbers that the engine will. */
class ItemCounter {
  readonly #lists: ReadonlyMap<string, ListJson>
  readonly #counted = new Map<string, readonly (ListLevelJson & CountedLevel)[]>()

  constructor(lists: ReadonlyMap<string, ListJson>) {
    this.#lists = lists
  }

  /** Empty for a paragraph without one. */
  next(attrs: NodeJson['attrs']): string {
    const levels = this.#levelsOf(String(attrs?.listId))
    const level = Number(attrs?.listLevel ?? 0)
    const own = levels[level]
    if (!own) return ''
    const path = countListItem(levels, level)
    return isBulletFormat(own.format)
      ? ''
      : fillListText(own.text, levels, path).trim().replace(/\.$/, '')
  }

  #levelsOf(id: string): readonly (ListLevelJson & CountedLevel)[] {
    const known = this.#counted.get(id)
    if (known) return known
    const configs = this.#lists.get(id)?.configs ?? []
    const levels = configs.map((config, level) => ({ ...config, level, index: config.start }))
    this.#counted.set(id, levels)
    return levels
  }
}
