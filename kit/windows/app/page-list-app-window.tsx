/*
 * Lays out an application as a list of pages beside the page that is shown, and provides itself to
 * those pages so that they can find their window. The current page has a say in two things: its
 * help texts go before the window's own, and it is asked before the window closes.
 * `PageListModule` is the page's side of this: it injects the window and starts listening to it
 * once mounted.
 */
import { defineComponent, type PropType } from 'vue'
import { inject, type Provided, provide } from '#kit/core/provide.ts'
import { modulePage, type PagesWindow } from '../pages/module-page.tsx'
import { modulePages } from '../pages/module-pages.tsx'
import { windowClosing } from '../window/window-closing.ts'
import { AppWindow } from './app-window.tsx'

type HelpText = string | (() => string)

/** A page that knows where its help stands */
interface HelpfulPage {
  readonly helpTopic?: HelpText
  readonly helpParams?: HelpText
}

const textOf = (text: HelpText | undefined) => (typeof text === 'function' ? text() : text)

/** An application with a list of pages */
export const PageListAppWindow = defineComponent({
  name: 'PageListAppWindow',
  extends: AppWindow,
  mixins: [modulePages, provide('page-list-app-window')],
  props: {
    mobileBreakpoint: {
      type: [String, Boolean, Object] as PropType<string | boolean | object>,
      // A function, as Vue requires for object defaults, so that windows don't share one object.
      default: () => ({ fit: 'sm', center: false }),
    },
    layoutType: { type: String, default: 'page-list-app' },
    /** "auto": "toolbar" where the list has one above it, else "panel" */
    moduleListLayoutType: { type: String, default: 'auto' },
    showHamburgerIcon: { type: [Boolean, String] as PropType<'auto' | boolean>, default: 'auto' },
  },
  methods: {
    setStatusBusy(opacity?: number, text?: string): void {
      this.setStatus(opacity, text ?? this._i18n('common', 'loading'))
    },
    // The page's texts are read at the time of the call, so functions can give an answer that
    // changes. An empty topic isn't replaced by the `jsID`, since `??` passes over only null and
    // undefined; it is then dropped, and "" with "search" gives "search".
    getHelpParams(): string {
      const page = this.currentModule as HelpfulPage | undefined
      const topic = textOf(page?.helpTopic) ?? this.getJsID()
      const parameter = textOf(page?.helpParams) ?? this.helpParams
      return [topic, parameter].filter(Boolean).join(':')
    },
    /** Nobody loses the changes of a page, not even where the window has to close. */
    async mayClose(isForced: boolean): Promise<boolean> {
      // The page is asked first and regardless of `isForced`. Only an exact `false` stops the
      // closing; any other answer leads on to the usual checks.
      if ((await this.onPageListAppWindowBeforeClose()) === false) return false
      return (await windowClosing.methods?.mayClose.call(this, isForced)) ?? false
    },
    // `render` hands this method over by reference, which works because Vue binds methods to their
    // component.
    renderBody() {
      const { $slots, moduleListLayoutType: layout } = this
      // Used only while the layout is "auto"; any other value goes to `renderModules` as it is.
      const usual = $slots['module-list-toolbar-wrapper'] ? 'toolbar' : 'panel'
      return [
        <div class="page-list-app-top-bar">{$slots['top-bar']?.()}</div>,
        <div class="page-list-app-main">
          {this.renderModules(layout === 'auto' ? usual : layout)}
          <div class="container">
            {$slots.default?.()}
            {this.isMasking && this.renderSpinner('page-list-container-spin')}
          </div>
        </div>,
      ]
    },
  },
  render() {
    return this.renderFrame({
      rootClass: 'v-page-list-app-window',
      header: this.renderAppHeader({
        showHamburgerIcon: this.hasHamburger,
        onClickHamburgerIcon: this.onClickHamburgerIcon,
      }),
      bodyClass: 'v-window-body page-list-app-window-trap-body',
      body: this.renderBody,
      // The spinner covers the page alone; the list still can't be used.
      mask: () => undefined,
      last: this.$slots['wrapper-mask']?.(),
      role: 'dialog',
      label: this.currentTitle,
    })
  },
})

const helpText = [String, Function] as PropType<HelpText>

/** A page of such an application */
export const PageListModule = defineComponent({
  name: 'PageListModule',
  mixins: [
    modulePage,
    inject<'page-list-app-window', Provided<PagesWindow>>('page-list-app-window'),
  ],
  props: { helpParams: helpText, helpTopic: helpText },
  mounted() {
    // The window comes from the `PageListAppWindow` above the page; without one, `listenTo`
    // receives `undefined`.
    this.listenTo(this['page-list-app-window']?.instance)
  },
  render() {
    return this.renderPage('page-list-module')
  },
})
