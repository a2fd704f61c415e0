import { debounce } from 'es-toolkit'
import { type CSSProperties, defineComponent, nextTick, type PropType, watch } from 'vue'
import type { Point } from '#kit/core/align/align-manager.ts'
import { getAppProperties } from '#kit/core/app-properties.ts'
import { on } from '#kit/core/dom/events.ts'
import type { Rect } from '#kit/core/dom/geometry.ts'
import { addResizeListener } from '#kit/core/dom/observers.ts'
import { eventNames } from '#kit/core/events/event-names.ts'
import { $emit } from '#kit/core/events/registry.ts'
import { findBreakpointManager } from '#kit/services/breakpoint/breakpoint-manager.ts'
import { getORLI } from '#kit/services/host/host-desktop.ts'
import { alignedWindow } from './aligned-window.ts'
import { toNumber, type WindowPlace } from './placed-window.ts'
import { roomOf } from './window-room.ts'

type Fit = 'both' | 'width' | 'height'

/** What the parts of a window's frame read */
export interface WindowProperty {
  readonly top: number
  readonly left: number
  readonly width: number | 'auto'
  readonly height: number | 'auto'
  readonly minWidth?: number
  readonly minHeight?: number
  readonly maxWidth?: number
  readonly maxHeight?: number
  readonly maximized: boolean
  readonly hidden: boolean
  /** The container's, when the window was opened */
  readonly constrainRect: Rect
  readonly resizeHandles: string
  readonly isFit: Fit | false
}

interface FitOptions {
  /** px kept free at the sides, and above and below */
  readonly padding?: Point
  /** "center", or the corner */
  readonly pos?: 'center' | Point
  readonly fit?: Fit
}

const toCss = (value: number | undefined, none: string) =>
  value === undefined ? none : `${value}px`

/** Fits a window to its container, where that is small or the person wants it, and follows the size of the page. */
export const windowGeometry = defineComponent({
  mixins: [alignedWindow],
  props: {
    /** Which edges and corners can be dragged: "all", or names such as "n". That of a corner, "se", has its edges with it. */
    resizeHandles: { type: String, default: 'all' },
    /**
     * The widest breakpoints at which the window fills its container (`fit`), and at which it takes all of
     * its width (`center`). A single value stands for both.
     */
    mobileBreakpoint: {
      type: [String, Boolean, Object] as PropType<
        string | boolean | { readonly fit?: string | boolean; readonly center?: string | boolean }
      >,
      default: () => ({ fit: 'xxs', center: 'sm' }),
    },
    /** Stays in the middle of its container. */
    stickyCenter: Boolean,
  },
  emits: eventNames('resize'),
  data: () => ({
    /** Fills its container, but for the host's task bar. */
    maximized: false,
    constrainRect: { top: 0, left: 0, right: 0, bottom: 0 } as Rect,
    /** Fills its container, with the room of the task bar. */
    isFullsize: false,
    /** Which of its sizes follow the container, for whatever reason */
    isFit: false as Fit | false,
    /** The place and size to go back to, from before the window was fitted to its container */
    storedPlace: undefined as WindowPlace | undefined,
    /** The page has changed while the window was hidden. */
    hasMissedResize: false,
    stopFollowingPage: [] as (() => void)[],
  }),
  computed: {
    inFitBreakpoint(): boolean {
      return this.inBreakpoint('fit', 'xxs')
    },
    inCenterBreakpoint(): boolean {
      return this.inBreakpoint('center', 'sm')
    },
    inMobileBreakpoint(): boolean {
      return this.inFitBreakpoint || this.inCenterBreakpoint
    },
    windowProperty(): WindowProperty {
      return {
        top: this.top,
        left: this.left,
        width: this.autoWidth ? 'auto' : this.currentWidth,
        height: this.autoHeight ? 'auto' : this.currentHeight,
        minWidth: toNumber(this.minWidth),
        minHeight: this.innerMinHeight,
        maxWidth: toNumber(this.maxWidth),
        maxHeight: toNumber(this.maxHeight),
        maximized: this.maximized,
        hidden: this.hidden,
        constrainRect: this.constrainRect,
        resizeHandles: this.resizeHandles,
        isFit: this.isFit,
      }
    },
    windowStyle(): CSSProperties {
      const { isFit, top, left, windowProperty: limits } = this
      const fitsWidth = isFit === 'width' || isFit === 'both'
      const fitsHeight = isFit === 'height' || isFit === 'both'
      return {
        position: this.isComponentType ? 'relative' : 'absolute',
        width: this.autoWidth && !fitsWidth ? 'auto' : `${this.currentWidth}px`,
        height: this.autoHeight && !fitsHeight ? 'auto' : `${this.currentHeight}px`,
        // Apps know it so: a fitted width lifts both lower limits, a fitted height both upper ones.
        minWidth: fitsWidth ? 'auto' : toCss(limits.minWidth, 'auto'),
        minHeight: fitsWidth ? 'auto' : toCss(limits.minHeight, 'auto'),
        maxWidth: fitsHeight ? 'none' : toCss(limits.maxWidth, 'none'),
        maxHeight: fitsHeight ? 'none' : toCss(limits.maxHeight, 'none'),
        top: `${top}px`,
        left: `${left}px`,
        // Corners at those of the page are square.
        ...(isFit === 'both' && { '--window-radius': 0 }),
      }
    },
  },
  mounted() {
    const follow = debounce(() => {
      void this.onWindowResize()
      this.onSticky()
      $emit(this, 'window-resize')
    }, 0)
    const breakpoints = getAppProperties(this).$breakpointManager
    this.stopFollowingPage = [
      on(window, 'resize', follow),
      watch(() => breakpoints?.current, follow),
      addResizeListener(this.getWindowEl(), this.onSticky),
      follow.cancel,
    ]
  },
  beforeUnmount() {
    for (const stop of this.stopFollowingPage) stop()
  },
  methods: {
    setIntrinsicWidth(): void {
      if (!this.hidden && !this.isFit) this.currentWidth = this.getWindowEl().offsetWidth
    },
    setIntrinsicHeight(): void {
      if (!this.hidden && !this.isFit) this.currentHeight = this.getWindowEl().offsetHeight
    },
    setIntrinsicSize(): void {
      this.setIntrinsicHeight()
      this.setIntrinsicWidth()
    },
    onResizeEnd({ top, left, width, height }: WindowPlace): void {
      Object.assign(this, { top, left, currentWidth: width, currentHeight: height })
      this.autoWidth = false
      this.autoHeight = false
      $emit(this, 'resize', { top, left, width, height })
      void this.reportResize()
    },

    inBreakpoint(key: 'fit' | 'center', usual: string): boolean {
      const setting = this.mobileBreakpoint
      const breakpoint = typeof setting === 'object' ? (setting[key] ?? usual) : setting
      if (typeof breakpoint === 'boolean') return breakpoint
      const breakpoints = findBreakpointManager(getAppProperties(this), this)
      return breakpoints?.lessAndEqThan(breakpoint) ?? false
    },
    async doBreakpointFit(): Promise<void> {
      if (this.inFitBreakpoint) await this.fitContainerWithTaskbar()
      else if (this.inCenterBreakpoint) {
        await this.fitContainer({ padding: [this.getSidePadding(), 0], fit: 'width' })
      }
    },
    /** px at either side of a window that takes the whole width */
    getSidePadding(): number {
      return getAppProperties(this).$windowManager?.densePadding ?? 0
    },
    storeSizeAndPos(): void {
      const [width, height] = [this.getCurrentWidth(), this.getCurrentHeight()]
      this.storedPlace = { width, height, top: this.top, left: this.left }
    },
    getStoreSizeAndPos(): WindowPlace | undefined {
      return this.storedPlace
    },
    async fitContainer({
      padding = [0, 0],
      pos = 'center',
      fit = 'both',
    }: FitOptions = {}): Promise<void> {
      if (!this.isFit) this.storeSizeAndPos()
      this.isFit = fit
      const [x, y] = pos === 'center' ? [0, 0] : pos
      if (pos !== 'center') this.setPosition(x, y)
      const room = roomOf(this.getContainer())
      const stored = this.storedPlace
      this.currentWidth = fit === 'height' ? (stored?.width ?? 0) : room.width - 2 * padding[0] - x
      this.currentHeight =
        fit === 'width' ? (stored?.height ?? 0) : room.height - 2 * padding[1] - y
      await nextTick()
      if (pos === 'center') this.alignCenterToContainer()
      await nextTick()
    },
    async fitContainerWithTaskbar(): Promise<void> {
      await this.fitContainer({ pos: [0, getORLI()?.KDX?.TaskBar?.height ?? 0] })
    },
    restoreSizePos(): void {
      if (this.isFit && this.storedPlace) {
        const { width, height, top, left } = this.storedPlace
        Object.assign(this, { currentWidth: width, currentHeight: height, top, left })
      }
      this.isFit = false
    },
    async onWindowResize(): Promise<void> {
      this.hasMissedResize = this.hidden
      if (this.isComponentType || this.hidden) return
      if (this.isFullsize) await this.fitContainer()
      else if (this.maximized) await this.fitContainerWithTaskbar()
      else if (this.inMobileBreakpoint) await this.doBreakpointFit()
      else {
        // First back to the size from before, which may be too large by now.
        this.restoreSizePos()
        await nextTick()
        this.doConstrain()
      }
    },
    onSticky(): void {
      if (this.stickyCenter && !this.hidden) this.alignCenterToContainer()
    },
  },
})
