import { presentationVersion } from '#common/document-versions.ts'
import { runToEnd } from '#common/run-in-slices.ts'
import { unchangedNode } from '#common/unchanged-node.ts'
import type { PagesInView } from '../api.ts'
import { attempt } from '../attempt.ts'
import type { DrawnImages, OfficePackage } from '../container/office-package.ts'
import type { CommentJson, DocumentPayload, NodeJson } from '../document-json.ts'
import { readInteger } from '../drawing/read-values.ts'
import { childElement } from '../xml/xml-element.ts'
import { backgroundAttrs } from './pages/background.ts'
import { BasePages, shownBases } from './pages/base-pages.ts'
import { DeckComments } from './pages/comments.ts'
import { Deck, readSlideSize } from './pages/deck.ts'
import type { DeckPage } from './pages/deck-page.ts'
import type { PageContext } from './pages/page-context.ts'
import { contentNodes, numberedNodes } from './pages/page-nodes.ts'
import { slideNode } from './pages/slide-node.ts'
import { DeckLinks } from './text/links.ts'
import {
  areWorthShowing,
  largeSlide,
  placesIn,
  soon,
  unreadMaster,
  unreadSlide,
} from './top-slides.ts'

/** Turns a PowerPoint file into the presentation that the engine shows. Throws when it has no slide to show. */
export function convertPptx(file: OfficePackage, images: DrawnImages): DocumentPayload {
  return runToEnd(convertBySlide(file, images))
}

/**
 * The same in steps. Of a long deck `showTop` gets the first slides as soon as they are read, and from then on those
 * that come into view. They are read before the others.
 */
export function* convertBySlide(
  file: OfficePackage,
  images: DrawnImages,
  showTop?: (top: DocumentPayload) => void,
  findInView?: () => PagesInView | undefined,
): Generator<void, DocumentPayload> {
  const deck = new Deck(file, images)
  const parts = deck.slideParts()
  const size = readSlideSize(deck.xml)
  const links = new DeckLinks(parts)
  const defaults = childElement(deck.xml, 'p:defaultTextStyle')
  const { tableStyles } = deck
  const firstNumber = readInteger(deck.xml.attributes.firstSlideNum ?? '1')

  const contextOf = (page: DeckPage, index = 0): PageContext => ({
    page,
    images,
    size,
    slideCount: parts.length,
    tableStyles,
    text: {
      colors: page.source,
      drawing: page.source,
      links,
      defaults,
      // The engine counts from 1.
      ...(firstNumber !== 1 && { pageNumber: firstNumber + index }),
    },
  })

  const bases = new BasePages(contextOf)
  const comments = new DeckComments(file)
  /** by slide */
  const shownComments: (readonly CommentJson[])[] = []
  const readSlide = (part: string, index: number): NodeJson => {
    const page = deck.readSlide(part)
    if (!page) throw new Error(`"${part}" holds no slide.`)
    const remarks = comments.readFor(part)
    const context = { ...contextOf(page, index), comments: remarks }
    const slide = slideNode(
      {
        id: links.slideId(part),
        ...bases.idsFor(page),
        ...(page.xml.attributes.show === '0' && { is_visible: false }),
        ...(remarks.onSlide.length > 0 && { trackingSelf: remarks.onSlide }),
      },
      backgroundAttrs(context),
      [
        ...shownBases(page).flatMap(base => numberedNodes(contextOf(base, index))),
        ...contentNodes(context),
      ],
    )
    shownComments[index] = remarks.json
    return slide
  }
  const toPayload = (masters: NodeJson[], slides: NodeJson[]): DocumentPayload => {
    const document: NodeJson = {
      type: 'doc',
      attrs: { schema: presentationVersion, type: 'presentation', cx: size.width, cy: size.height },
      content: [
        { type: 'settings' },
        { type: 'master_container', content: masters },
        { type: 'slide_container', content: slides },
      ],
    }
    return { content: { data: document }, comment: { data: shownComments.flat() } }
  }

  let isReadable = false
  const readOrLeave = (index: number): NodeJson => {
    const part = parts[index]!
    const slide = file.budget.isSpent ? undefined : attempt('A slide', () => readSlide(part, index))
    isReadable ||= slide !== undefined
    // One that can't be read stays an empty slide: the others keep their numbers.
    return slide ?? slideNode({ id: links.slideId(part), ...bases.idsFor() })
  }

  const slides: (NodeJson | undefined)[] = parts.map(() => undefined)
  const readOnce = (index: number): NodeJson => (slides[index] ??= readOrLeave(index))
  /** by master, how many layouts it had when it was shown */
  const shownLayouts = new Map<NodeJson, number>()
  const newMaster = (master: NodeJson): NodeJson => {
    const count = master.content!.at(-1)!.content!.length
    if (shownLayouts.get(master) === count) return unchangedNode
    shownLayouts.set(master, count)
    return master
  }
  const show = (shown: NodeJson[]) =>
    showTop?.(toPayload([...bases.nodes.map(newMaster), unreadMaster], shown))

  /** Until all that is in view is shown: who scrolls meanwhile gets other slides next. */
  function* showInView(unseen: Set<number>): Generator<void, void> {
    for (;;) {
      const wanted = placesIn(findInView?.()).filter(at => unseen.has(at))
      if (wanted.length === 0) return
      const next = new Map<number, NodeJson>()
      const end = performance.now() + soon
      for (const at of wanted) {
        next.set(at, readOnce(at))
        unseen.delete(at)
        yield
        if (performance.now() > end) break
      }
      show(slides.map((_, at) => next.get(at) ?? unchangedNode))
    }
  }

  /** Once the top is shown: the places of the slides that the page doesn't have. */
  let unseen: Set<number> | undefined
  for (const index of parts.keys()) {
    const isTopDue = () => areWorthShowing(slides.slice(0, index) as NodeJson[], parts.length)
    if (showTop && !unseen && isReadable && isTopDue()) {
      // People who want to know how it ends go there at once.
      if (file.sizeOf(parts.at(-1)!) < largeSlide) readOnce(parts.length - 1)
      show(parts.map((part, at) => slides[at] ?? unreadSlide(links.slideId(part))))
      unseen = new Set([...parts.keys()].filter(at => !slides[at]))
    }
    if (unseen) yield* showInView(unseen)
    readOnce(index)
    yield
  }
  if (!isReadable) throw new Error('The presentation has no slides that can be read.')
  return toPayload(bases.nodes, slides as NodeJson[])
}
