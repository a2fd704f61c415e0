import { defineComponent, nextTick } from 'vue'
import { scrollTo } from '#kit/core/dom/scrolling.ts'
import { $emit } from '#kit/core/events/registry.ts'
import type { TreeNode } from './tree-node.ts'
import { treeOpening } from './tree-opening.ts'

/** The node that is selected, by a click, by key or by the owner. */
export const treeSelection = defineComponent({
  mixins: [treeOpening],
  props: {
    selectedId: String,
    /** A click that selects a node opens it, or shuts it if it is open. */
    expandOnSelect: Boolean,
  },
  data() {
    return { currentSelectedId: this.selectedId }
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
  },
  watch: {
    selectedId: 'followSelectedId',
  },
  async mounted() {
    if (this.selectedId) await this.showFirstSelection(this.selectedId)
  },
  methods: {
    getSelectedNodes(list?: readonly TreeNode[]): TreeNode[] {
      const { names } = this.fields
      const { currentSelectedId: id = '' } = this
      const selected = list ? this.getNodes(list, { [names.id]: id })[0] : this.nodesMap.get(id)
      return selected ? [{ ...selected }] : []
    },
    scrollToNode(element: Element, smooth = true): void {
      scrollTo(element, { scrollMode: 'if-needed', behavior: smooth ? 'smooth' : 'auto' })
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
  },
})
