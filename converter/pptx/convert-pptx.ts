import { presentationVersion } from '#common/document-versions.ts'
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
import { DeckLinks } from './text/links.ts'

/** Turns a PowerPoint file into the presentation that the engine shows. Throws when it has no slide to show. */
export function convertPptx(file: OfficePackage, images: DrawnImages): DocumentPayload {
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
  const shownComments: CommentJson[] = []
  let isReadable = false
  const slides = parts.map((part, index): NodeJson => {
    const page = deck.readSlide(part)
    isReadable ||= page !== undefined
    const remarks = comments.readFor(part)
    if (page) shownComments.push(...remarks.json)
    const context = page && { ...contextOf(page, index), comments: remarks }
    const below = page ? shownBases(page) : []
    return {
      type: 'slide',
      attrs: {
        id: links.slideId(part),
        ...bases.idsFor(page),
        ...(page?.xml.attributes.show === '0' && { is_visible: false }),
        ...(page && remarks.onSlide.length > 0 && { trackingSelf: remarks.onSlide }),
      },
      // A slide that can't be read stays an empty one: the others keep their numbers.
      content: [
        { type: 'slide_background', attrs: context ? backgroundAttrs(context) : {} },
        {
          type: 'slide_content_container',
          content: [
            ...below.flatMap(base => numberedNodes(contextOf(base, index))),
            ...(context ? contentNodes(context) : []),
          ],
        },
        { type: 'note', content: [{ type: 'paragraph' }] },
      ],
    }
  })
  if (!isReadable) throw new Error('The presentation has no slides that can be read.')

  const document: NodeJson = {
    type: 'doc',
    attrs: { schema: presentationVersion, type: 'presentation', cx: size.width, cy: size.height },
    content: [
      { type: 'settings' },
      { type: 'master_container', content: bases.nodes },
      { type: 'slide_container', content: slides },
    ],
  }
  return { content: { data: document }, comment: { data: shownComments } }
}
