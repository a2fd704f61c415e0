/*
 * Builds the JSON of old documents for migration tests. The blocks under test stand in the edit
 * area, between the nodes of `before` and a fixed set of headers, footers and a page number.
 */
import type { AttrValues } from '#office/model/attrs/attr-values.ts'
import type { NodeJson } from '#office/model/nodes/node-json.ts'
import { documentSchema } from '../../spec/document.ts'

/**
 * Found by its place as the second child of the preset, so reordering the preset would put another
 * node here.
 */
const styleEditor = documentSchema.getPresetJson().content![1]!

/** A document of version 7 to 12 with these blocks in its body, and perhaps more before that. */
export function oldDocument(
  schema: number,
  blocks: readonly NodeJson[],
  before: readonly NodeJson[] = [{ type: 'invisible' }, ...(schema > 7 ? [styleEditor] : [])],
): NodeJson {
  const decorator = (type: string, place: string): NodeJson => ({
    type,
    attrs: { type: place },
    content: [{ type: 'paragraph' }],
  })
  const number = { type: 'page_num_block', content: [{ type: 'page_num_text' }] }
  // The positions of the blocks depend on `before`: by default a document of version 7 has one
  // node less there than later ones.
  return {
    type: 'doc',
    attrs: { schema, type: 'document' },
    content: [
      ...before,
      { type: 'edit_area', content: blocks },
      {
        type: 'page_decorate',
        content: [
          ...['cover', 'even', 'normal'].map(place => decorator('header', place)),
          ...['cover', 'even', 'normal'].map(place => decorator('footer', place)),
          { type: 'page_num', content: [number] },
        ],
      },
    ],
  }
}

export function paragraph(
  text: string,
  attrs?: AttrValues,
  ...marks: NodeJson['marks'] & object
): NodeJson {
  // With no marks given, `marks` is an empty list, while `attrs` stays undefined.
  return { type: 'paragraph', attrs, content: [{ type: 'text', text, marks }] }
}
