import {
  type Component,
  defineComponent,
  markRaw,
  nextTick,
  type PropType,
  reactive,
  type Slots,
  type VNode,
} from 'vue'
import { deepMerge } from '#kit/core/deep-merge.ts'
import { partId } from '#kit/core/directives/orli-id.ts'
import { arrowStep } from '#kit/core/dom/arrow-step.ts'
import { isDownArrow, isSpace, isUpArrow } from '#kit/core/dom/keys.ts'
import { scrollTo } from '#kit/core/dom/scrolling.ts'
import { isTyping } from '#kit/core/dom/typing.ts'
import { eventNames } from '#kit/core/events/event-names.ts'
import { $emit } from '#kit/core/events/registry.ts'
import { uuid } from '#kit/core/fresh-id.ts'
import { getAppProperties } from '#kit/core/plugin.ts'
import { provide } from '#kit/core/provide.ts'
import { Scrollbar } from '#kit/core/scrollbar/scrollbar.tsx'
import type { DragSourceOptions } from '../drag/drag-drop-target.ts'
import { DragZone } from '../drag/drag-zone.ts'
import { type PreparedNodes, prepareTree } from './prepare-tree.ts'
import { TreeBranch } from './tree-branch.tsx'
import { spreadCheck } from './tree-checks.ts'
import { type Landing, TreeDragging, type TreeDragHooks } from './tree-dragging.ts'
import type { BranchContent, ExpandOptions, TreeLevel } from './tree-host.ts'
import { type FieldNames, pathTo, TreeFields, type TreeNode } from './tree-node.ts'
import '#kit/core/theme.css'
import './tree-panel.css'

const noSlots: Slots = {}

type NodeEvent = 'clicked' | 'selected' | 'expanded' | 'collapsed'

/** A tree of the owner's records: opened, selected, checked and moved by mouse, finger and key */
export const TreePanel = defineComponent({
  name: 'TreePanel',
  mixins: [provide('tree-panel')],
  props: {
    /** Null where the nodes are still to come */
    data: { type: Array as PropType<TreeNode[] | null>, default: () => [] },
    paramsInfo: { type: Object as PropType<Partial<FieldNames>>, default: () => ({}) },
    selectedId: String,
    /** A click that selects a node opens it, or shuts it if it is open. */
    expandOnSelect: Boolean,
    /** Loads the children of a node that is opened. */
    asyncExpandFunc: {
      type: Function as PropType<(node: TreeNode) => Promise<readonly TreeNode[]>>,
      default: undefined,
    },
    checkbox: Boolean,
    draggable: {
      type: [Object, Boolean, String] as PropType<TreeDragHooks | boolean | 'append-only' | 'full'>,
      default: false,
      validator: (value: unknown) =>
        typeof value !== 'string' || value === 'append-only' || value === 'full',
    },
    getDraggingProps: {
      type: Function as PropType<(node: TreeNode) => DragSourceOptions>,
      default: () => ({}),
    },
    validateDrag: { type: Function as PropType<(landing: Landing) => unknown>, default: () => {} },
    validateDrop: { type: Function as PropType<(landing: Landing) => unknown>, default: () => {} },
    dragging: Boolean,
    showScrollbar: { type: Boolean, default: true },
    horizontalScroll: Boolean,
    /** The look of a module list, without arrows */
    isModule: Boolean,
    prefixCls: { type: String, default: 'v-tree-panel' },
    getListItemTag: { type: Function as PropType<() => string | Component>, default: () => 'li' },
  },
  emits: eventNames(
    'clicked',
    'selected',
    'expanded',
    'collapsed',
    'checked',
    'update:data',
    'drop',
    'node-clicked',
    'node-selected',
    'node-expanded',
    'node-collapsed',
  ),
  data() {
    return {
      currentSelectedId: this.selectedId,
      currentDragging: this.dragging,
      draggingId: `dragging-${uuid()}`,
      /** What is no part of what shows */
      held: markRaw({
        branches: new Map<string, TreeLevel>(),
        prepared: new WeakMap() as PreparedNodes,
        zone: undefined as DragZone | undefined,
        dragging: undefined as TreeDragging | undefined,
        /** By the id of the node whose branch slides */
        slides: new Map<string, () => void>(),
        loads: new Map<string, Promise<void>>(),
      }),
    }
  },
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
    displayedNodes(): readonly TreeNode[] {
      const shown: TreeNode[] = []
      const collect = (nodes: readonly TreeNode[]) => {
        for (const node of nodes) {
          if (node.selectable !== false && !node.disabled) shown.push(node)
          if (node.expanded) collect(this.fields.childrenOf(node))
        }
      }
      collect(this.nodes)
      return shown
    },
    isDraggable(): boolean {
      return Boolean(this.draggable)
    },
    dragHooks(): TreeDragHooks {
      if (typeof this.draggable === 'object') return this.draggable
      return { type: typeof this.draggable === 'string' ? this.draggable : 'full' }
    },
  },
  watch: {
    data: 'prepareAnew',
    checkbox: 'prepareAnew',
    /** New nodes also come where children are loaded, and where the owner changes a list in place. */
    flattenNodes: 'prepare',
    dragging(dragging: boolean) {
      this.currentDragging = dragging
    },
    selectedId: 'followSelectedId',
  },
  created() {
    this.prepare()
  },
  async mounted() {
    if (this.selectedId) await this.showFirstSelection(this.selectedId)
  },
  beforeUnmount() {
    const { zone } = this.held
    if (zone) getAppProperties(this).$ddm?.destroyDragZone(zone)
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
    addBranch(parent: TreeNode | undefined, branch: TreeLevel): void {
      this.held.branches.set(parent ? this.fields.idOf(parent) : '', branch)
    },
    removeBranch(parent: TreeNode | undefined): void {
      this.held.branches.delete(parent ? this.fields.idOf(parent) : '')
    },
    /** By their places among the nodes at the top, as a branch does for its own */
    async setExpand(index: number, expand: boolean, force = false, wait = false): Promise<void> {
      await this.held.branches.get('')?.setExpand(index, expand, force, wait)
    },
    async toggleExpand(index: number): Promise<void> {
      await this.held.branches.get('')?.toggleExpand(index)
    },
    setSelect(index: number): void {
      this.held.branches.get('')?.setSelect(index)
    },
    async fetchChildByPath(index: number, force = false): Promise<void> {
      await this.held.branches.get('')?.fetchChildByPath(index, force)
    },
    branchOf({ _parentNode: parent }: TreeNode): TreeLevel | undefined {
      return this.held.branches.get(parent ? this.fields.idOf(parent) : '')
    },
    /** The branch that holds the node; false where there is none. */
    getChildTree(id: string): TreeLevel | false {
      const node = this.nodesMap.get(id)
      return (node && this.branchOf(node)) ?? false
    },
    getNodeEl(id: string): HTMLElement | false {
      const root: HTMLElement = this.$el
      const row = `.${this.prefixCls}-node-wrapper[node-id="${CSS.escape(id)}"]`
      return root.querySelector<HTMLElement>(row) ?? false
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
    getSelectedNodes(list?: readonly TreeNode[]): TreeNode[] {
      const { names } = this.fields
      const { currentSelectedId: id = '' } = this
      const selected = list ? this.getNodes(list, { [names.id]: id })[0] : this.nodesMap.get(id)
      return selected ? [{ ...selected }] : []
    },
    getScrollRoot(): HTMLElement | undefined {
      return (this.$refs.scrollbar as InstanceType<typeof Scrollbar> | undefined)?.getScrollEl()
    },
    scrollToNode(element: Element, smooth = true): void {
      scrollTo(element, { scrollMode: 'if-needed', behavior: smooth ? 'smooth' : 'auto' })
    },
    automationKey(node: TreeNode): string {
      const name = this.fields.idOf(node) || this.fields.titleOf(node)
      return name.replace(/\s/g, '').toLowerCase()
    },

    /** Tells the owner, and also under the older name of the event. */
    raise(event: NodeEvent, node: TreeNode, ...before: unknown[]): void {
      const record = {
        origin: this.branchOf(node),
        id: this.fields.idOf(node),
        path: pathTo(node),
        ...(event === 'selected' && { status: true }),
      }
      $emit(this, event, ...before, record)
      $emit(this, `node-${event}`, record)
    },

    /** Nobody has asked for the tree itself yet: the page around it stays where it is. */
    async showFirstSelection(id: string): Promise<void> {
      await nextTick()
      await this.openAncestors(id, { force: true, wait: true })
      const row = await this.selectNode(id)
      if (row) scrollTo(row, { scrollMode: 'if-needed', boundary: this.getScrollRoot() ?? row })
    },
    async followSelectedId(id: string | undefined): Promise<void> {
      this.currentSelectedId = id
      await nextTick()
      if (id) await this.selectNode(id, true, true)
    },
    clickNode(node: TreeNode): void {
      this.raise('clicked', node)
      const id = this.fields.idOf(node)
      if (id === this.currentSelectedId || node.selectable === false || node.disabled) return
      this.currentSelectedId = id
      this.raise('selected', node, this.getSelectedNodes())
      if (this.expandOnSelect) void this.setNodeExpanded(node, !node.expanded)
    },
    selectNodeByIndex(index = 0): void {
      const node = this.displayedNodes[index]
      if (!node) return
      const id = this.fields.idOf(node)
      this.currentSelectedId = id
      $emit(this, 'selected', this.getSelectedNodes())
      if (this.expandOnSelect) void this.setNodeExpanded(node, true)
      const row = this.getNodeEl(id)
      if (row) this.scrollToNode(row, false)
    },
    selectedIndex(): number {
      const { fields, currentSelectedId: id } = this
      return this.displayedNodes.findIndex(node => fields.idOf(node) === id)
    },
    selectPrevNode(): void {
      this.selectNodeByIndex(this.selectedIndex() - 1)
    },
    selectNextNode(): void {
      this.selectNodeByIndex(this.selectedIndex() + 1)
    },
    /** Gives the node's row; false where there is no such node. */
    async selectNode(id: string, force = false, scroll = false): Promise<HTMLElement | false> {
      const node = await this.openAncestors(id, { force, wait: scroll })
      if (!node) return false
      this.clickNode(node)
      const row = this.getNodeEl(id)
      if (row && scroll) setTimeout(() => this.scrollToNode(row), 0)
      return row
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
    async updateNode(id: string, force = false): Promise<void> {
      const node = await this.openAncestors(id, { force: true })
      if (node) await this.fetchChild(node, force)
    },
    async setExpandByNodeId(id: string, expand = true): Promise<void> {
      const node = this.nodesMap.get(id)
      if (node) await this.setNodeExpanded(node, expand)
    },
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
      // Who waits for the opposite need not any longer.
      this.endSlide(node)
      const whenSlid = new Promise<void>(resolve => {
        this.held.slides.set(this.fields.idOf(node), resolve)
      })
      node.expanded = expand
      if (wait && this.hasChildren(node)) await whenSlid
      else await nextTick()
    },
    endSlide(node: TreeNode): void {
      const id = this.fields.idOf(node)
      this.held.slides.get(id)?.()
      this.held.slides.delete(id)
    },
    /** Two who want the same children wait for one load. */
    async fetchChild(node: TreeNode, force = false): Promise<void> {
      if (!this.asyncExpandFunc || (this.hasChildren(node) && !force)) return
      const { loads } = this.held
      const id = this.fields.idOf(node)
      const load = loads.get(id) ?? this.load(node, this.asyncExpandFunc)
      loads.set(id, load)
      try {
        await load
      } finally {
        loads.delete(id)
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

    checkByClick(node: TreeNode, checked = true): void {
      node.checked = checked
      node._indeterminate = false
      const path = this.getNodePath(this.nodes, this.fields.idOf(node))
      $emit(this, 'checked', { path, checked, _indeterminate: false, node })
      spreadCheck(node, this.fields)
    },
    setCheckedByNodeId(id: string): void {
      const node = this.nodesMap.get(id)
      if (node) this.checkByClick(node, Boolean(node._indeterminate) || !node.checked)
    },

    handleKeydown(event: KeyboardEvent): void {
      const step = arrowStep(event, this.$el)
      // A checkbox or a button in the tree answers to Space itself.
      const isPress = isSpace(event) && event.target === event.currentTarget
      if (isTyping(event.target) || !(step || isPress)) return
      event.preventDefault()
      const { currentSelectedId: id = '' } = this
      if (isUpArrow(event)) this.selectPrevNode()
      else if (isDownArrow(event)) this.selectNextNode()
      else if (step) void this.setExpandByNodeId(id, step > 0)
      else if (this.checkbox) this.setCheckedByNodeId(id)
    },

    getInnerDragZone(): DragZone {
      const payload = { componentName: 'TreePanel' }
      const { draggingId = this.draggingId } = this.dragHooks
      const zone = this.held.zone ?? new DragZone(this.$el, { draggingId }, payload)
      if (!this.held.zone) getAppProperties(this).$ddm?.registerDragZone(zone)
      this.held.zone = zone
      return zone
    },
    treeDragging(): TreeDragging {
      this.held.dragging ??= new TreeDragging(() => ({
        fields: this.fields,
        nodes: this.nodes,
        draggable: this.dragHooks,
        itemClass: `${this.prefixCls}-node`,
        element: this.$el,
        scrollRoot: this.getScrollRoot(),
        findNode: id => this.nodesMap.get(id),
        validateDrag: this.validateDrag,
        validateDrop: this.validateDrop,
        setDragging: isDragging => {
          this.currentDragging = isDragging
        },
        openNode: async node => {
          await this.fetchChild(node)
          node.expanded = true
        },
        reportMove: move => {
          this.prepare()
          $emit(this, 'update:data', this.nodes)
          $emit(this, 'drop', move)
        },
      }))
      return this.held.dragging
    },
    /** For the drag source around a node's row */
    draggingProps(node: TreeNode) {
      const options: DragSourceOptions = {
        ...this.treeDragging().options,
        ghostCls: 'v-tree-panel-dd',
        getTargetEl: () => this.createGhost(node),
      }
      return {
        draggingId: this.dragHooks.draggingId ?? this.draggingId,
        payload: { componentName: 'TreePanel' },
        dragProps: deepMerge(options, this.getDraggingProps(node)),
        getDragZone: this.getInnerDragZone,
        // The tree's own scroll area is only known once it is on the page.
        autoScrollElement: !this.showScrollbar,
      }
    },
    createGhost(node: TreeNode): HTMLElement {
      const { prefixCls } = this
      const ghost = document.createElement('div')
      ghost.className = prefixCls
      const content = ghost.appendChild(document.createElement('div'))
      content.className = `${prefixCls}-node-content-wrapper`
      const row = this.getNodeEl(this.fields.idOf(node))
      const shown = row ? row.querySelectorAll(`.v-tree-panel-icon, .${prefixCls}-title`) : []
      content.append(...[...shown].map(element => element.cloneNode(true)))
      return ghost
    },

    renderBranch(content: BranchContent): VNode {
      return <TreeBranch {...content} />
    },
    rootListAttributes() {
      const { prefixCls, horizontalScroll, isModule, currentDragging } = this
      return {
        role: 'tree',
        tabindex: 0,
        class: [
          prefixCls,
          {
            'horizontal-scroll': horizontalScroll,
            'v-module': isModule,
            dragging: currentDragging,
          },
        ],
        'aria-activedescendant': this.currentSelectedId,
        onKeydown: this.handleKeydown,
      }
    },
  },
  render() {
    const { prefixCls, horizontalScroll } = this
    // A new record, since what the slots draw may have changed; without any, nothing has.
    const slots = Object.keys(this.$slots).length > 0 ? { ...this.$slots } : noSlots
    const tree = () => <TreeBranch nodes={this.nodes} branchId={partId(this)} slots={slots} />
    if (!this.showScrollbar) return tree()
    const classes = [`${prefixCls}-scrollbar`, { 'horizontal-scroll': horizontalScroll }]
    return (
      <Scrollbar ref="scrollbar" class={classes}>
        {{ default: tree }}
      </Scrollbar>
    )
  },
})
