/*
 * Builds document trees as plain JSON for tests and benchmarks, and has the presentation schema
 * turn them into nodes. `holder` and `shapeBox` make single objects, which a caller puts into the
 * `objects` of a master, a layout or a slide. `presentationOf` wraps these in the containers of a
 * whole document, ties each slide to the one master and layout by id, and gives back what
 * `updateState` returns. Many node types are put together from level and kind, so both unions have
 * to match names in the schema.
 */
import type { AttrValues } from '#office/model/attrs/attr-values.ts'
import type { NodeJson } from '#office/model/nodes/node-json.ts'
import { presentationSchema } from '../schema/presentation-schema.ts'
import type { PresentationRootNode } from '../slides/presentation-root-node.ts'

type Level = 'master' | 'layout' | 'slide'
type Kind = 'title' | 'sub_title' | 'body' | 'page_number' | 'date_time'

/** A master, a layout or a slide. */
export interface PageParts {
  readonly background?: AttrValues
  readonly objects?: readonly NodeJson[]
}

const emptyParagraph: NodeJson = { type: 'paragraph' }

const pageContent = (level: Level, { background, objects = [] }: PageParts = {}): NodeJson[] => [
  { type: `${level}_background`, attrs: background ?? {} },
  { type: `${level}_content_container`, content: objects },
]

/** A presentation with one master "m", one layout "l" and these slides, its derived state up to date. */
export function presentationOf(
  parts: Partial<Record<Level, PageParts>>,
  ...moreSlides: readonly PageParts[]
): PresentationRootNode {
  const layouts = {
    type: 'layout',
    attrs: { id: 'l' },
    content: pageContent('layout', parts.layout),
  }
  const master = {
    type: 'master',
    attrs: { id: 'm' },
    content: [
      ...pageContent('master', parts.master),
      { type: 'layout_container', content: [layouts] },
    ],
  }
  // The first slide is there even if `parts.slide` is left out: `presentationOf({}, {})` has two
  // slides without objects, "s0" and "s1".
  const slides = [parts.slide, ...moreSlides].map((slide, i) => ({
    type: 'slide',
    attrs: { id: `s${i}`, master_id: 'm', layout_id: 'l' },
    content: [...pageContent('slide', slide), { type: 'note', content: [emptyParagraph] }],
  }))
  const root = presentationSchema.nodeFromJSON({
    type: 'doc',
    content: [
      { type: 'settings' },
      { type: 'master_container', content: [master] },
      { type: 'slide_container', content: slides },
    ],
  }) as PresentationRootNode
  return root.updateState()
}

interface HolderParts {
  /** only slides and layouts tell their holders apart */
  readonly id?: string
  readonly transform?: AttrValues
  readonly shape?: AttrValues
  readonly text?: AttrValues
  /** the attributes of its paragraphs */
  readonly paragraphs?: readonly AttrValues[]
}

/** A placeholder. One of a body that isn't on a slide has nine paragraphs, whatever is said of the first. */
export function holder(level: Level, kind: Kind, parts: HolderParts = {}): NodeJson {
  const { id = '0', transform, shape = {}, text = {}, paragraphs = [{}] } = parts
  const isSlide = level === 'slide'
  // Off slides, only the outer node tells the kinds other than body apart: a `sub_title` on a
  // layout gives `sub_title_layout_holder` around `title_layout_holder_shape`.
  const textKind = isSlide || kind === 'body' ? kind : 'title'
  const isBodyStyle = kind === 'body' && !isSlide
  // Given attributes are spread last, so they win over the defaults. With one entry in
  // `paragraphs` only level 0 changes, and levels 1 to 8 keep the defaults; entries past the ninth
  // are dropped.
  const blocks = isBodyStyle
    ? Array.from({ length: 9 }, (_, i) => ({ listId: '_', listLevel: i, ...paragraphs[i] }))
    : paragraphs
  // A master's holder gets no `type_id`, even when an id is passed, and `transform` is left out
  // rather than set to undefined.
  return {
    type: `${kind}_${level}_holder`,
    attrs: { ...(level !== 'master' && { type_id: id }), ...(transform && { transform }) },
    content: [
      {
        type: `${textKind}_${level}_holder_shape`,
        attrs: shape,
        content: [
          {
            type: `${textKind}_${level}_holder_text_block`,
            attrs: text,
            content: blocks.map(attrs => ({
              type: isSlide ? 'paragraph' : 'holder_paragraph',
              attrs,
            })),
          },
        ],
      },
    ],
  }
}

export const shapeBox = (
  transform: AttrValues,
  shape: AttrValues = {},
  text: AttrValues = {},
): NodeJson => ({
  type: 'shape_box',
  attrs: { transform },
  content: [
    {
      type: 'shape',
      attrs: shape,
      content: [{ type: 'shape_text_block', attrs: text, content: [emptyParagraph] }],
    },
  ],
})
