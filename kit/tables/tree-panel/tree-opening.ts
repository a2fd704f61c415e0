import { defineComponent, markRaw, nextTick, type PropType, reactive, toRaw } from 'vue'
import { eventNames } from '#kit/core/events/event-names.ts'
import { $emit } from '#kit/core/events/registry.ts'
import { type PreparedNodes, prepareTree } from './prepare-tree.ts'
import type { ExpandOptions, TreeLevel } from './tree-host.ts'
import { type FieldNames, pathTo, TreeFields, type TreeNode } from './tree-node.ts'

/** The id, by which a node that is loaded anew is the same; the record itself where it has none */
type NodeKey = string | TreeNode

type NodeEvent = 'clicked' | 'selected' | 'expanded' | 'collapsed'

/** The nodes of a tree as they are found, opened, shut and loaded. */
export const treeOpening = defineComponent({
  props: {
    /** Null where the nodes are still to come */
    data: { type: Array as PropType<TreeNode[] | null>, default: () => [] },
    paramsInfo: { type: Object as PropType<Partial<FieldNames>>, default: () => ({}) },
    /** Loads the children of a node that is opened. */
    asyncExpandFunc: {
      type: Function as PropType<(node: TreeNode) => Promise<readonly TreeNode[]>>,
      default: undefined,
    },
    checkbox: Boolean,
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
    /** Raw, as nothing of it is drawn */
    held: markRaw({
      branches: new Map<NodeKey | undefined, TreeLevel>(),
      prepared: new WeakMap() as PreparedNodes,
      /** By the node whose branch slides */
      slides: new Map<NodeKey, () => void>(),
      loads: new Map<NodeKey, Promise<void>>(),
    }),
  }),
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
      const { fields, checkbox: hasChecks, held } = this
      const isLazy = this.asyncExpandFunc !== undefined
      prepareTree(this.nodes, { fields, isLazy, hasChecks, prepared: held.prepared })
    },
    prepareAnew(): void {
      this.held.prepared = new WeakMap()
      this.prepare()
    },
    getRootTree() {
      return this
    },
    keyOf(node: TreeNode): NodeKey {
      return this.fields.idOf(node) || toRaw(node)
    },
    addBranch(parent: TreeNode | undefined, branch: TreeLevel): void {
      this.held.branches.set(parent && this.keyOf(parent), branch)
    },
    removeBranch(parent: TreeNode | undefined, branch: TreeLevel): void {
      const key = parent && this.keyOf(parent)
      // Another branch may have taken its place already.
      if (this.held.branches.get(key) === branch) this.held.branches.delete(key)
    },
    topBranch(): TreeLevel | undefined {
      return this.held.branches.get(undefined)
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
    branchOf({ _parentNode: parent }: TreeNode): TreeLevel | undefined {
      return this.held.branches.get(parent && this.keyOf(parent))
    },
    /** The branch that holds the node; false where there is none. */
    getChildTree(id: string): TreeLevel | false {
      const node = this.nodesMap.get(id)
      return (node && this.branchOf(node)) ?? false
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
        this.held.slides.set(this.keyOf(node), resolve)
      })
      node.expanded = expand
      // Nothing slides in a branch that has never been open, nor once the node is gone.
      const isDrawn = () => this.branchOf(node)?.nodes.includes(node)
      if (wait && this.hasChildren(node) && isDrawn()) await whenSlid
      else await nextTick()
    },
    endSlide(node: TreeNode): void {
      const key = this.keyOf(node)
      this.held.slides.get(key)?.()
      this.held.slides.delete(key)
    },
    /** Two who want the same children wait for one load. */
    async fetchChild(node: TreeNode, force = false): Promise<void> {
      if (!this.asyncExpandFunc || (this.hasChildren(node) && !force)) return
      const { loads } = this.held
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
