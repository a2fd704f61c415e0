/*
 * Places a window against an element or in the middle of its container, and pulls it back when it
 * would reach beyond the edges. `alignToElement` asks the align manager for a position, waits for
 * Vue to render and then lets `doConstrain` correct height and place. `alignCenterToContainer`
 * does its own sums at once and leaves the height alone. Sizes of the container come from
 * `roomOf`, so the methods agree on how much room there is.
 */
import { defineComponent, nextTick } from 'vue'
import type { AlignTarget, ConstrainOptions, Point } from '#kit/core/align/align-manager.ts'
import { getAppProperties } from '#kit/core/app-properties.ts'
import { clampValue } from '#kit/core/clamp-value.ts'
import { getORLI } from '#kit/services/host/host-desktop.ts'
import { placedWindow } from './placed-window.ts'
import { roomOf } from './window-room.ts'

/** Aligns a window, and keeps it within its container. */
export const alignedWindow = defineComponent({
  mixins: [placedWindow],
  methods: {
    /** px: the room for a window; with `withinTaskbar` also that under the host's task bar */
    getFullHeight(container: HTMLElement, { withinTaskbar = false } = {}): number {
      // With a room of 800 px and a task bar of 48 px, 752 px are left; with `withinTaskbar`, all
      // 800. Without a host nothing is taken off.
      const taskbar = withinTaskbar ? 0 : (getORLI()?.KDX?.TaskBar?.height ?? 0)
      return roomOf(container).height - taskbar
    },
    tryConstrainHeight(container: HTMLElement, { isFullsize = false } = {}): void {
      const room = this.getFullHeight(container, { withinTaskbar: isFullsize })
      // The minimum height wins over the room: with 300 px of room and a minimum of 400, the limit
      // is 400 and the window reaches beyond its container.
      this.constrainHeight(Math.max(room, this.innerMinHeight ?? 0))
    },
    // Only ever makes a window lower. A hidden one is left as it is, and one that already fits
    // keeps its automatic height.
    constrainHeight(most: number): void {
      if (this.hidden || this.getCurrentHeight() <= most) return
      this.autoHeight = false
      this.currentHeight = most
    },
    /** Brings the window back into its container. */
    doConstrain(within?: HTMLElement): void {
      const container = within ?? this.getContainer()
      // As for its place below, the room under a task bar counts, too.
      this.tryConstrainHeight(container, { isFullsize: true })
      // The height has to be limited before this, because the range for `top` depends on it.
      const { width, height } = roomOf(container)
      // In a container 1000 px wide, a window of 300 px may have a `left` from 0 to 700, so 850
      // becomes 700. If the window is wider than the container, the inner `Math.max` makes the
      // range 0 to 0 and the left edge stays in view.
      const left = clampValue(this.left, 0, Math.max(0, width - this.getCurrentWidth()))
      const top = clampValue(this.top, 0, Math.max(0, height - this.getCurrentHeight()))
      if (left !== this.left || top !== this.top) this.setPosition(left, top)
    },
    async alignToElement(
      target: AlignTarget,
      anchor: string,
      offset: Point = [0, 0],
      constrain: ConstrainOptions = {},
      within?: HTMLElement,
    ): Promise<void> {
      const containerEl = within ?? this.getContainer()
      const { left, top } = this.getWindowEl().getBoundingClientRect()
      const size = { width: this.getCurrentWidth(), height: this.getCurrentHeight() }
      const room = roomOf(containerEl)
      // The align manager would keep the window within the little that stands on the page.
      const isLarger = room.height > containerEl.clientHeight
      // When the room is larger than what is visible, a target that is the container itself is
      // replaced by a rectangle of the full room, and the manager's own constraining is switched
      // off.
      const aligned = getAppProperties(this).$alignManager?.getAlignToXYv2(
        { left, top, ...size },
        isLarger && target === containerEl ? { left: 0, top: 0, ...room } : target,
        anchor,
        { offset, constrain: !isLarger && constrain, containerEl },
      )
      if (aligned) this.setPosition(aligned.x, aligned.y)
      // The window may get another size once the change is rendered, so it is constrained only
      // afterwards. This also runs when there is no align manager and the position stayed the
      // same.
      await nextTick()
      this.doConstrain(containerEl)
    },
    alignCenterToElement(
      target: AlignTarget,
      container?: HTMLElement,
      offset: Point = [0, 0],
    ): Promise<void> {
      return this.alignToElement(target, 'c->c', offset, {}, container)
    },
    alignCenterToContainer(offset: Point = [0, 0]): void {
      const { width, height } = roomOf(this.getContainer())
      // A room of 1000 px and a window of 400 give 300, to which the offset is added. An offset of
      // -400 would give -100, which is raised to 0 below.
      const left = (width - this.getCurrentWidth()) / 2 + offset[0]
      const top = (height - this.getCurrentHeight()) / 2 + offset[1]
      this.setPosition(Math.max(0, left), Math.max(0, top))
    },
  },
})
