import { defineComponent, type PropType, type Slots } from 'vue'
import { inject, type Provided } from '#kit/core/provide.ts'
import { type TreeHost, treeAround } from './tree-host.ts'
import { TreeItem } from './tree-item.tsx'
import type { TreeNode } from './tree-node.ts'

/** The children of one node, or the top of the tree. All that they do is up to the tree panel. */
export const TreeBranch = defineComponent({
  name: 'TreeBranch',
  mixins: [inject<'tree-panel', Provided<TreeHost>>('tree-panel')],
  props: {
    nodes: { type: Array as PropType<readonly TreeNode[]>, required: true },
    /** The node that they belong to */
    parent: { type: Object as PropType<TreeNode>, default: undefined },
    indentLevel: { type: Number, default: 0 },
    /** What automation knows the branch as */
    branchId: String,
    /** The panel's */
    slots: { type: Object as PropType<Slots>, required: true },
  },
  computed: {
    root(): TreeHost {
      return treeAround(this)
    },
  },
  watch: {
    /** Nodes without ids are keyed by their index, so another one may take over this branch. */
    parent(parent?: TreeNode, old?: TreeNode) {
      this.root.removeBranch(old, this)
      this.root.addBranch(parent, this)
    },
  },
  mounted() {
    this.root.addBranch(this.parent, this)
  },
  beforeUnmount() {
    this.root.removeBranch(this.parent, this)
  },
  methods: {
    getRootTree(): TreeHost {
      return this.root
    },
    /** `force` and `wait` are those of `ExpandOptions`. */
    async setExpand(index: number, expand: boolean, force = false, wait = false): Promise<void> {
      const node = this.nodes[index]
      if (node) await this.root.setNodeExpanded(node, expand, { force, wait })
    },
    async toggleExpand(index: number): Promise<void> {
      await this.setExpand(index, !this.nodes[index]?.expanded)
    },
    setSelect(index: number): void {
      const node = this.nodes[index]
      if (node) this.root.clickNode(node)
    },
    /** Apps know it by this name: `index` is that of a node in this branch. */
    async fetchChildByPath(index: number, force = false): Promise<void> {
      const node = this.nodes[index]
      if (node) await this.root.fetchChild(node, force)
    },
  },
  render() {
    const { root, parent, indentLevel, branchId, slots } = this
    const { prefixCls, isModule, fields } = root
    const list = parent
      ? {
          role: 'group',
          class: [`${prefixCls}-child-tree`, { 'v-module-child-tree': isModule }],
        }
      : root.rootListAttributes()
    return (
      <ul {...list} {...{ 'orli-id': branchId }}>
        {this.nodes.map((node, index) => (
          <TreeItem
            key={fields.idOf(node) || index}
            {...{ node, index, indentLevel, branchId, slots }}
          />
        ))}
      </ul>
    )
  },
})
