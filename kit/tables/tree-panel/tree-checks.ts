import type { TreeFields, TreeNode } from './tree-node.ts'

/*
 * A checked node means all that is below it, so that each change spreads both ways. Disabled nodes
 * keep their state, and don't count for their parent's.
 */

function setCheck(node: TreeNode, checked: boolean, isIndeterminate = false): void {
  node.checked = checked
  node._indeterminate = isIndeterminate
}

/** What a new node brings along, or else takes over from its parent */
export function prepareCheck(node: TreeNode, parent: TreeNode | undefined): void {
  if ('disabled' in node) node.disabled = Boolean(node.disabled)
  const isIndeterminate = Boolean(
    'indeterminate' in node ? node.indeterminate : node._indeterminate,
  )
  const inherits = Boolean(parent?.checked && !parent._indeterminate && !node.disabled)
  if (node.checked || isIndeterminate) setCheck(node, Boolean(node.checked), isIndeterminate)
  else setCheck(node, inherits)
}

/** Works a node's state out from its children. `checked` means nothing while it is indeterminate. */
export function sumUpChecks(node: TreeNode, fields: TreeFields): void {
  if (node.disabled) return
  if ('indeterminate' in node) {
    node._indeterminate = Boolean(node.indeterminate)
    return
  }
  const children = fields.childrenOf(node).filter(({ disabled }) => !disabled)
  if (children.some(({ _indeterminate }) => _indeterminate)) node._indeterminate = true
  // Holds also where all children are disabled: such a node is checked.
  else if (children.every(({ checked }) => checked)) setCheck(node, true)
  else if (children.some(({ checked }) => checked)) node._indeterminate = true
  else setCheck(node, false)
}

function sumUpAncestors(node: TreeNode, fields: TreeFields): void {
  for (let step = node._parentNode; step; step = step._parentNode) sumUpChecks(step, fields)
}

/** After a change of the node: what is above it, and then all that is below */
export function spreadCheck(node: TreeNode, fields: TreeFields): void {
  sumUpAncestors(node, fields)
  const checked = Boolean(node.checked)
  for (const child of fields.walk(fields.childrenOf(node))) {
    if (!child.disabled) setCheck(child, checked, Boolean(child.indeterminate))
  }
}
