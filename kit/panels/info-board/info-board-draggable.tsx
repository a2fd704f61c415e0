/*
 * Follows a drag on the edge of a board and reports the new height once, when the drag ends.
 * Meanwhile only a line on the page moves; the board keeps its size until the owner applies
 * `newHeight` from `resize-end` and passes it back as `height`.
 */
import { defineComponent } from 'vue'
import { clampValue } from '#kit/core/clamp-value.ts'
import { canDrag, followDrag } from '#kit/core/dom/pointer-drag.ts'
import { eventNames } from '#kit/core/events/event-names.ts'
import { $emit } from '#kit/core/events/registry.ts'

/** The edge by which a board is made higher or lower. A line shows where the edge will be. */
export const InfoBoardDraggable = defineComponent({
  name: 'InfoBoardDraggable',
  props: {
    height: { type: Number, required: true },
    minHeight: { type: Number, required: true },
    maxHeight: { type: Number, required: true },
    enable: Boolean,
  },
  emits: eventNames('resize-end'),
  methods: {
    start(press: MouseEvent | TouchEvent): void {
      if (!this.enable || !canDrag(press)) return
      press.stopPropagation()
      // Read once at the press, so the limits and the starting height stay the same throughout the
      // drag.
      const { height, minHeight, maxHeight } = this
      const line = this.createLine()
      const top = Number.parseFloat(line.style.top)
      let growth = 0
      followDrag(press, {
        // Upwards is negative `dy` and positive growth. With height 216 and limits 42 and 1000,
        // growth stays within -174 and 784; 50px up gives 266.
        onMove: (_, dy) => {
          // A board that is already beyond a limit doesn't jump there, but only moves towards it.
          growth = clampValue(-dy, Math.min(0, minHeight - height), Math.max(0, maxHeight - height))
          line.style.top = `${top - growth}px`
        },
        onEnd: () => {
          line.remove()
          $emit(this, 'resize-end', { newHeight: height + growth })
        },
      })
    },
    createLine(): HTMLElement {
      const bar: HTMLElement = this.$el
      const { left, top, width } = bar.getBoundingClientRect()
      const line = document.createElement('div')
      line.className = 'info-board-dragging-indicator'
      // The rectangle is relative to the window, so the scroll offsets turn it into page
      // coordinates for a child of the body.
      line.style.left = `${left + window.scrollX}px`
      line.style.top = `${top + window.scrollY}px`
      line.style.width = `${width}px`
      document.body.append(line)
      return line
    },
  },
  render() {
    const press = { onMousedown: this.start, onTouchstartPassive: this.start }
    return <div class={['info-board-indicator', { enabled: this.enable }]} {...press} />
  },
})
