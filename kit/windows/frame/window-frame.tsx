import { defineComponent, type VNode, type VNodeChild, vShow, withDirectives } from 'vue'
import { orliId } from '#kit/core/directives/orli-id.ts'
import { isEsc, isTab } from '#kit/core/dom/keys.ts'
import { obtainFocusableElements } from '#kit/core/focus/focusable.ts'
import { TrapFocus } from '#kit/core/focus/trap-focus.tsx'
import { Layout } from '#kit/services/layout/layout.tsx'
import { Spin } from '#kit/services/spin/spin.tsx'
import type { WindowPlace } from '../window/placed-window.ts'
import { Window } from '../window/window.ts'
import { WindowDraggable } from './window-draggable.tsx'
import { WindowResizable } from './window-resizable.tsx'
import '#kit/core/theme.css'
import './window-frame.css'

interface FrameParts {
  readonly header?: VNode | false
  /** More classes of the whole */
  readonly rootClass?: unknown
  readonly bodyClass: unknown
  readonly body: () => VNodeChild
  /** Role and name of the whole for assistive technology */
  readonly role: 'dialog' | 'alertdialog'
  readonly label?: string
  /** The first focus goes to the last element, such as the button that most people want. */
  readonly focusLast?: boolean
  /** Any key but Escape and Tab */
  readonly onKey?: (event: KeyboardEvent) => void
  /** In place of the spinner that covers a busy window */
  readonly mask?: () => VNodeChild
  /** Before and after all others */
  readonly first?: VNodeChild
  readonly last?: VNodeChild
}

/** A window with its frame: title bar, body, edges to drag, and what covers it while it is busy. */
export const FramedWindow = defineComponent({
  name: 'FramedWindow',
  extends: Window,
  methods: {
    /** The listeners of a title bar's tools */
    headerListeners() {
      return {
        onClose: () => void this.onClose(),
        onMinimize: this.doMinimize,
        onMaximize: this.doMaximize,
        onRestore: this.doRestore,
        onFullscreen: this.doFullscreen,
        onHelp: this._onHelp,
      }
    },
    renderSpinner(className?: string): VNode {
      const text = this.lastMaskLayer?.text
      const spin = { spinning: true, maskStyle: this.maskStyle, tip: text, onlyMask: !text }
      return <Spin class={className} {...spin} />
    },
    renderMask(content: () => VNodeChild): VNode {
      const mask = {
        class: this.maskCls,
        onMousedown: (event: MouseEvent) => {
          event.stopPropagation()
          // The focus stays in the window above this one.
          event.preventDefault()
          this.onMaskMouseDown()
        },
      }
      return <div {...mask}>{content()}</div>
    },
    /** Tab goes round in the window, also where nothing in it takes the focus. */
    onTab(event: KeyboardEvent): void {
      const window = this.getWindowEl()
      const stops = obtainFocusableElements(window)
      const isAtEnd = event.shiftKey
        ? event.target === window || event.target === stops[0]
        : event.target === stops.at(-1)
      if (!isAtEnd || this.isComponentType) return
      event.preventDefault()
      window.focus()
    },
    /** A mere press on an edge ends here, too, and must not fix a size that follows the content. */
    endResize(place: WindowPlace): void {
      const isResized =
        place.width !== this.getCurrentWidth() || place.height !== this.getCurrentHeight()
      if (isResized) this.onResizeEnd(place)
    },
    renderFrame(parts: FrameParts): VNode {
      const { header, rootClass, bodyClass, body, role, label, focusLast, onKey } = parts
      const { mask = () => this.renderSpinner() } = parts
      const endHint = () => (
        <div class="focus-last-alert" role="alert" tabindex={0}>
          {this._i18n('desktop', 'window_last_hint')}
        </div>
      )
      const content = () => [
        parts.first,
        header,
        <TrapFocus ref="trapFocus" class={bodyClass} focusLast={focusLast}>
          {{ default: body, 'alert-last': endHint }}
        </TrapFocus>,
        this.resizable && (
          <WindowResizable windowProperty={this.windowProperty} onResizeEnd={this.endResize} />
        ),
        this.innerDraggable && !this.isComponentType && (
          <WindowDraggable
            // It listens to the title bar that it finds at its start, and this one may come later.
            key={`draggable-${Boolean(header)}`}
            windowProperty={this.windowProperty}
            onDragging={this.setDragging}
            onDragEnd={this.onDragEnd}
          />
        ),
        this.isMasking && this.renderMask(mask),
        parts.last,
      ]
      const root = {
        type: `window.${this.layoutType}`,
        order: this.layoutOrder,
        class: [this.windowCls, rootClass],
        style: this.windowStyle,
        role,
        // A press on the title bar must not take the keyboard away from the window.
        tabindex: -1,
        'aria-modal': this.modal || undefined,
        'aria-label': label,
        onMousedown: () => this.toFront(),
        onKeydown: (event: KeyboardEvent) => {
          if (isEsc(event)) this.onEsc(event)
          else if (isTab(event)) this.onTab(event)
          else onKey?.(event)
        },
      }
      return withDirectives(<Layout {...root}>{{ default: content }}</Layout>, [
        [vShow, this.showWindow],
        [orliId],
      ])
    },
  },
})
