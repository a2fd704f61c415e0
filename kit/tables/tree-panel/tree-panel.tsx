import { type Component, defineComponent, type PropType, type Slots, type VNode } from 'vue'
import { partId } from '#kit/core/directives/orli-id.ts'
import { arrowStep } from '#kit/core/dom/arrow-step.ts'
import { isDownArrow, isSpace, isUpArrow } from '#kit/core/dom/keys.ts'
import { isTyping } from '#kit/core/dom/typing.ts'
import { eventNames } from '#kit/core/events/event-names.ts'
import { $emit } from '#kit/core/events/registry.ts'
import { provide } from '#kit/core/provide.ts'
import { Scrollbar } from '#kit/core/scrollbar/scrollbar.tsx'
import { draggableNodes } from './draggable-nodes.ts'
import { TreeBranch } from './tree-branch.tsx'
import { spreadCheck } from './tree-checks.ts'
import type { BranchContent } from './tree-host.ts'
import type { TreeNode } from './tree-node.ts'
import '#kit/core/theme.css'
import './tree-panel.css'

const noSlots: Slots = {}

/** A tree of the owner's records: opened, selected, checked and moved by mouse, finger and key */
export const TreePanel = defineComponent({
  name: 'TreePanel',
  mixins: [draggableNodes, provide('tree-panel')],
  props: {
    horizontalScroll: Boolean,
    /** The look of a module list, without arrows */
    isModule: Boolean,
    getListItemTag: { type: Function as PropType<() => string | Component>, default: () => 'li' },
  },
  emits: eventNames('checked'),
  methods: {
    automationKey(node: TreeNode): string {
      const name = this.fields.idOf(node) || this.fields.titleOf(node)
      return name.replace(/\s/g, '').toLowerCase()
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
      // The owner may have selected a disabled node, whose box can't be clicked either.
      else if (this.checkbox && !this.nodesMap.get(id)?.disabled) this.setCheckedByNodeId(id)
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
