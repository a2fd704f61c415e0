// Elements and nodes lead to each other from here on.
import '../pm-element/element-accessors.ts'
import type { ViewTransforms } from '#office/editing/transforms/view-transforms.ts'
import { TrackingCommentStore } from '#office/model/comments/tracking-comment-store.ts'
import { isElementNode } from '#office/model/dom/node-kinds.ts'
import { isDisplayed } from '#office/model/dom/visibility.ts'
import type { RootNode } from '#office/model/nodes/root-node.ts'
import { renderDomSpec } from '#office/model/rendering/render-dom-spec.ts'
import type { MultiSelection } from '#office/model/selection/multi-selection.ts'
import { logger } from '../logger.ts'
import type { EditorPlugin } from '../plugin-host/editor-plugin.ts'
import {
  mergeConfigs,
  mergePluginConfigs,
  type PluginConfigs,
} from '../plugin-host/plugin-configs.ts'
import type { PluginSpec } from '../plugin-host/plugin-spec.ts'
import type { ViewPlugins } from '../plugin-host/view-plugins.ts'
import { PmElement } from '../pm-element/pm-element.ts'
import { markSelectedNode } from './selected-node-marker.ts'
import { TransformView } from './transform-view.ts'
import type { UserInfo, ViewHook, ViewMode, ViewOptions, Viewport } from './view-options.ts'

/**
 * One document on the page. The view raises events (`EventView`), decides when to draw (`FlushingView`), holds
 * the state (`StateView`) and changes it (`TransformView`); all that can be seen is the work of its plugins,
 * which call it `pm`.
 */
export class EditorView extends TransformView {
  static readonly mergePluginConfigs = mergePluginConfigs
  static readonly mergeConfigs = mergeConfigs

  readonly options: ViewOptions
  readonly mode: ViewMode
  userInfo: UserInfo
  locale: string
  readonly hook: ViewHook
  readonly enableBreakLineHook: boolean
  /** The root's children are drawn into it. */
  readonly content: HTMLElement
  /** holds the content */
  readonly wrapper: HTMLElement
  /** a place for the component that keeps what can be undone */
  history: unknown
  readonly video_controller: object | undefined
  #root: Document | undefined

  constructor(options: ViewOptions) {
    const doc = findDocument(options).maybeUpdateState()
    super(doc, TrackingCommentStore.from(doc, options.comments))

    const hook = { render: {}, redraw: {}, change: {}, event: {}, ...options.hook }
    this.options = { ...options, hook }
    this.mode = options.mode ?? 'editor'
    this.userInfo = options.userInfo ?? { id: 0 }
    this.locale = options.locale ?? 'en_US'
    this.hook = hook
    this.enableBreakLineHook = options.enableBreakLineHook ?? false

    this.selectInitially()

    const { schema } = this
    this.content = renderDomSpec([
      'div',
      {
        class: 'DocEngine-content',
        'pm-container': 'true',
        inline_style: schema.getDefaultContentStyles(),
      },
    ]) as HTMLElement
    this.wrapper = renderDomSpec(['div', { class: 'DocEngine' }, this.content]) as HTMLElement
    const { place } = options
    if (typeof place === 'function') place(this.wrapper)
    else place?.appendChild(this.wrapper)

    this.updateScheduleTimer()
    this.root.addEventListener('visibilitychange', this.updateScheduleTimer)
    if (schema.name === 'document') markSelectedNode(this, () => this.currentRange)

    if (options.plugins) this.initPlugins(options.plugins, options.pluginConfigs)
    this.video_controller = this.#createVideoController()
    this.markAllDirty()
  }

  #createVideoController(): object | undefined {
    const { video_controller_class: Controller, video_controller_config = {} } = this.options
    if (!Controller || this.schema.name !== 'presentation') return undefined
    video_controller_config.video_container_wrapper = this.wrapper
    video_controller_config.orli_token = this.options.orli_token
    return new Controller(video_controller_config)
  }

  /** Nothing may be called afterwards. The wrapper stays where it was placed. */
  destroy(): void {
    this.endFlushing()
    this.root.removeEventListener('visibilitychange', this.updateScheduleTimer)
    this.destroyHelpers()
    this.destroyPlugins()
    this.dispatchEvent('destroy')
    // The shared handle points to what was drawn last, and would keep all of the document in memory.
    PmElement.fly(this.root.body)
  }

  /** Maps between positions, page elements and the screen. Viewers have it from their first highlight on. */
  get dompos(): EditorPlugin | undefined {
    return this.getPlugin('dompos')
  }

  /** The document that the view stands in when it is first asked for, else the page's own. */
  get root(): Document {
    this.#root ??= this.wrapper.isConnected ? this.wrapper.ownerDocument : document
    return this.#root
  }

  // Settings

  getMode(): ViewMode {
    return this.mode
  }

  getUserId(): number {
    return this.userInfo.id
  }

  getUserName(): string {
    return this.userInfo.name ?? ''
  }

  getUserInfo(): UserInfo {
    return this.userInfo
  }

  setUserInfo(info: UserInfo): void {
    const old = this.userInfo
    this.userInfo = info
    if (info.id === old.id && info.name === old.name) return
    this.dispatchEvent('userInfoChange', info, old)
  }

  getLocale(): string {
    return this.locale
  }

  setLocale(locale: string): void {
    const old = this.locale
    this.locale = locale
    if (locale !== old) this.dispatchEvent('localeChange', locale, old)
  }

  protected get transforms(): ViewTransforms {
    const { transforms } = this.options
    if (transforms) return transforms
    throw new Error('The view only shows its document: its options have no `transforms`.')
  }

  getOption<Key extends keyof ViewOptions>(key: Key): ViewOptions[Key] {
    return this.options[key]
  }

  /** The last text is the one to show when nobody translates. */
  translate(namespace?: string, key?: string, text?: string): string {
    return this.options.translate?.(namespace, key, text) ?? text ?? ''
  }

  getViewport(): Viewport {
    const given = this.options.getViewport?.()
    if (given) return given
    const right = this.doc.getAttrValue<number>('cx') || 0
    const bottom = this.doc.getAttrValue<number>('cy') || 0
    return { left: 0, top: 0, right, bottom }
  }

  isPermission(name: string): boolean {
    const plugin = this.getPlugin('permission')
    return plugin ? plugin.isPermission(name) : name === 'previewable'
  }

  isWritable(): boolean {
    return this.isPermission('writable')
  }

  isCommentable(): boolean {
    return this.isPermission('commentable')
  }

  isReadable(): boolean {
    return this.isPermission('readable')
  }

  // Plugins

  /** Builds the plugins. Each may count on those before it in the list, and once it binds events on all. */
  initPlugins(plugins: readonly PluginSpec[], configs?: PluginConfigs): void {
    const specs = plugins.map(spec =>
      spec.config(configs?.[spec.getGroupName()]).config(configs?.[spec.getName()]),
    )
    for (const spec of specs) this.#addSubscriptions(spec)
    for (const spec of specs) this.attachPlugin(spec)
    for (const spec of specs) spec.get(this)?.init()
  }

  #addSubscriptions(spec: PluginSpec): void {
    const table: Record<string, unknown> = this.on
    for (const [event, subscription] of Object.entries(spec.getSubscriptions() ?? {})) {
      if (table[event]) {
        throw new RangeError(
          `Plugin subscription \`${event}\` of plugin \`${spec.getName()}\` conflicts.`,
        )
      }
      table[event] = subscription
    }
  }

  attachPlugin(spec: PluginSpec): EditorPlugin {
    const name = spec.getName()
    const group = spec.getGroupName()
    if (this.plugin[name] || (group && this.plugin[group])) {
      throw new RangeError(
        `Plugin \`${name}\` or plugin group \`${group}\` has already been attached.`,
      )
    }
    const plugin = spec.attach(this)
    this.plugin[name] = plugin
    if (group) this.plugin[group] = plugin
    return plugin
  }

  detachPlugin(spec: PluginSpec): void {
    spec.detach(this)
    delete this.plugin[spec.getName()]
    delete this.plugin[spec.getGroupName()]
  }

  destroyPlugins(): void {
    for (const plugin of new Set(Object.values(this.plugin))) plugin?.destroy()
  }

  get operator(): ViewPlugins['operator']['operators'] | undefined {
    return this.getPlugin('operator')?.operators
  }

  getOperator(name: string): object | undefined {
    return this.getPlugin('operator')?.getOperator(name)
  }

  getAction(name: string): object | undefined {
    return this.getPlugin('operator')?.getAction(name)
  }

  // Focus and scrolling

  /** With `includeAsyncFocus`, also when the next flush will give it the focus. */
  hasFocus({ includeAsyncFocus }: { readonly includeAsyncFocus?: boolean } = {}): boolean {
    if (includeAsyncFocus && this.operation?.focus) return true
    return this.getPlugin('input')?.hasFocus() ?? false
  }

  doFocus(): void {
    this.getPlugin('input')?.focus()
  }

  focus(immediate?: boolean): void {
    if (immediate) this.doFocus()
    else this.ensureOperation().focus = true
  }

  cancelFocus(): void {
    if (this.operation) this.operation.focus = false
  }

  scrollIntoView(target: number | true = true, options?: object): void {
    const operation = this.ensureOperation()
    operation.scrollIntoView = target
    operation.scrollOptions = options
  }

  doScroll(target: number | MultiSelection, options?: object): void {
    this.getPlugin('scroll')?.scroll(target, options)
  }

  /** Whether the element shows, or can be made to: the page that it is on may be hidden. */
  ensureDOMVisible(element: Node, showPage?: boolean): boolean {
    if (isDisplayed(element)) return true
    if (!showPage || this.schema.name !== 'document') return false
    const target = isElementNode(element) ? element : element.parentElement
    const pages = this.getPlugin('page_display')
    return pages && target ? pages.showPageByChild(target) : true
  }

  // Elements

  get(element: Node | null, instance?: PmElement): PmElement | undefined {
    return PmElement.get(element, instance)
  }

  fly(element: Node | null, instance?: PmElement): PmElement | undefined {
    return PmElement.fly(element, instance)
  }

  // Printing

  /** Plugins prepare the view for printing and put it back afterwards, whatever the callback does. */
  async print<Options, Result>(
    options: Options,
    callback: (options: Options) => Result | Promise<Result>,
  ): Promise<Result> {
    try {
      await this.dispatchEvent('beforePrint', undefined, options)
    } catch (error) {
      logger.error('Failed to handle preprocessing before print.', error)
    }
    try {
      await this.nextTick()
      return await callback(options)
    } finally {
      try {
        await this.dispatchEvent('afterPrint', undefined, options)
      } catch (error) {
        logger.error('Failed to handle postprocessing after print.', error)
      }
    }
  }
}

function findDocument({ schema: given, doc }: ViewOptions): RootNode {
  const schema = given ?? doc?.type.schema
  if (!schema) throw new RangeError('You must specify a schema in options.')
  if (!doc) return schema.nodeType('doc').createFilled() as RootNode
  if (doc.type.schema === schema) return doc
  throw new RangeError("Given schema does not correspond to doc's schema")
}
