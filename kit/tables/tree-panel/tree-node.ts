import { toRaw } from 'vue'
import { isList } from '#common/is-list.ts'

/** Where a dragged node would land: above or below another, or as its last child. "unknown": on no node */
export type LandingType = 'top' | 'bottom' | 'inner' | 'unknown'

/** A record of the owner, in which the tree keeps what it knows about the node. */
export interface TreeNode {
  [field: string]: unknown
  expanded?: boolean
  /** False: neither opens nor closes. */
  expandable?: boolean
  selectable?: boolean
  disabled?: boolean
  checked?: boolean
  /** Shows the box as neither on nor off, whatever the children are. */
  indeterminate?: boolean
  /** False: takes no other node as its child. */
  canAppend?: boolean
  showScrollbar?: boolean
  /** The name of an icon, or its properties */
  icon?: string | object | null
  /** What the tooltip says in place of the title, or its options */
  tip?: string | object | null
  /** The title is markup. */
  useHtml?: boolean
  /** The slot "tree-node-" with this name draws the row; the next two stand at its end. */
  slot?: string
  suffixSlot?: string
  actionSlot?: string

  /** The places of its ancestors and its own among their siblings, behind a 0: "0-2-1" */
  level?: string
  isLeaf?: boolean
  /** Its children are being fetched. */
  _loading?: boolean
  /** Whether the box shows neither on nor off: `indeterminate`, or else what the children add up to */
  _indeterminate?: boolean
  /** The node itself is dragged. */
  _dragging?: boolean
  /** Another node is held over this one, and would land there. */
  _draggingTo?: LandingType | undefined
  /** Shows that landing by a line above or below the node. */
  _showIndicator?: boolean
  /** Isn't enumerable, so that the owner can still write the tree as JSON. */
  readonly _parentNode?: TreeNode
}

/** How the owner names the fields of its nodes */
export interface FieldNames {
  readonly title: string
  readonly children: string
  readonly id: string
  readonly customClass: string
}

const usualFieldNames: FieldNames = {
  title: 'title',
  children: 'children',
  id: 'id',
  customClass: 'customClass',
}

const noNodes: TreeNode[] = []

/** Reads the nodes of one tree. */
export class TreeFields {
  readonly names: FieldNames

  constructor(names: Partial<FieldNames> = {}) {
    this.names = { ...usualFieldNames, ...names }
  }

  idOf(node: TreeNode): string {
    return String(node[this.names.id] ?? '')
  }

  titleOf(node: TreeNode): string {
    return String(node[this.names.title] ?? '')
  }

  customClassOf(node: TreeNode): unknown {
    return node[this.names.customClass]
  }

  childrenOf(node: TreeNode): TreeNode[] {
    const children = node[this.names.children]
    return isList(children) ? (children as TreeNode[]) : noNodes
  }

  setChildren(node: TreeNode, children: readonly TreeNode[]): void {
    node[this.names.children] = children
  }

  /** After the others, in the owner's own list */
  addChild(node: TreeNode, child: TreeNode): void {
    if (isList(node[this.names.children])) this.childrenOf(node).push(child)
    else this.setChildren(node, [child])
  }

  /** Every node, each before its children */
  *walk(nodes: readonly TreeNode[]): Generator<TreeNode, void> {
    const waiting = [...nodes].reverse()
    for (let node = waiting.pop(); node; node = waiting.pop()) {
      yield node
      for (const child of [...this.childrenOf(node)].reverse()) waiting.push(child)
    }
  }
}

export function setParent(node: TreeNode, parent: TreeNode | undefined): void {
  const value = parent && toRaw(parent)
  Object.defineProperty(toRaw(node), '_parentNode', {
    value,
    configurable: true,
    enumerable: false,
  })
}

/** From the top of the tree down to the node */
export function pathTo(node: TreeNode): TreeNode[] {
  const path: TreeNode[] = []
  for (let step: TreeNode | undefined = node; step; step = step._parentNode) path.unshift(step)
  return path
}

export function isAncestor(ancestor: TreeNode, node: TreeNode): boolean {
  const path = pathTo(node).map(toRaw)
  return path.slice(0, -1).includes(toRaw(ancestor))
}
