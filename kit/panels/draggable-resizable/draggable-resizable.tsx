/*
 * Keeps a box's place in its own state, which starts from the props and is replaced when one of
 * them changes. A press on the box or on a handle goes through `follow`, which works out each new
 * place from the one at the press; an arrow key takes a single step from the current place. Both
 * use `moved` and `resized`, which hold the box to the room that its parent has. The owner hears
 * of a place when a gesture ends, not while it goes on.
 */
import { defineComponent } from 'vue'
import type { Size } from '#common/size.ts'
import { clampValue } from '#kit/core/clamp-value.ts'
import { isDownArrow, isLeftArrow, isRightArrow, isUpArrow } from '#kit/core/dom/keys.ts'
import { canDrag, followDrag, type Pointer } from '#kit/core/dom/pointer-drag.ts'
import { eventNames } from '#kit/core/events/event-names.ts'
import { $emit } from '#kit/core/events/registry.ts'
import {
  type Handle,
  handles,
  renderHandles,
  resizePlace,
} from '#kit/windows/frame/resize-handles.tsx'
import { placeStyle, type WindowPlace } from '#kit/windows/window/placed-window.ts'
import '#kit/core/theme.css'
import './draggable-resizable.css'

type Step = readonly [dx: number, dy: number]

/** px by which an arrow key moves or resizes the box */
const keyStep = 10

/** A press on one of these is for itself, and doesn't drag the box. */
const controls = 'input, textarea, select, button, a, [contenteditable]'

/**
 * A box that is dragged within its parent, and resized at its edges and corners. The arrow keys do the
 * same, with Shift for the size.
 */
export const DraggableResizable = defineComponent({
  name: 'DraggableResizable',
  props: {
    /** px from the parent's corner, as `top` */
    left: { type: Number, default: 0 },
    top: { type: Number, default: 0 },
    /** px, as the next three */
    width: { type: Number, default: 200 },
    height: { type: Number, default: 200 },
    minWidth: { type: Number, default: 20 },
    minHeight: { type: Number, default: 20 },
    draggable: { type: Boolean, default: true },
    resizable: { type: Boolean, default: true },
  },
  emits: eventNames('drag-end', 'resize-end'),
  data() {
    const { left, top, width, height } = this
    return { place: { left, top, width, height } as WindowPlace }
  },
  computed: {
    // Computed anew only when one of the four values changes, so an owner that renders again with
    // the same ones doesn't undo a drag. When one does change, all four replace the current place:
    // a new width also puts the box back at the given left and top.
    given(): WindowPlace {
      const { left, top, width, height } = this
      return { left, top, width, height }
    },
  },
  watch: {
    given(place: WindowPlace) {
      this.place = place
    },
  },
  methods: {
    /** px of the parent */
    room(): Size {
      // Null while the box isn't displayed, for one; the room then counts as 0 by 0.
      const parent = (this.$el as HTMLElement).offsetParent
      return { width: parent?.clientWidth ?? 0, height: parent?.clientHeight ?? 0 }
    },
    // The limit never falls below 0, so a box larger than its parent stays at 0. With 300 px of
    // room and a width of 110, left ends at 190.
    moved(start: WindowPlace, [dx, dy]: Step): WindowPlace {
      const { width, height } = this.room()
      return {
        ...start,
        left: clampValue(start.left + dx, 0, Math.max(0, width - start.width)),
        top: clampValue(start.top + dy, 0, Math.max(0, height - start.height)),
      }
    },
    // The edge opposite the handle stays put and sets how far the box can grow. With left 40,
    // width 100 and 300 px of room, a west handle allows 40 + 100 = 140, an east one 300 - 40 =
    // 260.
    resized(start: WindowPlace, handle: Handle, by: Step): WindowPlace {
      const { minWidth, minHeight } = this
      const { width, height } = this.room()
      const maxWidth = handle.includes('w') ? start.left + start.width : width - start.left
      const maxHeight = handle.includes('n') ? start.top + start.height : height - start.top
      return resizePlace(start, handle, by, { minWidth, minHeight, maxWidth, maxHeight })
    },
    follow(
      press: Pointer,
      event: 'drag-end' | 'resize-end',
      placeAfter: (start: WindowPlace, by: Step) => WindowPlace,
    ): void {
      // `dx` and `dy` count from the press, so each move starts from this place again; starting
      // from the latest one would add up the distances.
      const start = this.place
      followDrag(press, {
        onMove: (dx, dy) => {
          // May have been switched off since the press.
          const isAllowed = event === 'drag-end' ? this.draggable : this.resizable
          if (isAllowed) this.place = placeAfter(start, [dx, dy])
        },
        // `moved` returns a new object each time, so a press without a move tells nobody, while a
        // drag that comes back to its start is still reported.
        onEnd: () => {
          if (this.place !== start) $emit(this, event, this.place)
        },
      })
    },
    drag(press: Pointer): void {
      // `closest` also finds the button around an icon or a text that was pressed.
      const isControl = press.target instanceof Element && press.target.closest(controls)
      if (this.draggable && canDrag(press) && !isControl) this.follow(press, 'drag-end', this.moved)
    },
    resize(handle: Handle, press: Pointer): void {
      // The handles lie inside the box, which would otherwise take the same press as the start of
      // a drag.
      press.stopPropagation()
      this.follow(press, 'resize-end', (start, by) => this.resized(start, handle, by))
    },
    handleKeydown(event: KeyboardEvent): void {
      const isAllowed = event.shiftKey ? this.resizable : this.draggable
      // Keys pressed in the box's content, such as arrows in a text field, come by here as well
      // and are left alone.
      if (event.target !== event.currentTarget || !isAllowed) return
      const dx = Number(isRightArrow(event)) - Number(isLeftArrow(event))
      const dy = Number(isDownArrow(event)) - Number(isUpArrow(event))
      // Other keys, such as Tab, keep their usual effect.
      if (dx === 0 && dy === 0) return
      event.preventDefault()
      const by = [dx * keyStep, dy * keyStep] as const
      // With `se` the left and top edges stay: Shift and ArrowLeft give a step of [-10, 0], which
      // makes the box narrower. Each key press is a whole gesture and is reported at once, even
      // where the limits leave the box as it was.
      this.place = event.shiftKey ? this.resized(this.place, 'se', by) : this.moved(this.place, by)
      $emit(this, event.shiftKey ? 'resize-end' : 'drag-end', this.place)
    },
  },
  render() {
    const { draggable, resizable, place } = this
    const box = {
      class: ['v-draggable-resizable', { draggable }],
      style: placeStyle(place),
      role: 'group',
      tabindex: draggable || resizable ? 0 : undefined,
      onMousedown: this.drag,
      onTouchstart: this.drag,
      onKeydown: this.handleKeydown,
    }
    return (
      <div {...box}>
        {this.$slots.default?.()}
        {resizable && <div class="v-window-resizable">{renderHandles(handles, this.resize)}</div>}
      </div>
    )
  },
})
