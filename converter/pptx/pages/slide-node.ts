import type { NodeJson } from '../../document-json.ts'

/** A slide with these objects, back to front. */
export function slideNode(
  attrs: NodeJson['attrs'],
  background: NodeJson['attrs'] = {},
  objects: NodeJson[] = [],
): NodeJson {
  return {
    type: 'slide',
    attrs,
    content: [
      { type: 'slide_background', attrs: background },
      { type: 'slide_content_container', content: objects },
      { type: 'note', content: [{ type: 'paragraph' }] },
    ],
  }
}
