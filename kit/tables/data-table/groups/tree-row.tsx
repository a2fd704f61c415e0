/*
 * Draws one record of a tree as a small table with a single row and, below it, a sliding box with
 * a `TreeRow` for each child, one level deeper. Each row keeps its own open state, which the arrow
 * in its first cell toggles. Children are rendered even while the box is closed, so mounting the
 * root mounts the whole tree.
 */
import { defineComponent, type PropType, type VNode, type VNodeChild } from 'vue'
import { iconAsButton } from '#kit/controls/icon-as-button.ts'
import { freshElementId } from '#kit/core/fresh-id.ts'
import { memberOf, type TableColumn } from '../table-types.ts'
import { SlideUpDown } from './slide-up-down.tsx'
import './tree-row.css'

interface TreeRecord {
  readonly leaf?: boolean
  readonly expanded?: boolean
  readonly children?: readonly TreeRecord[]
}

/** A row with rows of its own below it. The table only hands it on to apps, which know it as "TreeNode". */
export const TreeRow = defineComponent({
  name: 'TreeNode',
  props: {
    node: { type: Object as PropType<TreeRecord>, required: true },
    columns: { type: Array as PropType<readonly TableColumn[]>, required: true },
    /** Among its siblings */
    index: { type: Number, required: true },
    /** How deep it is in the tree */
    level: { type: Number, required: true },
    /** Of this row alone: those below it go by their own `expanded`. */
    defaultExpand: Boolean,
  },
  // Both sources only give the first state; later changes of `defaultExpand` or `node.expanded`
  // don't open or shut a mounted row.
  data() {
    return {
      currentExpand: this.defaultExpand || Boolean(this.node.expanded),
      cellId: freshElementId(),
    }
  },
  computed: {
    // `leaf` outweighs any children, and an empty list of children still counts as expandable.
    isExpandable(): boolean {
      return !this.node.leaf && this.node.children !== undefined
    },
  },
  methods: {
    toggle(): void {
      if (this.isExpandable) this.currentExpand = !this.currentExpand
    },
    renderIndent(): VNode[] {
      const { level, isExpandable, currentExpand } = this
      const state = currentExpand ? 'expand' : 'collapse'
      // A row that can't expand gets the element too, but without handler, label or the "show"
      // class.
      const expander = {
        class: ['cell-expandable', state, { show: isExpandable }],
        ...(isExpandable && {
          ...iconAsButton('', this.toggle),
          // Screen readers tell it from other arrows by what the cell shows, which may be any element.
          'aria-labelledby': this.cellId,
          'aria-expanded': currentExpand,
        }),
      }
      return [
        <span class={`cell-indent-${level}`} style={{ '--level': level }} />,
        <i {...expander} />,
      ]
    },
    // A column's `fn` goes before its field, and a missing member shows as empty text while 0 and
    // false are shown. A `td` slot replaces the whole content, in the first cell also the indent,
    // the arrow and the id that names the arrow.
    renderCell(column: TableColumn, position: number): VNode {
      const { node, index, $slots } = this
      const content: VNodeChild = column.fn
        ? column.fn(node, this)
        : String(memberOf(node, column.field) ?? '')
      return (
        <td key={position}>
          {$slots.td?.({ content, column, index, cindex: position, node }) ?? (
            <div class="cell-content" id={position === 0 ? this.cellId : undefined}>
              {position === 0 ? this.renderIndent() : undefined}
              {content}
            </div>
          )}
        </td>
      )
    },
    // The slots are passed on, so a `td` slot applies at every depth. `index` starts at 0 again
    // below each parent.
    renderChildren(): VNode[] {
      const { node, columns, level, $slots } = this
      return (node.children ?? []).map((child, index) => (
        <TreeRow key={index} {...{ node: child, columns, index, level: level + 1 }}>
          {{ ...$slots }}
        </TreeRow>
      ))
    },
  },
  render(): VNode {
    const { columns, currentExpand, isExpandable } = this
    const children = () =>
      isExpandable ? <div class="tree-child">{this.renderChildren()}</div> : []
    return (
      <div class="v-table-tree-node-ct">
        <table class="v-table-tree-node-table">
          <tbody>
            <tr>{columns.map(this.renderCell)}</tr>
          </tbody>
        </table>
        <SlideUpDown expand={currentExpand && isExpandable}>{{ default: children }}</SlideUpDown>
      </div>
    )
  },
})
