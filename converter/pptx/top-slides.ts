import type { PagesInView } from '../api.ts'
import type { NodeJson, SlideAttrsJson } from '../document-json.ts'
import { slideNode } from './pages/slide-node.ts'

/*
 * Of a deck, the first slides and the last one are shown while the others are read. Those stand there empty, under
 * the ids that they will have: links, numbers and the scroll bar know of all slides from the beginning. Whoever goes
 * to them gets those in view next.
 */

/** A phone's screen shows three. */
const enoughSlides = 3
/** More would take a phone so long that people wait for the first slide. */
const enoughNodes = 500
/** Times what was read. The whole of a shorter deck is there as soon. */
const longDeck = 3

/** All slides of a short deck come soon after the first, which is shown alone. */
export function isShortDeck(allSlides: number): boolean {
  return allSlides < enoughSlides * longDeck
}

/** Bytes of XML that take some hundredths of a second to read: such a slide isn't read ahead of its turn. */
export const largeSlide = 100 * 1024

/** ms. Whoever looks at several slides gets those that are read by then. */
export const soon = 100

/** A screen shows no more than some dozens, however far out it is zoomed. */
const mostInView = 100

/** The first one first */
export function placesIn(inView: PagesInView | undefined): number[] {
  if (!inView) return []
  const { first, last } = inView
  return Array.from({ length: Math.min(last - first + 1, mostInView) }, (_, at) => first + at)
}

/**
 * Whether to show the slides that were read so far.
 * @param isNextLarge whether the next one is: nobody waits for a large slide to see those before it
 */
export function areWorthShowing(
  read: readonly NodeJson[],
  allSlides: number,
  isNextLarge: () => boolean,
): boolean {
  if (read.length === 0 || allSlides < read.length * longDeck) return false
  if (read.length >= enoughSlides || isShortDeck(allSlides)) return true
  return read.some(slide => countNodes(slide) > enoughNodes) || isNextLarge()
}

function countNodes({ content = [] }: NodeJson): number {
  return content.reduce((sum, child) => sum + countNodes(child), 1)
}

const unread = 'unread'

/** An empty slide. No master of the file is its own: it would show what the master has on every slide. */
export function unreadSlide(id: string | undefined): NodeJson {
  return slideNode({ id, master_id: unread, layout_id: unread })
}

export const unreadMaster: NodeJson = {
  type: 'master',
  attrs: { id: unread } satisfies SlideAttrsJson<'master'>,
  content: [
    { type: 'master_background', attrs: {} },
    { type: 'master_content_container', content: [] },
    {
      type: 'layout_container',
      content: [
        {
          type: 'layout',
          attrs: { id: unread } satisfies SlideAttrsJson<'layout'>,
          content: [
            { type: 'layout_background', attrs: {} },
            { type: 'layout_content_container', content: [] },
          ],
        },
      ],
    },
  ],
}
