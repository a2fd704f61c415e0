import { unchangedNode } from '#common/unchanged-node.ts'
import type { DocumentPayload, NodeJson } from '../document-json.ts'
import type { Watcher } from '../reading.ts'
import type { SlideReader } from './slide-reader.ts'
import { longDeck, placesIn, soon, unreadMaster, unreadSlide } from './top-slides.ts'

type Steps = Generator<DocumentPayload | undefined, void>

/** Shows slides while others are read: the first one, then those that come into view. */
export class SlidesAhead {
  readonly #reader: SlideReader
  readonly #watcher: Watcher
  /** Once the top is shown: the places of the slides that the page doesn't have. */
  #unseen: Set<number> | undefined
  /** by master, how many layouts it had when it was shown */
  readonly #shownLayouts = new Map<NodeJson, number>()

  constructor(reader: SlideReader, watcher: Watcher) {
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
    if (!isReadable || parts.length < count * longDeck) return
    this.#unseen = new Set([...parts.keys()].filter(at => !slides[at]))
    yield this.#withMasters(parts.map((_, at) => slides[at] ?? unreadSlide(this.#reader.idOf(at))))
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
    return this.#reader.toPayload({ masters: [...masters, unreadMaster], slides })
  }

  /** The master, unless the page has it with as many layouts. */
  #onlyNew(master: NodeJson): NodeJson {
    // A master's layouts stand behind its own background and content.
    const layouts = master.content!.at(-1)!.content!
    if (this.#shownLayouts.get(master) === layouts.length) return unchangedNode
    this.#shownLayouts.set(master, layouts.length)
    return master
  }
}
