import type { PagesInView } from '../api.ts'
import type { NodeJson, SlideAttrsJson } from '../document-json.ts'
import { slideNode } from './pages/slide-node.ts'

/*
 * Of a deck, the first slide is shown while the others are read. Those stand there empty, under the ids that they will
 * have: links, numbers and the scroll bar know of all slides from the beginning. What is in view comes next, also where
 * somebody goes to the end at once.
 */

/** A deck is shown ahead if it has so many times the slides that are read. The whole of a shorter one is there as soon. */
export const longDeck = 3

/** ms. Whoever looks at several slides gets those that are read by then. */
export const soon = 100

/** A screen shows no more than some dozens, however far out it is zoomed. */
const mostInView = 100

/** The places of the slides in view, from the top */
export function placesIn(inView: PagesInView | undefined): number[] {
  if (!inView) return []
  const { first, last } = inView
  return Array.from({ length: Math.min(last - first + 1, mostInView) }, (_, at) => first + at)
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
