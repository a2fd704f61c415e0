/*
 * Draws one node of the tree: the indicators of a landing, the row, and the branch of its
 * children. It keeps hardly any state: the look comes from the node's fields, and clicks, checks
 * and opening go to the panel, here `root`, which changes those fields. `renderChildren` asks the
 * panel's `renderBranch` for the next level, so the tree grows by items and branches in turn.
 * However a slide ends, `root.endSlide` must be told, since someone may be waiting for it.
 */
import {
  defineComponent,
  h,
  markRaw,
  type PropType,
  type Slot,
  type Slots,
  vShow,
  withDirectives,
} from 'vue'
import { Checkbox } from '#kit/controls/choice/checkbox.tsx'
import { SlideUpDownTransition } from '#kit/controls/expand/slide-up-down-transition.tsx'
import { consoleWarn } from '#kit/core/console.ts'
import { html2Text } from '#kit/core/dom/markup.ts'
import { Icon } from '#kit/core/icon/icon.tsx'
import { registerIcon } from '#kit/core/icon/icon-manager.ts'
import { vIconTreeArrowDown, vIconTreeArrowRight } from '#kit/core/icon/icon-registry.ts'
import { inject, type Provided } from '#kit/core/provide.ts'
import { withWrap } from '#kit/core/render/with-wrap.ts'
import { Scrollbar } from '#kit/core/scrollbar/scrollbar.tsx'
import { sanitizeMarkup } from '#kit/core/text/sanitize-markup.ts'
import { tooltip } from '#kit/core/tooltip/tooltip.ts'
import type { TooltipValue } from '#kit/core/tooltip/tooltip-options.ts'
import { SpinIcon } from '#kit/services/spin/spin-icon.tsx'
import { DragTarget } from '../drag/drag-target.tsx'
import { type TreeHost, treeAround } from './tree-host.ts'
import type { TreeNode } from './tree-node.ts'

// Runs on import, so the icons are known before an item is drawn. `renderArrow` asks for them by
// these names.
registerIcon('tree-panel-arrow-right', vIconTreeArrowRight)
registerIcon('tree-panel-arrow-down', vIconTreeArrowDown)

/**
 * Made once, outside of rendering: Vue would take a component made anew each time for another one,
 * and rebuild all that is in it.
 */
const WithScrollbar = withWrap(Scrollbar)
const WithDragging = withWrap(DragTarget)

/** A node with its row and, once it has been open, its branch. It alone is drawn anew when it changes. */
export const TreeItem = defineComponent({
  name: 'TreeItem',
  mixins: [inject<'tree-panel', Provided<TreeHost>>('tree-panel')],
  props: {
    node: { type: Object as PropType<TreeNode>, required: true },
    /** Among its siblings */
    index: { type: Number, required: true },
    indentLevel: { type: Number, required: true },
    /** What automation knows the branch around it as; nothing in an app without automation */
    branchId: String,
    /** The panel's */
    slots: { type: Object as PropType<Slots>, required: true },
  },
  // Rendering writes `isBuilt`: were it reactive, that would ask for another rendering.
  data: () => ({ branch: markRaw({ isBuilt: false }) }),
  computed: {
    // Throws if the item stands outside of a tree panel.
    root(): TreeHost {
      return treeAround(this)
    },
    isSelected(): boolean {
      return this.root.fields.idOf(this.node) === this.root.currentSelectedId
    },
    /**
     * The id of the checkbox; the title has it with "-text" at the end. The item has mostly the same id
     * as the checkbox. Apps rely on both, and `getElementById` finds the item, which comes first.
     */
    elementId(): string {
      // The node's own `id` wins over the field that the tree uses as id. With ids in `key`, a
      // node `{ id: 'a', key: 'k1' }` gives "a" to the checkbox and "a-text" to the title, while
      // the item itself has "k1".
      return String(this.node.id ?? this.root.fields.idOf(this.node))
    },
    /** Its name for screen readers, who would otherwise take the text of the whole branch for it */
    plainTitle(): string | undefined {
      // An empty title gives undefined, so that the label is left out and not set to nothing.
      const title = this.root.fields.titleOf(this.node)
      return (this.node.useHtml ? html2Text(title) : title) || undefined
    },
  },
  watch: {
    /** Nodes without ids are keyed by their index, so another one may take over this item. */
    node(_node: TreeNode, old: TreeNode) {
      // From now on the slide reports its end for the new node, so those who wait for the old one
      // are released here.
      this.root.endSlide(old)
    },
  },
  beforeUnmount() {
    // A slide whose branch is removed never reports its end.
    this.root.endSlide(this.node)
  },
  methods: {
    // In the branch "tree", a node with the key "2" has the arrow "tree-arrow-2". An empty part
    // names the item itself: "tree-2".
    partName(part: string): string | undefined {
      if (this.branchId === undefined) return undefined
      return `${this.branchId}-${part && `${part}-`}${this.root.automationKey(this.node)}`
    },
    // Serves the arrow's click and the row's double click. Nobody waits here for the children to
    // load or the branch to slide.
    toggle(): void {
      void this.root.setNodeExpanded(this.node, !this.node.expanded)
    },
    renderArrow() {
      const { node } = this
      if (node._loading) return <SpinIcon class={`${this.root.prefixCls}-spin-icon`} />
      const isHidden = !this.root.canOpen(node)
      // A click on the arrow must not reach the row, which would take it for a click on the node.
      // Nor may a double click: its two clicks have toggled the node twice already, and the row
      // would toggle it a third time.
      const stop = (event: MouseEvent) => event.stopPropagation()
      const toggle = (event: MouseEvent) => {
        stop(event)
        this.toggle()
      }
      return (
        <Icon
          class={['tree-panel-arrow v-tree-panel-arrow', { hided: isHidden }]}
          name={node.expanded ? 'tree-panel-arrow-down' : 'tree-panel-arrow-right'}
          svgIconSet="set01"
          {...{ 'orli-id': this.partName('arrow'), onClick: toggle, onDblclick: stop }}
        />
      )
    },
    // The checkbox shows the state of the node and keeps none of its own. `checkByClick` gets the
    // wish, and what it writes onto the node is drawn next.
    renderCheckbox() {
      const { node } = this
      const change = (checked: boolean) => this.root.checkByClick(node, checked)
      return (
        <Checkbox
          id={this.elementId}
          ariaLabel={this.plainTitle}
          modelValue={Boolean(node.checked)}
          indeterminate={Boolean(node._indeterminate)}
          disabled={Boolean(node.disabled)}
          stopPropagation
          activeFormItem={false}
          orliId={this.partName('checkbox')}
          {...{ 'onUpdate:modelValue': change }}
        />
      )
    },
    renderIcon() {
      const { icon, iconCls } = this.node
      if (!icon && !iconCls) return undefined
      // An object holds props for the icon, a text is its name: "folder" becomes `{ name: 'folder'
      // }`. An icon of null gets this far if there is an `iconCls`, hence the empty object.
      const settings = typeof icon === 'object' ? (icon ?? {}) : { name: icon }
      return <Icon class={['v-tree-panel-icon', iconCls]} {...settings} />
    },
    renderTitle() {
      const { node } = this
      const title = this.root.fields.titleOf(node)
      const { tip, useHtml } = node
      // An object is used as it is. Otherwise the tooltip shows the tip, or the title if that is
      // missing or empty, and only where the text is cut off.
      const options: TooltipValue =
        typeof tip === 'object' && tip !== null
          ? tip
          : { content: String(tip || title), overflowOnly: true }
      // Without `useHtml`, a title such as "<b>" shows just as it is written. With it, the title
      // is markup and must go through `sanitizeMarkup` before it becomes `innerHTML`.
      const content = useHtml ? { innerHTML: sanitizeMarkup(title) } : { textContent: title }
      const attributes = { id: `${this.elementId}-text`, class: `${this.root.prefixCls}-title` }
      return withDirectives(<span {...attributes} {...content} />, [[tooltip, options]])
    },
    // The name "status" on a node stands for the panel's slot "tree-node-status". Without a name,
    // or without such a slot, there is none.
    slotOf(name: string | undefined): Slot | undefined {
      return name ? this.slots[`tree-node-${name}`] : undefined
    },
    renderRowContent() {
      const { node } = this
      const { prefixCls, isModule, checkbox } = this.root
      // The node's own slot replaces the whole content of the row, also the indent, the arrow and
      // the checkbox.
      const own = this.slotOf(node.slot)
      if (own) return own({ item: node })
      const [suffix, action] = [this.slotOf(node.suffixSlot), this.slotOf(node.actionSlot)]
      return [
        <span
          class={`${prefixCls}-indent ${prefixCls}-indent-${this.indentLevel}`}
          style={{ '--indent': this.indentLevel }}
        />,
        !isModule && this.renderArrow(),
        checkbox && this.renderCheckbox(),
        this.renderIcon(),
        <span class={`${prefixCls}-node-content-wrapper`}>
          {this.renderTitle()}
          {suffix && <span class="suffix-slot">{suffix({ item: node })}</span>}
          {action && <span class="action-slot">{action({ item: node })}</span>}
        </span>,
      ]
    },
    renderRow() {
      const { root, node } = this
      const { prefixCls, fields } = root
      const classes = {
        [`${prefixCls}-dragging-inner`]: node._draggingTo === 'inner',
        [`${prefixCls}-dragging`]: node._dragging,
        [`${prefixCls}-node-selected`]: this.isSelected,
        [`${prefixCls}-disabled`]: node.disabled,
      }
      // `getNodeEl` finds the row by this class and `node-id`, for instance to copy it for the
      // ghost.
      const row = () => (
        // biome-ignore lint/a11y/noStaticElementInteractions lint/a11y/useKeyWithClickEvents: the tree has the focus and answers to the keys.
        <div
          class={[`${prefixCls}-node-wrapper`, classes, node.cls]}
          {...{ 'node-id': fields.idOf(node) }}
          onClick={() => root.clickNode(node)}
          onDblclick={this.toggle}
        >
          {this.renderRowContent()}
        </div>
      )
      // Asked only of a tree that can be dragged in, since `draggingProps` makes the tools for it.
      const dragging = root.isDraggable ? root.draggingProps(node) : {}
      return (
        <WithDragging wrap={root.isDraggable} {...dragging}>
          {{ default: () => [row()] }}
        </WithDragging>
      )
    },
    // `_draggingTo` alone isn't enough: `_showIndicator` goes off for a moment at each new
    // landing, which takes the element out and lets its animation start anew. A landing inside the
    // node shows as a class of the row instead.
    renderIndicator(side: 'top' | 'bottom') {
      const { node } = this
      if (node._draggingTo !== side || !node._showIndicator) return undefined
      return <div class={`${side}-indicator dragging-indicator`} />
    },
    // A branch is first built when its node opens, so closed parts of a large tree cost nothing.
    // After that it stays and is only hidden, which keeps the state of the items below. `isBuilt`
    // must be set before it is checked, or the first opening would draw nothing.
    renderChildren() {
      const { root, node } = this
      if (node.expanded) this.branch.isBuilt = true
      if (node.isLeaf || !this.branch.isBuilt) return undefined
      const { branchId } = this
      // Below the branch "tree", the children of node "7" form the branch "tree-7-subtree".
      const id = branchId === undefined ? branchId : `${branchId}-${root.fields.idOf(node)}-subtree`
      const children = {
        nodes: root.fields.childrenOf(node),
        parent: node,
        indentLevel: this.indentLevel + 1,
        branchId: id,
        slots: this.slots,
      }
      const branch = () => [root.renderBranch(children)]
      return withDirectives(
        <div>
          <WithScrollbar wrap={Boolean(node.showScrollbar)}>{{ default: branch }}</WithScrollbar>
        </div>,
        [[vShow, Boolean(node.expanded)]],
      )
    },
  },
  render() {
    const { root, node, index, slots } = this
    const { prefixCls, fields } = root
    const id = fields.idOf(node)
    // The node is drawn all the same, and `TreeBranch` keys it by its index.
    if (!id) consoleWarn(`${fields.names.id} property of item is required`, this)
    const tag = root.getListItemTag()
    const slide = {
      'orli-id': this.partName('slide-up-down'),
      // The branch is hidden and shown, not taken out.
      persisted: true,
      // Both ends are reported, since one can wait for the opening as well as for the shutting.
      onAfterEnter: () => root.endSlide(node),
      onAfterLeave: () => root.endSlide(node),
    }
    // `TreeDragging` looks for the item under the pointer by the class "-node" after the prefix,
    // and reads its `node-id` to find the node.
    const item = {
      id,
      class: [`${prefixCls}-node`, fields.customClassOf(node)],
      role: 'treeitem',
      'node-id': id,
      'aria-expanded': String(Boolean(node.expanded)),
      'aria-selected': this.isSelected,
      'aria-label': this.plainTitle,
      'orli-id': this.partName(''),
      // A component in place of the element takes what it shows.
      ...(typeof tag === 'string' ? {} : { item: node, index }),
    }
    const content = () => [
      this.renderIndicator('top'),
      this.renderRow(),
      this.renderIndicator('bottom'),
      !node.isLeaf && (
        <SlideUpDownTransition {...slide}>
          {{ default: () => [this.renderChildren()].filter(Boolean) }}
        </SlideUpDownTransition>
      ),
      slots.extranode?.({ data: node }),
    ]
    // An element takes its children at once. A component gets the function as its default slot and
    // calls it in its own rendering.
    return typeof tag === 'string' ? h(tag, item, content()) : h(tag, item, { default: content })
  },
})
