/*
 * Renders a titled board whose content folds and whose height can be dragged. `expand` and
 * `currentHeight` are the board's own state: they start from `defaultExpand` and `height`, and a
 * later change of those properties overwrites what the person did. The height goes down to
 * `InfoBoardDraggable` and comes back through `resize-end`; the board emits neither folding nor
 * resizing to its owner.
 */
import { defineComponent, withDirectives } from 'vue'
import { SlideUpDownTransition } from '#kit/controls/expand/slide-up-down-transition.tsx'
import { iconAsButton } from '#kit/controls/icon-as-button.ts'
import { orliId } from '#kit/core/directives/orli-id.ts'
import { uuid } from '#kit/core/fresh-id.ts'
import { Icon } from '#kit/core/icon/icon.tsx'
import { registerIcon } from '#kit/core/icon/icon-manager.ts'
import { vIconChevronDown, vIconChevronUp } from '#kit/core/icon/icon-registry.ts'
import { provide } from '#kit/core/provide.ts'
import { Scrollbar } from '#kit/core/scrollbar/scrollbar.tsx'
import { InfoBoardDraggable } from './info-board-draggable.tsx'
import '#kit/core/theme.css'
import './info-board.css'

// Runs at import, before `render` picks one of the two names by `expand`.
registerIcon('info-board-up', vIconChevronUp)
registerIcon('info-board-down', vIconChevronDown)

/** px of the content alone, without the title */
const heightProp = (height: number) => ({ type: [Number, String], default: height })

/** A board at the foot of a panel that folds, and grows when its upper edge is dragged up. */
export const InfoBoard = defineComponent({
  name: 'InfoBoard',
  mixins: [provide('info-board')],
  props: {
    title: { type: String, default: 'title' },
    defaultExpand: Boolean,
    height: heightProp(216),
    /** Dragging keeps the height between these two. */
    minHeight: heightProp(42),
    maxHeight: heightProp(1000),
    isEmpty: Boolean,
  },
  // Properties may come as strings, so '216' becomes 216 here. It has to be a bare number: '216px'
  // would give NaN.
  data() {
    return {
      expand: this.defaultExpand,
      currentHeight: Number(this.height),
      titleId: `info-board-${uuid()}`,
    }
  },
  watch: {
    defaultExpand(expand: boolean) {
      this.expand = expand
    },
    // Replaces a dragged height too, but only when the property really changes; passing the same
    // value again leaves the drag's result.
    height(height: number | string) {
      this.currentHeight = Number(height)
    },
  },
  methods: {
    // The height is set on the inner element alone, so the title comes on top of it. An empty
    // board shows the slot `empty` without a scrollbar.
    renderContent() {
      const { $slots } = this
      // The spelling is kept: apps know this text.
      const content = () => $slots.default?.() ?? ' defualt content '
      return (
        <div key="content" class="board-content">
          <div style={{ height: `${this.currentHeight}px` }}>
            {this.isEmpty ? (
              <div class="empty">{$slots.empty?.()}</div>
            ) : (
              <Scrollbar>{{ default: content }}</Scrollbar>
            )}
          </div>
        </div>
      )
    },
  },
  render() {
    const { expand, title } = this
    const toggle = () => {
      this.expand = !this.expand
    }
    // Stored here, the result is also the start of the next drag: after 216 has become 266, growth
    // counts from 266.
    const resize = ({ newHeight }: { readonly newHeight: number }) => {
      this.currentHeight = newHeight
    }
    // Only an open board can be dragged, as `enable` follows `expand`. Folding unmounts the
    // content, but `currentHeight` lives on the board, so it opens again at the dragged height.
    return withDirectives(
      <div class={['info-board-wrapper', { expanded: expand }]}>
        <InfoBoardDraggable
          height={this.currentHeight}
          minHeight={Number(this.minHeight)}
          maxHeight={Number(this.maxHeight)}
          enable={expand}
          onResizeEnd={resize}
        />
        <div class="board-title">
          <div id={this.titleId} class="title">
            {this.$slots.title?.() ?? title}
          </div>
          <Icon
            class="expand-icon"
            name={expand ? 'info-board-down' : 'info-board-up'}
            svgIconSet="set14"
            aria-expanded={expand}
            aria-labelledby={this.titleId}
            {...iconAsButton(title, toggle)}
          />
        </div>
        <SlideUpDownTransition>
          {{ default: () => (expand ? [this.renderContent()] : []) }}
        </SlideUpDownTransition>
      </div>,
      [[orliId]],
    )
  },
})
