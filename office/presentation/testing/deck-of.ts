/*
 * Builds small presentations for tests from lists of ids. `deckJson` writes the document as JSON,
 * with masters and their layouts ahead of the slides, and `deckOf` turns that into nodes through
 * the schema and has their state worked out. A slide's ids aren't checked against the masters
 * here, so a test can name a layout that doesn't exist.
 */
import type { NodeJson } from '#office/model/nodes/node-json.ts'
import { presentationSchema } from '../schema/presentation-schema.ts'
import type { PresentationRootNode } from '../slides/presentation-root-node.ts'

/** Each with the ids of its layouts. */
type Masters = readonly (readonly [id: string, ...layouts: readonly string[]])[]

type Slides = readonly (readonly [master: string, layout: string])[]

/** What has the number of the slide in it. */
const numberBox: NodeJson = {
  type: 'text_box',
  content: [
    {
      type: 'text_shape',
      content: [
        {
          type: 'text_block',
          content: [{ type: 'paragraph', content: [{ type: 'page_number' }] }],
        },
      ],
    },
  ],
}

/** Each master, layout and slide shows its number. The masters have the backgrounds "000000", "000001"… */
export function deckJson(masters: Masters, slides: Slides): NodeJson {
  // Only masters pass a color. Backgrounds of layouts and slides get no `attrs` at all, which
  // leaves them to take a color from above. The background stands first, so a test can reach it at
  // the layout's offset plus one.
  const page = (level: string, color?: string): NodeJson[] => [
    { type: `${level}_background`, ...(color && { attrs: { color } }) },
    { type: `${level}_content_container`, content: [numberBox] },
  ]
  return {
    type: 'doc',
    attrs: { schema: 13, type: 'presentation' },
    content: [
      { type: 'settings' },
      {
        type: 'master_container',
        content: masters.map(([id, ...layouts], i) => ({
          type: 'master',
          attrs: { id },
          content: [
            ...page('master', `00000${i}`),
            {
              type: 'layout_container',
              content: layouts.map(layout => ({
                type: 'layout',
                attrs: { id: layout },
                content: page('layout'),
              })),
            },
          ],
        })),
      },
      { type: 'slide_container', content: slides.map((ids, i) => slideJson(ids, `s${i}`)) },
    ],
  }

  function slideJson([master_id, layout_id]: Slides[number], id: string): NodeJson {
    const note = { type: 'note', content: [{ type: 'paragraph' }] }
    return { type: 'slide', attrs: { id, master_id, layout_id }, content: [...page('slide'), note] }
  }
}

export function deckOf(masters: Masters, slides: Slides): PresentationRootNode {
  const root = presentationSchema.nodeFromJSON(deckJson(masters, slides))
  // The slide numbers and resolved layout ids that tests read come from this walk, not from the
  // JSON.
  return (root as PresentationRootNode).updateState()
}
