import type { NodeJson, SlideAttrsJson } from '../../document-json.ts'

/** A slide with these objects, back to front. The engine's slides always have a note, be it an empty one. */
export function slideNode(
  attrs: SlideAttrsJson<'slide'>,
  background: SlideAttrsJson<'slide_background'> = {},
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
