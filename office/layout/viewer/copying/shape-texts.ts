import { Fragment } from '#office/model/nodes/fragment.ts'
import type { Node } from '#office/model/nodes/node.ts'

export function hasText(part: Node | Fragment): boolean {
  // Not false for other nodes, which would skip their content.
  return part.descendants(node => node.isText || undefined) === true
}

/** Other programs don't get shapes, so the texts in them become paragraphs behind the one that holds the shape. */
export function withShapeTexts(part: Fragment): readonly Fragment[] {
  const nodes = part.getContent()
  if (!nodes.some(hasShapeText)) return [part]
  if (!nodes[0]!.isInline) return [Fragment.from(nodes.flatMap(followedByTexts))]
  return [Fragment.from(nodes.map(withoutText)), Fragment.from(nodes.flatMap(textsIn))]
}

/** In the node itself, or in one that it holds. */
function hasShapeText(node: Node): boolean {
  if (isShape(node)) return hasText(node)
  return node.descendants(inner => (isShape(inner) && hasText(inner)) || undefined) === true
}

function followedByTexts(node: Node): readonly Node[] {
  if (!hasShapeText(node)) return [node]
  const nodes = node.getContent()
  if (!node.isTextblock)
    return [node.duplicateWithContent(Fragment.from(nodes.flatMap(followedByTexts)))]
  const own = node.duplicateWithContent(Fragment.from(nodes.map(withoutText)))
  return [own, ...nodes.flatMap(textsIn)]
}

const isShape = (node: Node): boolean => node.is('Shape')

function withoutText(node: Node): Node {
  return isShape(node) ? node.duplicateWithContent(Fragment.empty) : node
}

/** Blocks, also those of shapes in shapes. */
function textsIn(node: Node): readonly Node[] {
  if (!isShape(node)) return []
  return node
    .getContent()
    .flatMap(box => box.getContent())
    .flatMap(followedByTexts)
}
