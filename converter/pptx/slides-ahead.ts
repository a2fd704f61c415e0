import { unchangedNode } from '#common/unchanged-node.ts'
import { attempt } from '../attempt.ts'
import type { OfficePackage } from '../container/office-package.ts'
import type { DocumentPayload, NodeJson } from '../document-json.ts'
import type { Watcher } from '../reading.ts'
import type { SlideReader } from './slide-reader.ts'
import {
  areWorthShowing,
  isShortDeck,
  largeSlide,
  placesIn,
  soon,
  unreadMaster,
  unreadSlide,
} from './top-slides.ts'

type Steps = Generator<DocumentPayload | undefined, void>

/** Shows slides while others are read: the first ones, then those that come into view. */
export class SlidesAhead {
  readonly #file: OfficePackage
  readonly #reader: SlideReader
  readonly #watcher: Watcher
  /** Once the top is shown: the places of the slides that the page doesn't have. */
  #unseen: Set<number> | undefined
  /** by master, how many layouts it had when it was shown */
  readonly #shownLayouts = new Map<NodeJson, number>()

  constructor(file: OfficePackage, reader: SlideReader, watcher: Watcher) {
    this.#file = file
    this.#reader = reader
    this.#watcher = watcher
  }

  /** `count` slides were read in their turn. */
  *showAfter(count: number): Steps {
    if (!this.#unseen) yield* this.#showFirst(count)
    if (this.#unseen) yield* this.#showInView(this.#unseen)
  }

  *#showFirst(count: number): Steps {
    const { isReadable, parts, slides } = this.#reader
    const read = slides.slice(0, count) as NodeJson[]
    if (!isReadable || !areWorthShowing(read, parts.length, () => this.#isLarge(count))) return
    // People who want to know how it ends go there at once.
    const last = parts.length - 1
    if (!isShortDeck(parts.length) && !this.#isLarge(last)) this.#reader.read(last)
    this.#unseen = new Set([...parts.keys()].filter(at => !slides[at]))
    yield this.#withMasters(parts.map((_, at) => slides[at] ?? unreadSlide(this.#reader.idOf(at))))
  }

  /** A slide of another format is written to answer that, which fails where the file is broken. */
  #isLarge(at: number): boolean {
    const size = attempt('A slide', () => this.#file.sizeOf(this.#reader.parts[at]!))
    return size !== undefined && size >= largeSlide
  }

  /** Until all that is in view is shown: who scrolls meanwhile gets other slides next. */
  *#showInView(unseen: Set<number>): Steps {
    for (;;) {
      const wanted = placesIn(this.#watcher.findInView()).filter(at => unseen.has(at))
      if (wanted.length === 0) return
      const next = new Map<number, NodeJson>()
      const end = performance.now() + soon
      for (const at of wanted) {
        next.set(at, this.#reader.read(at))
        unseen.delete(at)
        yield undefined
        if (performance.now() > end) break
      }
      yield this.#withMasters(this.#reader.parts.map((_, at) => next.get(at) ?? unchangedNode))
    }
  }

  #withMasters(slides: NodeJson[]): DocumentPayload {
    const masters = this.#reader.masters.map(master => this.#onlyNew(master))
    return this.#reader.toPayload([...masters, unreadMaster], slides)
  }

  #onlyNew(master: NodeJson): NodeJson {
    const count = master.content!.at(-1)!.content!.length
    if (this.#shownLayouts.get(master) === count) return unchangedNode
    this.#shownLayouts.set(master, count)
    return master
  }
}
