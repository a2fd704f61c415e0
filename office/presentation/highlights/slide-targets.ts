import { selectCells } from '#office/layout/viewer/highlights/highlight-targets.ts'
import type { FoundNode } from '#office/model/nodes/content-query.ts'
import type { Node } from '#office/model/nodes/node.ts'
import type { MultiSelection } from '#office/model/selection/multi-selection.ts'
import { NodeSelection } from '#office/model/selection/node-selection.ts'
import { SelectionRange } from '#office/model/selection/selection-range.ts'
import { TextSelection } from '#office/model/selection/text-selection.ts'
import { floatingsIn } from '../floating/floatings-in.ts'
import type { PresentationRootNode } from '../slides/presentation-root-node.ts'
import type { SlideNode } from '../slides/slide-nodes.ts'

// Finds and selects what the targets of highlights name. Undefined for what the presentation doesn't have.

export interface FoundSlide extends FoundNode {
  readonly node: SlideNode
}

/** The first slide of that id. Masters and layouts don't count. */
export function findSlideById(root: Node, id: unknown): FoundSlide | undefined {
  if (typeof id !== 'string' || !id) return undefined
  return (root as PresentationRootNode).getSlideDatas().find(({ node }) => node.attrs.id === id)
}

/** The object of that id on the slide, also one in a group. */
export function findObject(slide: FoundSlide, id: unknown): FoundNode | undefined {
  const { node: container, offset } = slide.node.getContentContainerData()
  // Behind the start of the slide, and that of its container.
  const start = slide.offset + 1 + offset + 1
  for (const [node, pos] of floatingsIn(container, start)) {
    if (node.attrs.id === id) return { node, offset: pos }
  }
  return undefined
}

/** Says that there is to be no selection where the wanted one can't be made, rather than the nearest. */
const noFallback = true

/** A slide, or an object on one. */
export function selectWhole(root: Node, { offset }: FoundNode): MultiSelection | undefined {
  return NodeSelection.create(root, offset, null, noFallback)?.toMultiSelection()
}

/** The cells of a table or all text of a shape; nothing for an object that has neither. */
export function selectContent(root: Node, { node, offset }: FoundNode): MultiSelection | undefined {
  const $object = root.resolve(offset)
  // The table is the first child of the block that is the first child of the box.
  if (node.is('TableBox')) return selectCells($object.extend(0).extend(0))
  const shape = node.firstChild
  if (!node.is('WithTextBox') || (shape?.is('AbstractShape') && shape.type.hasNoText(shape))) {
    return undefined
  }
  const $first = SelectionRange.findFrom($object, 1, { text_only: true })?.$from
  const $last = SelectionRange.findFrom($object.extend(node.getContentSize()), -1, {
    text_only: true,
  })?.$to
  if (!$first || !$last) return undefined
  return TextSelection.createResolved($first, $last, noFallback)?.toMultiSelection()
}
