/*
 * Builds the nested nodes that stand for one object on a slide: a box with its position, in it a
 * shape or picture, and in a shape a block of text. Link and comments belong to the outermost box,
 * so the builders here take them from `boxAttrs`. Text that needs a box of its own goes through
 * `textApart`, which decides between plain text, a picture of it, or both.
 */
import type { NodeJson, SlideAttrsJson } from '../../document-json.ts'
import { sizedBox } from '../../drawing/box.ts'
import type { Box } from '../../drawing/figure.ts'
import { drawColumns } from '../../drawing/picture/draw-columns.ts'
import { spaceAround } from '../../drawing/picture/text-reach.ts'
import type { PageContext } from '../pages/page-context.ts'
import type { PageObject } from './page-object.ts'
import type { TextBlock } from './text-block.ts'
import { transformOfBox } from './transform.ts'

type Linked = Pick<PageObject, 'link' | 'comments'>

/**
 * Link and comments are left out when there are none, so that the node has no empty attributes.
 */
export function boxAttrs(box: Box, { link, comments }: Linked): SlideAttrsJson<'text_box'> {
  const attrs: SlideAttrsJson<'text_box'> = { transform: transformOfBox(box) }
  if (link) attrs.orlilink = link
  if (comments) attrs.trackingSelf = comments
  return attrs
}

type NodeStart = readonly [type: NodeJson['type'], attrs: NodeJson['attrs']]

/** Boxes hold a shape, which holds a block of text. */
export const nest = (
  box: NodeStart,
  shape: NodeStart,
  block: NodeStart,
  content: NodeJson[],
): NodeJson => ({
  type: box[0],
  attrs: box[1],
  content: [
    {
      type: shape[0],
      attrs: shape[1],
      content: [{ type: block[0], attrs: block[1], content }],
    },
  ],
})

export function pictureBox(
  name: string,
  box: Box,
  object: Linked & Pick<PageObject, 'alt'>,
): NodeJson {
  const attrs: SlideAttrsJson<'image'> = { file_id: name, stroke: false }
  if (object.alt) attrs.alt = object.alt
  return { type: 'image_box', attrs: boxAttrs(box, object), content: [{ type: 'image', attrs }] }
}

/**
 * The shape has no attributes, hence neither fill nor line. A text with either needs another kind
 * of box.
 */
export function textBox(box: Box, text: TextBlock, object: Linked): NodeJson {
  return nest(
    ['text_box', boxAttrs(box, object)],
    ['text_shape', {}],
    ['text_block', text.attrs],
    text.paragraphs,
  )
}

/** Text that a shape or cell can't hold itself, in a box of its own. */
export function textApart(
  box: Box,
  text: TextBlock,
  object: Linked,
  { images }: PageContext,
): NodeJson[] {
  const { anchor, columns, attrs, paragraphs, lettering } = text
  // Lettering is shown by a picture, and the text follows it in a box of its own. Both get the
  // link and the comments.
  if (lettering) {
    const picture = pictureBox(lettering.name, sizedBox(box, lettering), object)
    return [picture, textBox(box, text, object)]
  }
  if (!columns) return [textBox(box, text, object)]
  const { width, height } = box
  const room = { anchor, padding: attrs.padding, wraps: !attrs.unwrapped }
  const around = spaceAround({ ...room, paragraphs, columns, size: box })
  const name = drawColumns(paragraphs, columns, { ...room, width, height, around }, images)
  // What is drawn may reach beyond the box, and `around` is the space for that on one side. A box
  // of 100 by 50 px with 5 and 3 px around it gets a picture of 110 by 56.
  const seen = { width: width + 2 * around.x, height: height + 2 * around.y }
  return [pictureBox(name, sizedBox(box, seen), object)]
}
