import { groupBy, once, range } from 'es-toolkit'
import type { NodeJson } from '../../document-json.ts'
import type { ListJson } from '../numbering/list-map.ts'
import { levelCount } from '../text-limits.ts'
import {
  type Chapter,
  type ChapterSource,
  type ChapterTitle,
  findChapters,
  untitled,
} from './find-chapters.ts'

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
