import { defineComponent, markRaw, type PropType, reactive, toRaw } from 'vue'
import { type PreparedNodes, prepareTree } from './prepare-tree.ts'
import { type FieldNames, TreeFields, type TreeNode } from './tree-node.ts'

/** The id, by which a node that is loaded anew is the same; the record itself where it has none */
export type NodeKey = string | TreeNode

/** The nodes that the owner gives, and finding them */
export const treeNodes = defineComponent({
  props: {
    /** Null where the nodes are still to come */
    data: { type: Array as PropType<TreeNode[] | null>, default: () => [] },
    paramsInfo: { type: Object as PropType<Partial<FieldNames>>, default: () => ({}) },
    /** Loads the children of a node that is opened. */
    asyncExpandFunc: {
      type: Function as PropType<((node: TreeNode) => Promise<readonly TreeNode[]>) | undefined>,
      default: undefined,
    },
    checkbox: Boolean,
  },
  data: () => ({ preparation: markRaw({ done: new WeakMap() as PreparedNodes }) }),
  computed: {
    fields(): TreeFields {
      return markRaw(new TreeFields(this.paramsInfo))
    },
    /** Reactive, also where the owner's list isn't: the tree shows what is written onto its nodes. */
    nodes(): TreeNode[] {
      return reactive(this.data ?? [])
    },
    flattenNodes(): readonly TreeNode[] {
      return [...this.fields.walk(this.nodes)]
    },
    nodesMap(): ReadonlyMap<string, TreeNode> {
      return new Map(this.flattenNodes.map(node => [this.fields.idOf(node), node]))
    },
  },
  watch: {
    data: 'prepareAnew',
    checkbox: 'prepareAnew',
    /** New nodes also come where children are loaded, and where the owner changes a list in place. */
    flattenNodes: 'prepare',
  },
  created() {
    this.prepare()
  },
  methods: {
    prepare(): void {
      const { fields, checkbox: hasChecks, preparation } = this
      const isLazy = this.asyncExpandFunc !== undefined
      prepareTree(this.nodes, { fields, isLazy, hasChecks, prepared: preparation.done })
    },
    prepareAnew(): void {
      this.preparation.done = new WeakMap()
      this.prepare()
    },
    keyOf(node: TreeNode): NodeKey {
      return this.fields.idOf(node) || toRaw(node)
    },
    getNodePath(list: readonly TreeNode[], id: string): { node: TreeNode; index: number }[] {
      const { fields } = this
      for (const [index, node] of list.entries()) {
        if (fields.idOf(node) === id) return [{ node, index }]
        const below = this.getNodePath(fields.childrenOf(node), id)
        if (below.length > 0) return [{ node, index }, ...below]
      }
      return []
    },
    getNodes(list: readonly TreeNode[], match: Readonly<Record<string, unknown>>): TreeNode[] {
      const wanted = Object.entries(match)
      return [...this.fields.walk(list)].filter(node =>
        wanted.every(([field, value]) => node[field] === value),
      )
    },
  },
})
