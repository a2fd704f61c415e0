import { defineComponent, markRaw, nextTick } from 'vue'
import { treeBranches } from './tree-branches.ts'
import type { ExpandOptions } from './tree-host.ts'
import { pathTo, type TreeNode } from './tree-node.ts'
import type { NodeKey } from './tree-nodes.ts'

/** Opens and shuts nodes, and loads the children of those that come without. */
export const treeOpening = defineComponent({
  mixins: [treeBranches],
  data: () => ({
    /** By the node whose branch slides: what tells those who wait for its end */
    slides: markRaw(new Map<NodeKey, () => void>()),
    /** By the node whose children are being loaded */
    loads: markRaw(new Map<NodeKey, Promise<void>>()),
  }),
  methods: {
    canOpen(node: TreeNode): boolean {
      return this.asyncExpandFunc ? node.expandable !== false : this.hasChildren(node)
    },
    hasChildren(node: TreeNode): boolean {
      return this.fields.childrenOf(node).length > 0
    },
    /** Gives the node, which a load may have replaced by a new record of the same id. */
    async openAncestors(id: string, options: ExpandOptions): Promise<TreeNode | undefined> {
      const node = this.nodesMap.get(id)
      const path = node ? pathTo(node).slice(0, -1).map(this.fields.idOf, this.fields) : []
      for (const ancestorId of path) {
        const ancestor = this.nodesMap.get(ancestorId)
        if (ancestor && !ancestor.expanded) await this.setNodeExpanded(ancestor, true, options)
      }
      return this.nodesMap.get(id)
    },
    async expandNode(id: string, forceAncestors = false, forceNode = false): Promise<boolean> {
      const node = await this.openAncestors(id, { force: forceAncestors })
      if (!node) return false
      await this.setNodeExpanded(node, true, { force: forceNode })
      return true
    },
    /** Opens the way to the node and loads its children, with `force` also where it has some. */
    async updateNode(id: string, force = false): Promise<void> {
      const node = await this.openAncestors(id, { force: true })
      if (node) await this.fetchChild(node, force)
    },
    async setExpandByNodeId(id: string, expand = true): Promise<void> {
      const node = this.nodesMap.get(id)
      if (node) await this.setNodeExpanded(node, expand)
    },
    /** The owner is told first, and even where the node is open or shut already. */
    async setNodeExpanded(
      node: TreeNode,
      expand: boolean,
      { force = false, wait = false }: ExpandOptions = {},
    ): Promise<void> {
      if (node.expandable === false) return
      this.raise(expand ? 'expanded' : 'collapsed', node)
      if (expand) await this.fetchChild(node, force)
      if (Boolean(node.expanded) === expand) return
      await nextTick()
      // Ends the wait for a slide the other way, which this one replaces.
      this.endSlide(node)
      const whenSlid = new Promise<void>(resolve => {
        this.slides.set(this.keyOf(node), resolve)
      })
      node.expanded = expand
      // Nothing slides in a branch that has never been open, nor once the node is gone.
      const isDrawn = () => this.branchOf(node)?.nodes.includes(node)
      if (wait && this.hasChildren(node) && isDrawn()) await whenSlid
      else await nextTick()
    },
    endSlide(node: TreeNode): void {
      const key = this.keyOf(node)
      this.slides.get(key)?.()
      this.slides.delete(key)
    },
    /** Two who want the same children wait for one load. */
    async fetchChild(node: TreeNode, force = false): Promise<void> {
      if (!this.asyncExpandFunc || (this.hasChildren(node) && !force)) return
      const { loads } = this
      const key = this.keyOf(node)
      const load = loads.get(key) ?? this.load(node, this.asyncExpandFunc)
      loads.set(key, load)
      try {
        await load
      } finally {
        loads.delete(key)
      }
      await nextTick()
    },
    async load(
      node: TreeNode,
      fetchChildren: (node: TreeNode) => Promise<readonly TreeNode[]>,
    ): Promise<void> {
      node._loading = true
      try {
        this.fields.setChildren(node, await fetchChildren(node))
      } finally {
        node._loading = false
      }
    },
  },
})
