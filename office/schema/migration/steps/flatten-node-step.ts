import { ReplacePosMap } from '#office/model/maps/replace-pos-map.ts'
import { Fragment } from '#office/model/nodes/fragment.ts'
import type { Node } from '#office/model/nodes/node.ts'
import type { RootNode } from '#office/model/nodes/root-node.ts'
import { ReplaceError } from '#office/model/positions/doc-engine-error.ts'
import { MigrationStep } from './migration-step.ts'
import { replaceNodeAt } from './node-replacement.ts'

/** A container to dissolve, and where it stands. */
interface FoundContainer {
  readonly node: Node
  readonly pos: number
  readonly index: number
  readonly parent: Node
}

/** Dissolves lists and quotes: their blocks take their place. */
export class FlattenNodeStep extends MigrationStep {
  override applyMigration(doc: RootNode): RootNode {
    const flatten = createFlattener()
    return this.performReplacement(doc, findContainers(doc), (current, { pos, index, parent }) =>
      replaceNodeAt(current, pos, node => flatten(node, index, parent).content.childs),
    )
  }

  override getMigrationPosMap(doc: RootNode): ReplacePosMap {
    const flatten = createFlattener()
    const fills = new Map(
      findContainers(doc).map(({ node, pos, index, parent }) => [
        pos,
        flatten(node, index, parent).fill,
      ]),
    )
    const ranges: number[] = []
    doc.descendants(
      (node, pos, _index, _parent, leaving) => {
        if (!isDummy(node)) return
        const fill = leaving ? undefined : fills.get(pos)
        if (fill) ReplacePosMap.appendRange(ranges, pos, 0, fill)
        // The container's start and its end, which take one position each, go; what is between them stays.
        const token = leaving ? pos + node.nodeSize - 1 : pos
        ReplacePosMap.appendRange(ranges, token, 1, 0)
      },
      { enableLeaving: true },
    )
    return ReplacePosMap.create(ranges)
  }
}

/**
 * Asks each parent once whether all of its containers can go: a check for each looks at all of their siblings
 * every time, which takes many seconds in a long document full of lists.
 */
function createFlattener(): typeof flattenFragment {
  const free = new Map<Node, boolean>()
  return (node, index, parent) => {
    let isFree = free.get(parent)
    if (isFree === undefined) {
      isFree = parent.type.validContent(Fragment.from(listBlocks(parent)), parent.attrs)
      free.set(parent, isFree)
    }
    if (!isFree) return flattenFragment(node, index, parent)
    return { content: Fragment.from(listBlocks(node)), fill: 0 }
  }
}

function isDummy(node: Node): boolean {
  return node.is('isLegacyDummyContainer')
}

/** The outermost ones, also those in a table that itself stands in a list. */
function findContainers(doc: RootNode): readonly FoundContainer[] {
  const found: FoundContainer[] = []
  doc.descendants((node, pos, index, parent) => {
    const container = parent as Node
    if (isDummy(node) && !isDummy(container)) found.push({ node, pos, index, parent: container })
  })
  return found
}

interface FlattenedContent {
  readonly content: Fragment
  /** positions of a paragraph that the place needs before the content */
  readonly fill: number
}

export function flattenFragment(node: Node, index: number, parent: Node): FlattenedContent {
  const content = Fragment.from(listBlocks(node))
  if (parent.canReplace(index, index + 1, content)) return { content, fill: 0 }
  const paragraph = node.schema.nodeType('paragraph').createFilled()
  const filled = content.prepend(paragraph)
  if (parent.canReplace(index, index + 1, filled))
    return { content: filled, fill: paragraph.nodeSize }
  throw new ReplaceError('Flattened fragment is invalid.')
}

function listBlocks(node: Node): readonly Node[] {
  return node.getContent().flatMap(child => (isDummy(child) ? listBlocks(child) : child))
}

FlattenNodeStep.register('flattenNode')
