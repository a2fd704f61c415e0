/*
 * Puts a window over another one and blocks what lies below until it closes. `init` masks the
 * owner, or without one the container of all windows, shows the window and then aligns it to the
 * owner's element, so `setOwner` has to run before `init`. Closing and unmounting both go through
 * `hideFromOwner`, which takes the window off the owner's list and lifts the mask; `ownerMasked`
 * remembers whether there is one to lift.
 */
import { defineComponent, markRaw, nextTick, type PropType } from 'vue'
import type { ConstrainOptions } from '#kit/core/align/align.ts'
import { provide } from '#kit/core/provide.ts'
import { FramedWindow } from '../frame/window-frame.tsx'
import { WindowHeader } from '../frame/window-header.tsx'
import { type MaskOptions, maskOptionsOf } from '../manager/container-masks.ts'
import { type ManagedWindow, type WindowApp, windowElement } from '../manager/managed-window.ts'
import type { WindowManager } from '../manager/window-manager.ts'
import { modulePages } from '../pages/module-pages.tsx'
import { Window } from '../window/window.ts'
import { windowClosing } from '../window/window-closing.ts'

export const ModalWindowName = 'ModalWindow'

/**
 * `el` goes before the owner as the target; whatever is not `el`, `anchor` or `offset` is handed
 * on as constraints.
 */
interface AlignSettings extends ConstrainOptions {
  readonly el?: HTMLElement
  readonly anchor?: string
  readonly offset?: readonly [x: number, y: number]
}

/** What a modal window needs of the one below it */
interface OwnerWindow extends ManagedWindow {
  readonly minimizable?: boolean
  readonly modalWin?: readonly ManagedWindow[] & { remove?(window: ManagedWindow): void }
  /** Only windows of a host take more than the opacity. */
  mask?(opacity: number, ...more: readonly unknown[]): void
  unmask?(): void
  removeModalWindow?(window: ManagedWindow): void
}

/**
 * A window that has to be closed before the one below it, or the page, can be used again. It may show
 * several pages, with a list to choose from.
 */
export const ModalWindow = defineComponent({
  name: ModalWindowName,
  extends: FramedWindow,
  mixins: [modulePages, provide('modal-window')],
  props: {
    maximizable: { type: Boolean, default: false },
    showMinimize: { type: Boolean, default: false },
    showMaximize: { type: Boolean, default: false },
    /** Without an owner: masks the container of all windows, perhaps with these options. */
    maskContainer: { type: [Boolean, Object] as PropType<boolean | MaskOptions>, default: true },
    headerCls: { type: String, default: '' },
    bodyCls: { type: String, default: '' },
    darkTheme: Boolean,
    showHeader: { type: Boolean, default: true },
    layoutType: { type: String, default: 'modal' },
  },
  data: () => ({
    modal: true,
    ownerMasked: false,
    ownerMinimizable: false,
    /** Tells `openModalWindow` that the window places itself. */
    autoAlignAfterInit: true,
  }),
  computed: {
    // The owner's flag is the copy taken in `setOwner`, so a later change in the owner doesn't
    // show here.
    canMinimize(): boolean {
      return this.minimizable || this.ownerMinimizable
    },
  },
  beforeUnmount() {
    // A window may be destroyed without being closed.
    this.hideFromOwner()
    this.leaveManager()
  },
  methods: {
    init(
      manager?: WindowManager,
      appInstance?: WindowApp,
      { align = {} }: { readonly align?: AlignSettings } = {},
    ): void {
      // Comes first because `maskOwner` reads `this.manager` when there is no owner.
      this.registerManager(manager)
      this.maskOwner()
      this.hidden = false
      if (!this.isComponentType) void this.takePlace(align)
      // A method here replaces the inherited one of the same name, so the base `init` has to be
      // called by hand, with this window as `this`.
      Window.methods?.init.call(this, manager, appInstance)
    },
    async takePlace(align: AlignSettings): Promise<void> {
      // Lets the render after `hidden = false` reach the DOM, so that aligning works on the window
      // as shown.
      await nextTick()
      await this.align(align)
      await this.onWindowResize()
    },
    ownerWindow(): OwnerWindow | undefined {
      return this.owner
    },
    setOwner(owner: OwnerWindow): void {
      // Keeps Vue from making the owner deeply reactive.
      this.owner = markRaw(owner)
      this.ownerMinimizable = owner.minimizable ?? false
    },
    // Climbs the chain of owners by id, starting with the window itself: with A owned by B and B
    // by C, A gives true for A, B and C.
    hasOwnerWin(window: ManagedWindow): boolean {
      let current: ManagedWindow | null | undefined = this
      while (current && current.id !== window.id) current = current.owner
      return Boolean(current)
    },
    maskOwner(): void {
      if (this.isComponentType) return
      const owner = this.ownerWindow()
      if (owner) {
        owner.mask?.(0, undefined, undefined, true)
        this.ownerMasked = true
      } else if (this.manager && this.maskContainer) {
        this.doMaskContainer(maskOptionsOf(this.maskContainer))
      }
    },
    /** Takes the window off its owner's list, and the mask off the owner. False without an owner. */
    hideFromOwner(): boolean {
      const owner = this.ownerWindow()
      if (!owner) return false
      if (owner.removeModalWindow) owner.removeModalWindow(this)
      else owner.modalWin?.remove?.(this)
      if (this.ownerMasked) owner.unmask?.()
      // A second call must not lift a mask that another window may have put on since.
      this.ownerMasked = false
      return true
    },
    async doClose(options?: object): Promise<void> {
      // The owner is free before the rest of the closing is awaited. Forgetting it makes the later
      // call in `beforeUnmount` return at once.
      if (this.hideFromOwner()) this.owner = undefined
      await windowClosing.methods?.doClose.call(this, options)
    },
    async align({ el, anchor = 'c->c', offset, ...constrain }: AlignSettings = {}): Promise<void> {
      const owner = this.ownerWindow()
      const target = el ?? (owner && windowElement(owner))
      if (target) await this.alignToElement(target, anchor, offset, constrain)
    },
    async alignCenterToOwner(): Promise<void> {
      const owner = this.ownerWindow()
      const target = owner && windowElement(owner)
      if (target) await this.alignCenterToElement(target)
    },

    renderBody() {
      return (
        <div class={['modal-window-content', { 'has-modules': this.showsModules }]}>
          {this.$slots['module-options'] && this.renderModules()}
          <div class="container">{this.$slots.default?.()}</div>
        </div>
      )
    },
    // The fixed flags follow the spread properties and so win over `headerProps`.
    renderHeader() {
      return (
        <WindowHeader
          ref="header"
          {...this.headerProps}
          {...this.headerListeners()}
          isModalized
          showAppIcon={false}
          showHamburgerIcon={Boolean(this.module) && this.hasHamburger}
          onClickHamburgerIcon={this.onClickHamburgerIcon}
          class={this.headerCls}
          darkTheme={this.darkTheme}
        />
      )
    },
  },
  render() {
    // The body is handed over as a function, while the header is already drawn here, or `false`
    // without one.
    return this.renderFrame({
      first: this.$slots['fullsize-window-mask']?.(),
      header: this.showHeader && this.renderHeader(),
      bodyClass: ['v-window-body', this.bodyCls],
      body: this.renderBody,
      role: 'dialog',
      label: this.currentTitle,
    })
  },
})
