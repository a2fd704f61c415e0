import type { Component, Slots, VNode } from 'vue'
import type { Provided } from '#kit/core/provide.ts'
import type { TreeFields, TreeNode } from './tree-node.ts'

export interface ExpandOptions {
  /** Loads the children anew. */
  readonly force?: boolean
  /** Waits until the branch has slid open or shut. */
  readonly wait?: boolean
}

/** The siblings below one node, or at the top, as owners reach them through events */
export interface TreeLevel {
  readonly nodes: readonly TreeNode[]
  setExpand(index: number, expand: boolean, force?: boolean, wait?: boolean): Promise<void>
  toggleExpand(index: number): Promise<void>
  setSelect(index: number): void
  fetchChildByPath(index: number, force?: boolean): Promise<void>
}

/** What a branch below a node is drawn from */
export interface BranchContent {
  readonly nodes: readonly TreeNode[]
  readonly parent: TreeNode
  readonly indentLevel: number
  readonly branchId: string | undefined
  readonly slots: Slots
}

/** What the branches of a tree ask of its panel */
export interface TreeHost {
  readonly prefixCls: string
  readonly fields: TreeFields
  /** The look of a module list, without arrows */
  readonly isModule: boolean
  readonly checkbox: boolean
  readonly isDraggable: boolean
  readonly currentSelectedId?: string | undefined
  addBranch(parent: TreeNode | undefined, branch: TreeLevel): void
  removeBranch(parent: TreeNode | undefined, branch: TreeLevel): void
  clickNode(node: TreeNode): void
  checkByClick(node: TreeNode, checked: boolean): void
  canOpen(node: TreeNode): boolean
  setNodeExpanded(node: TreeNode, expand: boolean, options?: ExpandOptions): Promise<void>
  fetchChild(node: TreeNode, force?: boolean): Promise<void>
  /** The node's branch has slid open or shut, or never will: who waits for that goes on. */
  endSlide(node: TreeNode): void
  /** What automation knows the node as, within its branch */
  automationKey(node: TreeNode): string
  /** The element or component that stands for each node */
  getListItemTag: () => string | Component
  rootListAttributes(): object
  draggingProps(node: TreeNode): object
  renderBranch(content: BranchContent): VNode
}

export function treeAround(part: { readonly 'tree-panel'?: Provided<TreeHost> }): TreeHost {
  const tree = part['tree-panel']
  if (!tree) throw new Error('The parts of a tree stand in a tree panel.')
  return tree.instance
}
