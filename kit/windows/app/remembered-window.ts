import { defineComponent } from 'vue'
import { inject, type Provided } from '#kit/core/provide.ts'
import { FramedWindow } from '../frame/window-frame.tsx'
import type { WindowPlace } from '../window/placed-window.ts'
import { Window } from '../window/window.ts'
import { windowGeometry } from '../window/window-geometry.ts'
import { roomOf } from '../window/window-room.ts'
import type { AppInstance } from './app-instance.ts'
import { nextRecord, type RestoreRecord, restoreKey } from './restore-record.ts'

type App = InstanceType<typeof AppInstance>

/** A window that stands where the person had it when the application was open last. */
export const RememberedWindow = defineComponent({
  extends: FramedWindow,
  mixins: [inject<'app-instance', Provided<App>>('app-instance')],
  props: {
    /** Opens maximized where nothing is stored. */
    defaultMaximized: Boolean,
  },
  data: () => ({
    /** The person has moved or resized the window, and the host doesn't know its new place yet. */
    moveDirty: false,
    resizeDirty: false,
  }),
  methods: {
    app(): App | undefined {
      return this['app-instance']?.instance
    },
    centerItIfOutOfBound(): void {
      if (this.isFit) return
      const { width, height } = roomOf(this.getContainer())
      const isInside =
        this.left >= 0 &&
        this.top >= 0 &&
        this.left + this.getCurrentWidth() <= width &&
        this.top + this.getCurrentHeight() <= height
      if (!isInside) this.manager?.centerWindow(this)
    },
    storedRecord(): RestoreRecord | undefined {
      return this.app()?.getRestoreSizePos()
    },
    async applyRestoreSizePos(): Promise<void> {
      const stored = this.storedRecord() ?? {}
      if (this.resizable) {
        const { width, height } = stored
        if (width) this.takeWidth(Math.max(width, Number(this.minWidth ?? 0)))
        if (height) this.takeHeight(Math.max(height, Number(this.minHeight ?? 0)))
      }
      if (this.app()?.fullsize) {
        await this.onFullsize()
        return
      }
      // A maximized window has a place, too, which it goes back to. One at the very edge, 0, counts as none.
      if (stored.top && stored.left) this.setPosition(stored.left, stored.top)
      else this.manager?.centerWindow(this, { withOffset: true })
      if (stored.maximized ?? this.defaultMaximized) await this.onMaximize()
    },
    /** A window that opens maximized goes back to where the person had it before. */
    storeSizeAndPos(): void {
      windowGeometry.methods?.storeSizeAndPos.call(this)
      const { width, height, top, pageY, left, pageX } = this.storedRecord() ?? {}
      const kept: WindowPlace | undefined = this.storedPlace
      if (!kept) return
      this.storedPlace = {
        width: (this.resizable && width) || kept.width,
        height: (this.resizable && height) || kept.height,
        top: top || pageY || kept.top,
        left: left || pageX || kept.left,
      }
    },
    getSizeAndPosition(): WindowPlace {
      const current = {
        left: this.left,
        top: this.top,
        width: this.getCurrentWidth(),
        height: this.getCurrentHeight(),
      }
      return this.maximized ? (this.getStoreSizeAndPos() ?? current) : current
    },
    saveRestoreData(): void {
      const stored = this.storedRecord()
      const changes = { isMoved: this.moveDirty, isResized: this.resizeDirty }
      const record = nextRecord(this.getSizeAndPosition(), this.maximized, stored, changes)
      this.app()?.setUserSettings(restoreKey, record)
      this.moveDirty = false
      this.resizeDirty = false
    },
    onDragEnd(place: { readonly top: number; readonly left: number }): void {
      // A mere click on the title bar ends here, too.
      if (place.top === this.top && place.left === this.left) return
      Window.methods?.onDragEnd.call(this, place)
      this.moveDirty = true
      this.saveRestoreData()
    },
    onResizeEnd(place: WindowPlace): void {
      windowGeometry.methods?.onResizeEnd.call(this, place)
      this.resizeDirty = true
      this.saveRestoreData()
    },
    /** Saves the place that a tool of the title bar has given the window. */
    async doAndSave(act: () => Promise<unknown>): Promise<void> {
      await act()
      this.saveRestoreData()
    },
  },
})
