import { toRaw } from 'vue'
import { prepareCheck, sumUpChecks } from './tree-checks.ts'
import { setParent, type TreeFields, type TreeNode } from './tree-node.ts'

/** The nodes that a tree has prepared, with how many children each had then */
export type PreparedNodes = WeakMap<TreeNode, number>

interface TreeSettings {
  readonly fields: TreeFields
  /** Children are loaded: a node without any may still get some. */
  readonly isLazy: boolean
  readonly hasChecks: boolean
  readonly prepared: PreparedNodes
}

/**
 * Writes onto the nodes what the tree itself must know of them. It runs after each change of the
 * lists, and leaves alone what the person has done since: only new and moved nodes start anew.
 */
export function prepareTree(
  topNodes: readonly TreeNode[],
  { fields, isLazy, hasChecks, prepared }: TreeSettings,
): void {
  const order: TreeNode[] = []
  /** Nodes whose check has to be worked out anew from their children */
  const unsettled = new Set<TreeNode>()

  const prepareLevel = (nodes: readonly TreeNode[], parent?: TreeNode, isParentMoved = false) => {
    for (const [index, node] of nodes.entries()) {
      const raw = toRaw(node)
      const count = fields.childrenOf(node).length
      const oldCount = prepared.get(raw)
      const isNew = oldCount === undefined
      const isMoved = isParentMoved || toRaw(raw._parentNode) !== toRaw(parent)
      prepared.set(raw, count)
      setParent(node, parent)
      node.level = `${parent?.level ?? '0'}-${index}`
      node.isLeaf = !isLazy && count === 0
      if (isNew) {
        node._loading = false
        node._dragging = false
        node._draggingTo = undefined
        node._showIndicator = false
      }
      if (hasChecks && (isNew || isMoved)) {
        prepareCheck(node, parent)
        if (parent) unsettled.add(toRaw(parent))
      }
      if (count !== oldCount) unsettled.add(raw)
      order.push(node)
      prepareLevel(fields.childrenOf(node), node, isMoved)
    }
  }
  prepareLevel(topNodes)
  if (!hasChecks) return

  // From below, since each sum may change the one above.
  for (const node of order.reverse()) {
    if (!unsettled.has(toRaw(node)) || fields.childrenOf(node).length === 0) continue
    sumUpChecks(node, fields)
    if (node._parentNode) unsettled.add(toRaw(node._parentNode))
  }
}
