import { presentationVersion } from '#common/document-versions.ts'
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
import { areWorthShowing, largeSlide, unreadMaster, unreadSlide } from './top-slides.ts'

/** Turns a PowerPoint file into the presentation that the engine shows. Throws when it has no slide to show. */
export function convertPptx(file: OfficePackage, images: DrawnImages): DocumentPayload {
  const steps = convertBySlide(file, images)
  let step = steps.next()
  while (!step.done) step = steps.next()
  return step.value
}

/** The same in steps. Of a long deck `showTop` gets the first slides as soon as they are read. */
export function* convertBySlide(
  file: OfficePackage,
  images: DrawnImages,
  showTop?: (top: DocumentPayload) => void,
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

  let isShown = showTop === undefined
  const slides: NodeJson[] = []
  let last: NodeJson | undefined
  for (const index of parts.keys()) {
    if (!isShown && isReadable && areWorthShowing(slides, parts.length)) {
      const rest = parts.slice(index).map(unread => unreadSlide(links.slideId(unread)))
      // People who want to know how it ends go there at once.
      if (file.sizeOf(parts.at(-1)!) < largeSlide) {
        last = readOrLeave(parts.length - 1)
        rest.splice(-1, 1, last)
      }
      showTop?.(toPayload([...bases.nodes, unreadMaster], [...slides, ...rest]))
      isShown = true
    }
    const isLast = index === parts.length - 1
    slides.push((isLast && last) || readOrLeave(index))
    yield
  }
  if (!isReadable) throw new Error('The presentation has no slides that can be read.')
  return toPayload(bases.nodes, slides)
}
