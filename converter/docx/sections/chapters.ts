import { groupBy, once } from 'es-toolkit'
import { formatListNumber, isBulletFormat } from '#office/schema/lists/formats/list-formats.ts'
import type { ListLevelJson, NodeJson } from '../../document-json.ts'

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

/** The headings of a text, told page by page in order: it goes from block to block and never back. */
export class Chapters {
  readonly #byLevel: () => Readonly<Record<number, Chapter[]>>
  readonly #isWhole: boolean
  readonly #latest = new Map<number, number>()
  #block = 0

  /** `lists` are those of the blocks, by id. More blocks may follow where `isWhole` is false. */
  constructor(blocks: readonly NodeJson[], lists: ReadonlyMap<string, unknown>, isWhole: boolean) {
    this.#isWhole = isWhole
    this.#byLevel = once(() => groupBy(findChapters(blocks, lists), ({ level }) => level))
  }

  moveTo(block: number): void {
    this.#block = Math.max(this.#block, block)
  }

  /** Whether a heading of one of these levels stands here. */
  beginsHere(levels: readonly number[]): boolean {
    return levels.some(level => {
      const chapter = this.#byLevel()[level]?.[this.#find(level)]
      return chapter?.start === this.#block
    })
  }

  /** The title of a page that begins here. Pages before the first heading of the level have that one. */
  titleOf(level: number): ChapterTitle | undefined {
    const chapters = this.#byLevel()[level]
    if (!chapters) return this.#isWhole ? undefined : untitled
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

function findChapters(
  blocks: readonly NodeJson[],
  lists: ReadonlyMap<string, unknown>,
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
      const isFirst = above !== undefined && above.level < level
      chapters.push({ level, start: isFirst ? above.start : start, title: { text, number } })
    }
    if (block.type !== 'paragraph' || block.content) start = at + 1
  })
  return chapters
}

/** Also those in tables, as which paragraphs with lines around them are drawn. */
function* paragraphsIn(block: NodeJson): Iterable<NodeJson> {
  if (block.type === 'paragraph') yield block
  else for (const child of block.content ?? []) yield* paragraphsIn(child)
}

function textIn(content: readonly NodeJson[]): string {
  return content.map(({ type, text }) => (type === 'text' ? text : ' ')).join('')
}

/** Gives list items the numbers that the engine will. */
class ItemCounter {
  readonly #lists: ReadonlyMap<string, unknown>
  readonly #numbers = new Map<string, (number | undefined)[]>()

  constructor(lists: ReadonlyMap<string, unknown>) {
    this.#lists = lists
  }

  /** Empty for a paragraph without one. */
  next(attrs: NodeJson['attrs']): string {
    const id = String(attrs?.listId)
    const list = this.#lists.get(id) as { configs: readonly ListLevelJson[] } | undefined
    const level = Number(attrs?.listLevel ?? 0)
    const own = list?.configs[level]
    if (!list || !own) return ''
    const last = this.#numbers.get(id) ?? []
    const numbers = list.configs.slice(0, level + 1).map(({ start }, at) => last[at] ?? start)
    if (last[level] !== undefined) numbers[level]!++
    this.#numbers.set(id, numbers)
    if (isBulletFormat(own.format)) return ''
    const text = own.text.replace(/%([1-9])/g, (_, place) =>
      formatListNumber(list.configs[place - 1]?.format ?? '', numbers[place - 1] ?? 0),
    )
    return text.trim().replace(/\.$/, '')
  }
}
