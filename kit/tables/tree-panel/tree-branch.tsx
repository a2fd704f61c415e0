import { defineComponent, h, markRaw, type PropType, toRaw, vShow, withDirectives } from 'vue'
import { sanitizeMarkup } from '#common/sanitize-markup.ts'
import { Checkbox } from '#kit/controls/choice/checkbox.tsx'
import { SlideUpDownTransition } from '#kit/controls/expand/slide-up-down-transition.tsx'
import { consoleWarn } from '#kit/core/console.ts'
import { Icon } from '#kit/core/icon/icon.tsx'
import { registerIcon } from '#kit/core/icon/icon-manager.ts'
import { vIconTreeArrowDown, vIconTreeArrowRight } from '#kit/core/icon/icon-registry.ts'
import { inject, type Provided } from '#kit/core/provide.ts'
import { withWrap } from '#kit/core/render/with-wrap.ts'
import { Scrollbar } from '#kit/core/scrollbar/scrollbar.tsx'
import { tooltip } from '#kit/core/tooltip/tooltip.ts'
import type { TooltipValue } from '#kit/core/tooltip/tooltip-options.ts'
import { SpinIcon } from '#kit/services/spin/spin-icon.tsx'
import { DragTarget } from '../drag/drag-target.tsx'
import type { TreeHost } from './tree-host.ts'
import type { TreeNode } from './tree-node.ts'

registerIcon('tree-panel-arrow-right', vIconTreeArrowRight)
registerIcon('tree-panel-arrow-down', vIconTreeArrowDown)

const WithScrollbar = withWrap(Scrollbar)
const WithDragging = withWrap(DragTarget)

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
    branchId: { type: String, default: '' },
  },
  data: () => ({
    /** Whose branch has been open: it is built then, and stays. */
    openedNodes: markRaw(new WeakSet<TreeNode>()),
  }),
  computed: {
    root(): TreeHost {
      const tree = this['tree-panel']
      if (!tree) throw new Error('A branch stands in a tree panel.')
      return tree.instance
    },
  },
  mounted() {
    this.root.addBranch(this.parent, this)
  },
  beforeUnmount() {
    this.root.removeBranch(this.parent)
  },
  methods: {
    getRootTree(): TreeHost {
      return this.root
    },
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
    async fetchChildByPath(index: number, force = false): Promise<void> {
      const node = this.nodes[index]
      if (node) await this.root.fetchChild(node, force)
    },

    partName(part: string, node: TreeNode): string {
      return `${this.branchId}-${part && `${part}-`}${this.root.automationKey(node)}`
    },
    renderArrow(node: TreeNode, index: number) {
      if (node._loading) return <SpinIcon class={`${this.root.prefixCls}-spin-icon`} />
      const isHidden = !this.root.canOpen(node)
      const toggle = (event: MouseEvent) => {
        event.stopPropagation()
        void this.toggleExpand(index)
      }
      return (
        <Icon
          class={['tree-panel-arrow v-tree-panel-arrow', { hided: isHidden }]}
          name={node.expanded ? 'tree-panel-arrow-down' : 'tree-panel-arrow-right'}
          svgIconSet="set01"
          {...{ 'orli-id': this.partName('arrow', node), onClick: toggle }}
        />
      )
    },
    renderCheckbox(node: TreeNode) {
      const change = (checked: boolean) => this.root.checkByClick(node, checked)
      return (
        <Checkbox
          id={`${node.id ?? ''}`}
          modelValue={Boolean(node.checked)}
          indeterminate={Boolean(node._indeterminate)}
          disabled={Boolean(node.disabled)}
          stopPropagation
          activeFormItem={false}
          orliId={this.partName('checkbox', node)}
          {...{ 'onUpdate:modelValue': change }}
        />
      )
    },
    renderIcon({ icon, iconCls }: TreeNode) {
      if (!icon && !iconCls) return undefined
      const settings = typeof icon === 'object' && icon !== null ? icon : { name: icon as string }
      return <Icon class={['v-tree-panel-icon', iconCls]} {...settings} />
    },
    renderTitle(node: TreeNode) {
      const title = this.root.fields.titleOf(node)
      const { tip, useHtml } = node
      const options: TooltipValue =
        typeof tip === 'object' && tip !== null
          ? tip
          : { content: String(tip || title), overflowOnly: true }
      const content = useHtml ? { innerHTML: sanitizeMarkup(title) } : { textContent: title }
      const attributes = { id: `${node.id ?? ''}-text`, class: `${this.root.prefixCls}-title` }
      return withDirectives(<span {...attributes} {...content} />, [[tooltip, options]])
    },
    renderRowContent(node: TreeNode, index: number) {
      const { prefixCls, isModule, checkbox, $slots } = this.root
      const slot = (name: unknown) => (name ? $slots[`tree-node-${name}`] : undefined)
      const own = slot(node.slot)
      if (own) return own({ item: node })
      const [suffix, action] = [slot(node.suffixSlot), slot(node.actionSlot)]
      return [
        <span
          class={`${prefixCls}-indent ${prefixCls}-indent-${this.indentLevel}`}
          style={{ '--indent': this.indentLevel }}
        />,
        !isModule && this.renderArrow(node, index),
        checkbox && this.renderCheckbox(node),
        this.renderIcon(node),
        <span class={`${prefixCls}-node-content-wrapper`}>
          {this.renderTitle(node)}
          {suffix && <span class="suffix-slot">{suffix({ item: node })}</span>}
          {action && <span class="action-slot">{action({ item: node })}</span>}
        </span>,
      ]
    },
    renderRow(node: TreeNode, index: number) {
      const { root } = this
      const { prefixCls, fields } = root
      const classes = {
        [`${prefixCls}-dragging-inner`]: node._draggingTo === 'inner',
        [`${prefixCls}-dragging`]: node._dragging,
        [`${prefixCls}-node-selected`]: fields.idOf(node) === root.currentSelectedId,
        [`${prefixCls}-disabled`]: node.disabled,
      }
      const row = () => (
        // biome-ignore lint/a11y/noStaticElementInteractions lint/a11y/useKeyWithClickEvents: the tree has the focus and answers to the keys.
        <div
          class={[`${prefixCls}-node-wrapper`, classes, node.cls]}
          {...{ 'node-id': fields.idOf(node) }}
          onClick={() => this.setSelect(index)}
          onDblclick={() => void this.toggleExpand(index)}
        >
          {this.renderRowContent(node, index)}
        </div>
      )
      const dragging = root.isDraggable ? root.draggingProps(node) : {}
      return (
        <WithDragging wrap={root.isDraggable} {...dragging}>
          {{ default: () => [row()] }}
        </WithDragging>
      )
    },
    renderIndicator(node: TreeNode, side: 'top' | 'bottom') {
      if (node._draggingTo !== side || !node._showIndicator) return undefined
      return <div class={`${side}-indicator dragging-indicator`} />
    },
    renderChildren(node: TreeNode) {
      const { root } = this
      if (node.expanded) this.openedNodes.add(toRaw(node))
      if (node.isLeaf || !this.openedNodes.has(toRaw(node))) return undefined
      const id = `${this.branchId}-${root.fields.idOf(node)}-subtree`
      const branch = () => [root.renderBranch(node, this.indentLevel + 1, id)]
      return withDirectives(
        <div>
          <WithScrollbar wrap={Boolean(node.showScrollbar)}>{{ default: branch }}</WithScrollbar>
        </div>,
        [[vShow, Boolean(node.expanded)]],
      )
    },
    renderNode(node: TreeNode, index: number) {
      const { root } = this
      const { prefixCls, fields } = root
      const id = fields.idOf(node)
      if (!id) consoleWarn(`${fields.names.id} property of item is required`, this)
      const tag = root.getListItemTag()
      const slide = {
        'orli-id': this.partName('slide-up-down', node),
        onAfterEnter: () => root.endSlide(node),
        onAfterLeave: () => root.endSlide(node),
      }
      const item = {
        key: id || index,
        id,
        class: [`${prefixCls}-node`, fields.customClassOf(node)],
        role: 'treeitem',
        'node-id': id,
        'aria-expanded': String(Boolean(node.expanded)),
        'aria-selected': id === root.currentSelectedId,
        'orli-id': this.partName('', node),
        // A component in place of the element takes what it shows.
        ...(typeof tag === 'string' ? {} : { item: node, index }),
      }
      const content = () => [
        this.renderIndicator(node, 'top'),
        this.renderRow(node, index),
        this.renderIndicator(node, 'bottom'),
        !node.isLeaf && (
          <SlideUpDownTransition {...slide}>
            {{ default: () => [this.renderChildren(node)].filter(Boolean) }}
          </SlideUpDownTransition>
        ),
        root.$slots.extranode?.({ data: node }),
      ]
      return typeof tag === 'string' ? h(tag, item, content()) : h(tag, item, { default: content })
    },
  },
  render() {
    const { root, parent } = this
    const { prefixCls, isModule } = root
    const list = parent
      ? {
          role: 'group',
          class: [`${prefixCls}-child-tree`, { 'v-module-child-tree': isModule }],
          'orli-id': this.branchId,
        }
      : root.rootListAttributes()
    return <ul {...list}>{this.nodes.map(this.renderNode)}</ul>
  },
})
