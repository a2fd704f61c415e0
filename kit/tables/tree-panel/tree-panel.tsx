import {
  type Component,
  defineComponent,
  markRaw,
  nextTick,
  type PropType,
  type Slots,
  type VNode,
} from 'vue'
import { getAppProperties } from '#kit/core/app-properties.ts'
import { deepMerge } from '#kit/core/deep-merge.ts'
import { partId } from '#kit/core/directives/orli-id.ts'
import { arrowStep } from '#kit/core/dom/arrow-step.ts'
import { isDownArrow, isSpace, isUpArrow } from '#kit/core/dom/keys.ts'
import { scrollTo } from '#kit/core/dom/scrolling.ts'
import { isTyping } from '#kit/core/dom/typing.ts'
import { eventNames } from '#kit/core/events/event-names.ts'
import { $emit } from '#kit/core/events/registry.ts'
import { uuid } from '#kit/core/fresh-id.ts'
import { provide } from '#kit/core/provide.ts'
import { Scrollbar } from '#kit/core/scrollbar/scrollbar.tsx'
import type { DragSourceOptions } from '../drag/drag-drop-target.ts'
import { DragZone } from '../drag/drag-zone.ts'
import { TreeBranch } from './tree-branch.tsx'
import { spreadCheck } from './tree-checks.ts'
import { type Landing, TreeDragging, type TreeDragHooks } from './tree-dragging.ts'
import type { BranchContent } from './tree-host.ts'
import type { TreeNode } from './tree-node.ts'
import { treeOpening } from './tree-opening.ts'
import '#kit/core/theme.css'
import './tree-panel.css'

const noSlots: Slots = {}

/** A tree of the owner's records: opened, selected, checked and moved by mouse, finger and key */
export const TreePanel = defineComponent({
  name: 'TreePanel',
  mixins: [treeOpening, provide('tree-panel')],
  props: {
    selectedId: String,
    /** A click that selects a node opens it, or shuts it if it is open. */
    expandOnSelect: Boolean,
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
    /** Refuses a landing with false: this one while the node is held there, the next one when it is dropped. */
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
  emits: eventNames('checked', 'update:data', 'drop'),
  data() {
    return {
      currentSelectedId: this.selectedId,
      currentDragging: this.dragging,
      draggingId: `dragging-${uuid()}`,
      /** Made when a node is dragged first */
      dragTools: markRaw({
        zone: undefined as DragZone | undefined,
        dragging: undefined as TreeDragging | undefined,
      }),
    }
  },
  computed: {
    /** Those that the arrow keys reach: they show, and can be selected. */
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
    dragging(dragging: boolean) {
      this.currentDragging = dragging
    },
    selectedId: 'followSelectedId',
  },
  async mounted() {
    if (this.selectedId) await this.showFirstSelection(this.selectedId)
  },
  beforeUnmount() {
    const { zone } = this.dragTools
    if (zone) getAppProperties(this).$ddm?.destroyDragZone(zone)
  },
  methods: {
    getNodeEl(id: string): HTMLElement | false {
      const root: HTMLElement = this.$el
      const row = `.${this.prefixCls}-node-wrapper[node-id="${CSS.escape(id)}"]`
      return root.querySelector<HTMLElement>(row) ?? false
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

    /** Scrolls only inside the tree: a page that has just opened must not jump to it. */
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
    /** For the arrow keys. Unlike a click, this tells the owner of the selected nodes alone. */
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
    /** Opens the way to the node, then acts as a click on it. Gives the node's row; false where there is no such node. */
    async selectNode(id: string, force = false, scroll = false): Promise<HTMLElement | false> {
      const node = await this.openAncestors(id, { force, wait: scroll })
      if (!node) return false
      this.clickNode(node)
      const row = this.getNodeEl(id)
      if (row && scroll) setTimeout(() => this.scrollToNode(row), 0)
      return row
    },

    checkByClick(node: TreeNode, checked = true): void {
      node.checked = checked
      node._indeterminate = false
      const path = this.getNodePath(this.nodes, this.fields.idOf(node))
      $emit(this, 'checked', { path, checked, _indeterminate: false, node })
      spreadCheck(node, this.fields)
    },
    /** Checks the node, or unchecks it if it is fully checked. */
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
      if (this.dragTools.zone) return this.dragTools.zone
      const zone = new DragZone(this.$el, { draggingId }, payload)
      getAppProperties(this).$ddm?.registerDragZone(zone)
      this.dragTools.zone = zone
      return zone
    },
    treeDragging(): TreeDragging {
      this.dragTools.dragging ??= new TreeDragging(() => ({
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
      return this.dragTools.dragging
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
        // The tree's own scroll area isn't known yet: the first step of a drag sets it.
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
    // A new object has all items drawn again, as the slots may give something else now.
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
