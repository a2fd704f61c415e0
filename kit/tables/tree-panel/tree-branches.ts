import { defineComponent, markRaw } from 'vue'
import { eventNames } from '#kit/core/events/event-names.ts'
import { $emit } from '#kit/core/events/registry.ts'
import type { Scrollbar } from '#kit/core/scrollbar/scrollbar.tsx'
import type { TreeLevel } from './tree-host.ts'
import { pathTo, type TreeNode } from './tree-node.ts'
import { type NodeKey, treeNodes } from './tree-nodes.ts'

type NodeEvent = 'clicked' | 'selected' | 'expanded' | 'collapsed'

/** Knows the branches in which the nodes are drawn. Owners get these with the events, and may act on nodes by them. */
export const treeBranches = defineComponent({
  mixins: [treeNodes],
  props: {
    showScrollbar: { type: Boolean, default: true },
    prefixCls: { type: String, default: 'v-tree-panel' },
  },
  emits: eventNames(
    'clicked',
    'selected',
    'expanded',
    'collapsed',
    'node-clicked',
    'node-selected',
    'node-expanded',
    'node-collapsed',
  ),
  data: () => ({
    /** By the node above them; that at the top has none. Raw, as nothing of it is drawn */
    branches: markRaw(new Map<NodeKey | undefined, TreeLevel>()),
  }),
  methods: {
    addBranch(parent: TreeNode | undefined, branch: TreeLevel): void {
      this.branches.set(parent && this.keyOf(parent), branch)
    },
    removeBranch(parent: TreeNode | undefined, branch: TreeLevel): void {
      const key = parent && this.keyOf(parent)
      // Another branch may have taken its place already.
      if (this.branches.get(key) === branch) this.branches.delete(key)
    },
    topBranch(): TreeLevel | undefined {
      return this.branches.get(undefined)
    },
    branchOf({ _parentNode: parent }: TreeNode): TreeLevel | undefined {
      return this.branches.get(parent && this.keyOf(parent))
    },
    /** The branch that holds the node; false where there is none. */
    getChildTree(id: string): TreeLevel | false {
      const node = this.nodesMap.get(id)
      return (node && this.branchOf(node)) ?? false
    },
    /**
     * Tells the owner, and also under the older name of the event, such as "node-clicked". Only under the
     * newer name, `first` comes before the record of the node.
     */
    raise(event: NodeEvent, node: TreeNode, ...first: unknown[]): void {
      const record = {
        origin: this.branchOf(node),
        id: this.fields.idOf(node),
        path: pathTo(node),
        ...(event === 'selected' && { status: true }),
      }
      $emit(this, event, ...first, record)
      $emit(this, `node-${event}`, record)
    },
    /** This and the next three take the index of a node at the top, as a branch does for its own. */
    async setExpand(index: number, expand: boolean, force = false, wait = false): Promise<void> {
      await this.topBranch()?.setExpand(index, expand, force, wait)
    },
    async toggleExpand(index: number): Promise<void> {
      await this.topBranch()?.toggleExpand(index)
    },
    setSelect(index: number): void {
      this.topBranch()?.setSelect(index)
    },
    async fetchChildByPath(index: number, force = false): Promise<void> {
      await this.topBranch()?.fetchChildByPath(index, force)
    },
    getRootTree() {
      return this
    },
    getNodeEl(id: string): HTMLElement | false {
      const root: HTMLElement = this.$el
      const row = `.${this.prefixCls}-node-wrapper[node-id="${CSS.escape(id)}"]`
      return root.querySelector<HTMLElement>(row) ?? false
    },
    getScrollRoot(): HTMLElement | undefined {
      return (this.$refs.scrollbar as InstanceType<typeof Scrollbar> | undefined)?.getScrollEl()
    },
  },
})
