/** What the layout of a node depends on. Nodes form a tree of their own among the components. */
export interface LayoutNode {
  readonly type: string
  readonly parent: LayoutNode | null
  /** in the order in which they registered */
  readonly children: readonly LayoutNode[]
  /** Place among the active siblings; -1 for a root and for an inactive node. */
  getSiblingIndex(): number
}

/**
 * Where a node stands, in texts that the rules test: first the node alone, such as
 * "form[1]:has(fieldset)", then each time with one more ancestor before it, joined by " => ".
 */
export function layoutPaths(node: LayoutNode): string[] {
  const childTypes = new Set(node.children.map(child => child.type))
  let path = `${node.type}[${node.getSiblingIndex()}]:has(${[...childTypes].join(',')})`
  const paths = [path]
  for (let ancestor = node.parent; ancestor; ancestor = ancestor.parent) {
    path = `${ancestor.type} => ${path}`
    paths.push(path)
  }
  return paths
}
