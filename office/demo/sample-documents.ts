/*
 * Builds the two documents that the demo opens: a text with a table between two paragraphs, and
 * slides with a star. Both start from a schema's preset, in which `fill` replaces the content of
 * one node type.
 */
import { documentParts, type NodeJson, presentationParts } from '../index.ts'

const paragraph = (text = ''): NodeJson => ({
  type: 'paragraph',
  content: text ? [{ type: 'text', text }] : [],
})

/** The engine's own new document, with this content in its nodes of the type. */
function fill(json: NodeJson, type: string, content: readonly NodeJson[]): NodeJson {
  // The search ends at a match. Every match it reaches gets the same content; without one, nothing
  // is replaced.
  if (json.type === type) return { ...json, content }
  return { ...json, content: json.content?.map(child => fill(child, type, content)) }
}

const rows = [
  ['Apples', '12'],
  ['แอปเปิล', '7'],
]

/**
 * The table has to stay second, as the test picks it out by that place.
 */
export const sampleText = fill(documentParts.schema.getPresetJson(), 'edit_area', [
  paragraph('Take this paragraph away, and bring it back.'),
  {
    type: 'table',
    attrs: { colgroup: [{ width: 300 }, { width: 150 }] },
    content: rows.map(cells => ({
      type: 'table_row',
      content: cells.map(text => ({ type: 'table_cell', content: [paragraph(text)] })),
    })),
  },
  paragraph(),
])

const star: NodeJson = {
  type: 'shape_box',
  attrs: { id: 'star', transform: { left: 330, top: 120, width: 300, height: 300 } },
  content: [
    {
      type: 'shape',
      attrs: { shape_type: 'star5' },
      content: [{ type: 'shape_text_block', content: [paragraph()] }],
    },
  ],
}

export const sampleSlides = fill(
  presentationParts.schema.getPresetJson(),
  'slide_content_container',
  [star],
)
