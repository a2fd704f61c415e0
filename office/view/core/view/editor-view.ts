// Gives elements `$node`, and nodes `dom_node`.
import '../pm-element/element-accessors.ts'
import { measureVariables } from '#common/text/engine-measures.ts'
import type { EditorTransform } from '#office/editing/transforms/editor-transform.ts'
import type { CommentJson } from '#office/model/comments/comment.ts'
import type { CommentStore } from '#office/model/comments/comment-store.ts'
import { TrackingCommentStore } from '#office/model/comments/tracking-comment-store.ts'
import { elementOf } from '#office/model/dom/tree.ts'
import { isDisplayed } from '#office/model/dom/visibility.ts'
import type { HandlerOptions } from '#office/model/lists/handler-list.ts'
import type { MarkSet } from '#office/model/marks/mark-set.ts'
import type { MixinBase } from '#office/model/mixins/mixin-base.ts'
import type { RootNode } from '#office/model/nodes/root-node.ts'
import { renderDomSpec } from '#office/model/rendering/render-dom-spec.ts'
import { type AnySelection, EditorStateBase } from '#office/model/selection/editor-state-base.ts'
import type { MultiSelection } from '#office/model/selection/multi-selection.ts'
import type { SingleSelection } from '#office/model/selection/single-selection.ts'
import { FlushLoop, type StatusComponent } from '../flush/flush-loop.ts'
import { FlushRequest } from '../flush/flush-request.ts'
import { FlushTicks } from '../flush/flush-ticks.ts'
import { PendingChanges } from '../flush/pending-changes.ts'
import { RangeMarking } from '../marked-ranges/range-marking.ts'
import type { EditorPlugin } from '../plugin-host/editor-plugin.ts'
import type { AnySubscription, TypedTarget } from '../plugin-host/listener-target.ts'
import {
  mergeConfigs,
  mergePluginConfigs,
  type PluginConfigs,
} from '../plugin-host/plugin-configs.ts'
import type { PluginSpec } from '../plugin-host/plugin-spec.ts'
import { attachPlugin, detachPlugin, initPlugins } from '../plugin-host/plugins-of-view.ts'
import type { PluginName, ViewPlugins } from '../plugin-host/view-plugins.ts'
import { contentClass } from '../pm-element/element-kinds.ts'
import { PmElement } from '../pm-element/pm-element.ts'
import { HelperStore } from './helper-store.ts'
import { LocalSteps } from './local-steps.ts'
import { PendingTransform } from './pending-transform.ts'
import { printView } from './print-view.ts'
import { markSelectedNode } from './selected-node-marker.ts'
import { ViewAttention } from './view-attention.ts'
import { createEventTable, type ViewEvent, type ViewListeners } from './view-events.ts'
import type { ViewOptions } from './view-options.ts'
import { type SharedMembers, shareMembers, type ViewParts } from './view-parts.ts'
import { ViewSettings } from './view-settings.ts'
import { ViewStates } from './view-states.ts'

/**
 * One document on the page. Its parts decide when to draw, hold the state and change it; those of their
 * members that others use are the view's own, too (`ViewParts`). All that can be seen is the work of plugins,
 * which call the view `pm`.
 */
export class EditorView
  extends (EditorStateBase as typeof EditorStateBase & MixinBase<SharedMembers>)
  implements ViewParts, TypedTarget<ViewListeners>
{
  static readonly mergePluginConfigs = mergePluginConfigs
  static readonly mergeConfigs = mergeConfigs

  declare readonly listenerTypes: ViewListeners
  readonly on = createEventTable()
  /** by name and, where it has one, by the name of its group, in the order in which they were attached */
  readonly plugin: Record<string, EditorPlugin | undefined> = Object.create(null)
  readonly ticks = new FlushTicks(this)
  readonly changes = new PendingChanges(this)
  readonly flushRequest = new FlushRequest(this)
  readonly flushing = new FlushLoop(this, this.ticks)
  readonly marking = new RangeMarking(this)
  readonly attention = new ViewAttention(this)
  readonly pending = new PendingTransform(this)
  readonly helperStore = new HelperStore(this)
  readonly settings: ViewSettings
  readonly states: ViewStates
  readonly localSteps = new LocalSteps(this)
  status: StatusComponent | undefined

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
    // Without a selection: that comes once the fields are there.
    super(doc, TrackingCommentStore.from(doc, options.comments))
    this.settings = new ViewSettings(this, options)
    this.states = new ViewStates(this, (...local) => super._setState(...local))

    const { schema } = this
    // Viewers have none: readers select with the browser. By `super`, as nobody is to be told of a change.
    if (options.transforms) super._select(schema.getInitialSelection(doc))
    this.content = renderDomSpec([
      'div',
      {
        class: contentClass,
        'pm-container': 'true',
        inline_style: schema.getDefaultContentStyles(),
      },
    ]) as HTMLElement
    this.wrapper = renderDomSpec(['div', { class: 'DocEngine' }, this.content]) as HTMLElement
    for (const [name, value] of Object.entries(measureVariables)) {
      this.wrapper.style.setProperty(name, value)
    }
    const { place } = options
    if (typeof place === 'function') place(this.wrapper)
    else place?.appendChild(this.wrapper)

    this.root.addEventListener('visibilitychange', this.flushRequest.updateScheduleTimer)
    // Apps count on the class in documents, and on slides without it.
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
    this.flushing.end()
    this.root.removeEventListener('visibilitychange', this.flushRequest.updateScheduleTimer)
    this.destroyHelpers()
    this.destroyPlugins()
    this.dispatchEvent('destroy')
    // The shared handle points to what was drawn last, and would keep all of the document in memory.
    PmElement.fly(this.root.body)
  }

  /** Maps between positions, page elements and the screen. Viewers have it from their first highlight on. */
  get dompos(): ViewPlugins['dompos'] | undefined {
    return this.getPlugin('dompos')
  }

  /** The document that the view stands in when it is first asked for, else the page's own. */
  get root(): Document {
    this.#root ??= this.wrapper.isConnected ? this.wrapper.ownerDocument : document
    return this.#root
  }

  // Events

  getEventSubscription(name: string, required: true): AnySubscription
  getEventSubscription(name: string, required?: boolean): AnySubscription | undefined
  getEventSubscription(name: string, required = false): AnySubscription | undefined {
    const subscription = this.on[name]
    if (!subscription && required) throw new Error(`There is no subscription named \`${name}\`.`)
    return subscription
  }

  hasEventListener(name: ViewEvent): boolean {
    return this.getEventSubscription(name)?.hasHandler() ?? false
  }

  addEventListener<Name extends ViewEvent>(
    name: Name,
    handler: ViewListeners[Name],
    options?: HandlerOptions,
  ): void {
    this.getEventSubscription(name, true).add(handler as never, options)
  }

  removeEventListener<Name extends ViewEvent>(name: Name, handler: ViewListeners[Name]): void {
    this.getEventSubscription(name, true).remove(handler as never)
  }

  /** Gives what the event's kind makes of the answers; nothing for most. */
  dispatchEvent<Name extends ViewEvent>(
    name: Name,
    ...args: Parameters<ViewListeners[Name]>
  ): ReturnType<ViewListeners[Name]> {
    const subscription = this.getEventSubscription(name, true)
    return subscription.dispatch(...(args as never[])) as ReturnType<ViewListeners[Name]>
  }

  // Plugins

  /** By its name or that of its group. */
  getPlugin<Name extends PluginName>(name: Name): ViewPlugins[Name] | undefined {
    return this.plugin[name] as ViewPlugins[Name] | undefined
  }

  /** Builds the plugins. Each may count on those before it in the list, and once it binds events on all. */
  initPlugins(plugins: readonly PluginSpec[], configs?: PluginConfigs): void {
    initPlugins(this, plugins, configs)
  }

  attachPlugin(spec: PluginSpec): EditorPlugin {
    return attachPlugin(this, spec)
  }

  detachPlugin(spec: PluginSpec): void {
    detachPlugin(this, spec)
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

  // State. Apps know the master state by two spellings.

  get master_doc(): RootNode {
    return this.masterDoc
  }

  get master_comment_store(): CommentStore {
    return this.masterCommentStore
  }

  // Selection

  override get selection(): SingleSelection {
    assertSelectionSet(this.currentRange)
    return this.currentRange
  }

  override get multiSelection(): MultiSelection {
    assertSelectionSet(this.currentSelection)
    return this.currentSelection
  }

  get masterMultiSelection(): MultiSelection | undefined {
    const mapping = this.getStateMapping(true)
    return mapping ? this.multiSelection.map(this.masterDoc, mapping) : this.multiSelection
  }

  /** The root that the page shows, which a pending operation still holds. */
  get showDoc(): RootNode {
    return this.operation?.doc ?? this.doc
  }

  protected override _select(selection: MultiSelection | null, preserveMarks?: boolean): void {
    this.ensureOperation().selectionChanged = true
    super._select(selection, preserveMarks)
    this.dispatchEvent('selectionChange', selection)
  }

  override setStoredMarks(marks: MarkSet | null): MarkSet | null {
    const isChanged = marks !== this.getStoredMarks()
    super.setStoredMarks(marks)
    if (isChanged) this.dispatchEvent('activeMarkChange')
    return marks
  }

  /** Also drops all marked ranges, and the steps that only this view sees. */
  override setState(
    doc: RootNode,
    comments?: readonly CommentJson[] | CommentStore | null,
    selection?: AnySelection | null,
  ): void {
    this.states.setState(doc, comments, selection)
  }

  get tr(): EditorTransform {
    return this.ensureTransform()
  }

  /** Whether the element shows. With `showPage`, a hidden page that it is on is shown first. */
  ensureDOMVisible(element: Node, showPage?: boolean): boolean {
    if (isDisplayed(element)) return true
    if (!showPage || this.schema.name !== 'document') return false
    const target = elementOf(element)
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
  print<Options, Result>(
    options: Options,
    callback: (options: Options) => Result | Promise<Result>,
  ): Promise<Result> {
    return printView(this, options, callback)
  }
}

shareMembers(EditorView)

function findDocument({ schema: given, doc }: ViewOptions): RootNode {
  const schema = given ?? doc?.type.schema
  if (!schema) throw new RangeError('You must specify a schema in options.')
  if (!doc) return schema.nodeType('doc').createFilled() as RootNode
  if (doc.type.schema === schema) return doc
  throw new RangeError("Given schema does not correspond to doc's schema")
}

/** Whoever reads the selection of a view may count on it. */
function assertSelectionSet<Value>(value: Value | null | undefined): asserts value is Value & {} {
  if (value == null) throw new Error('Selection is not set.')
}
