import { pxOf } from '#common/css-units.ts'
import { objectBorder } from '#common/text/engine-measures.ts'
import type { InlineBorder } from '#common/text/lines/inline-items.ts'
import type { Node } from '#office/model/nodes/node.ts'
import type { ObjectSize } from '#office/model/schema/inline-types.ts'

/** Of images and charts, which store lengths of CSS. */
export function readObjectSize(node: Node): ObjectSize {
  return { width: pxOf(String(node.attrs.width)), height: pxOf(String(node.attrs.height)) }
}

/** What a picture or chart keeps free around itself in its line. Its element does so by `objectPadding`. */
export const borderAround: InlineBorder = Object.freeze({
  left: objectBorder,
  top: objectBorder,
  right: objectBorder,
  bottom: objectBorder,
})

export const objectPadding: Readonly<Record<string, string>> = { padding: `${objectBorder}px` }
