import type { Chapters } from './chapters.ts'
import type { DecorationParts } from './decoration-parts.ts'
import { type ChapterTitle, untitled } from './find-chapters.ts'

/**
 * Headers and footers that differ only in the heading that they repeat. From there on they repeat none, or it could be a
 * wrong one.
 */
const mostTitles = 100

/** Which headings the headers and footers of a document repeat. That is only known once each was read. */
export class RepeatedTitles {
  readonly #chapters: Chapters
  readonly #parts: DecorationParts
  /** by the id of the header or footer, the levels of the headings in it */
  readonly #levels = new Map<string | undefined, Set<number>>()
  #count = 0
  #hasRoom = true

  constructor(chapters: Chapters, parts: DecorationParts) {
    this.#chapters = chapters
    this.#parts = parts
  }

  /** Those that pages show now in a header or footer, as far as it is known to repeat any. */
  shownIn(id: string | undefined): (ChapterTitle | undefined)[] {
    return [...(this.#levels.get(id) ?? [])].map(level => this.#titleOf(level))
  }

  /** The levels that change it; none where there is no room to read it for other headings. */
  levelsIn(id: string | undefined): Iterable<number> {
    return this.#hasRoom ? (this.#levels.get(id) ?? []) : []
  }

  /** To be called before a header or footer is read. Gives what tells it the heading of a level. */
  startReading(id: string | undefined): (level: number) => ChapterTitle | undefined {
    const levels = this.#levels.get(id) ?? new Set()
    this.#levels.set(id, levels)
    // It is read once more, for another heading.
    if (levels.size > 0) this.#countTitle(id)
    return level => {
      levels.add(level)
      return this.#titleOf(level)
    }
  }

  #titleOf(level: number): ChapterTitle | undefined {
    return this.#hasRoom ? this.#chapters.titleOf(level) : untitled
  }

  #countTitle(id: string | undefined): void {
    this.#count++
    const hasRoom = this.#count <= mostTitles && this.#parts.takeRoomToRepeat(id)
    if (!hasRoom) this.#hasRoom = false
  }
}
