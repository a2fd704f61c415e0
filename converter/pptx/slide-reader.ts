import { presentationVersion } from '#common/files/document-versions.ts'
import { attempt } from '../attempt.ts'
import type { OfficePackage } from '../container/office-package.ts'
import type { CommentJson, DocumentPayload, NodeJson, SlideAttrsJson } from '../document-json.ts'
import type { DrawnImages } from '../images/image-names.ts'
import { ordersByRuns } from '../orders-by-runs.ts'
import { backgroundAttrs } from './pages/background.ts'
import { BasePages } from './pages/base-pages.ts'
import { DeckComments } from './pages/comments.ts'
import { Deck } from './pages/deck.ts'
import { isHiddenSlide, shownBases } from './pages/deck-page.ts'
import { PageContexts } from './pages/page-contexts.ts'
import { contentNodes, ownNodes } from './pages/page-nodes.ts'
import { slideNode } from './pages/slide-node.ts'
import { DeckLinks } from './text/links.ts'

/** An early payload has stand-ins for pages that are still to be read, and for those that the viewer has already. */
interface ShownPages {
  readonly masters: NodeJson[]
  readonly slides: NodeJson[]
}

/** Makes the engine's nodes of a deck's slides, in any order and each once. */
export class SlideReader {
  /** The file's parts that hold the slides, in their order */
  readonly parts: readonly string[]
  /** As far as they are read */
  readonly slides: (NodeJson | undefined)[]

  #isReadable = false
  readonly #file: OfficePackage
  readonly #deck: Deck
  readonly #links: DeckLinks
  readonly #contexts: PageContexts
  readonly #bases: BasePages
  readonly #comments: DeckComments
  /** by slide */
  readonly #shownComments: (readonly CommentJson[])[] = []

  constructor(file: OfficePackage, images: DrawnImages) {
    this.#file = file
    this.#deck = new Deck(file, images)
    this.parts = this.#deck.slideParts()
    this.slides = this.parts.map(() => undefined)
    this.#links = new DeckLinks(this.parts)
    this.#contexts = new PageContexts(this.#deck, this.#links, {
      slideCount: this.parts.length,
      ordersByRuns: ordersByRuns(file, 'ppt/presProps.xml'),
    })
    this.#bases = new BasePages(page => this.#contexts.of(page))
    this.#comments = new DeckComments(file)
  }

  /** Whether any slide could be read so far. */
  get isReadable(): boolean {
    return this.#isReadable
  }

  /** The masters of the slides that were read. */
  get masters(): readonly NodeJson[] {
    return this.#bases.nodes
  }

  idOf(index: number): string | undefined {
    return this.#links.slideId(this.parts[index]!)
  }

  read(index: number): NodeJson {
    this.slides[index] ??= this.#readOrLeave(index)
    return this.slides[index]
  }

  /** Reads a slide anew, as fonts that measure its text were loaded in the meantime. */
  readAgain(index: number): void {
    this.slides[index] = this.#readOrLeave(index)
  }

  toPayload({ masters, slides }: ShownPages): DocumentPayload {
    const { width: cx, height: cy } = this.#contexts.size
    const document: NodeJson = {
      type: 'doc',
      attrs: {
        schema: presentationVersion,
        type: 'presentation',
        cx,
        cy,
      } satisfies SlideAttrsJson<'doc'>,
      content: [
        { type: 'settings' },
        { type: 'master_container', content: masters },
        { type: 'slide_container', content: slides },
      ],
    }
    return { content: { data: document }, comment: { data: this.#shownComments.flat() } }
  }

  #readOrLeave(index: number): NodeJson {
    const isSpent = this.#file.budget.isSpent
    const slide = isSpent ? undefined : attempt('A slide', () => this.#readSlide(index))
    this.#isReadable ||= slide !== undefined
    // One that can't be read stays an empty slide: the others keep their numbers.
    return slide ?? slideNode({ id: this.idOf(index), ...this.#bases.idsFor() })
  }

  #readSlide(index: number): NodeJson {
    const part = this.parts[index]!
    const page = this.#deck.readSlide(part)
    if (!page) throw new Error(`"${part}" holds no slide.`)
    const remarks = this.#comments.readFor(part)
    const context = { ...this.#contexts.of(page, index), comments: remarks }
    const attrs: SlideAttrsJson<'slide'> = { id: this.idOf(index), ...this.#bases.idsFor(page) }
    if (isHiddenSlide(page)) attrs.is_visible = false
    if (remarks.onSlide.length > 0) attrs.trackingSelf = remarks.onSlide
    const slide = slideNode(attrs, backgroundAttrs(context), [
      ...shownBases(page).flatMap(base => ownNodes(this.#contexts.of(base, index))),
      ...contentNodes(context),
    ])
    this.#contexts.noteRead(context)
    this.#shownComments[index] = remarks.json
    return slide
  }
}
