/*
 * Lets plugins and the view's options take part in a drawing. A listener is filed in the table of
 * its hook, under the node or mark types that its checker picks, and each step of the drawing
 * dispatches by the name of the type at hand. The hooks "render" and "childContainer" give back an
 * element with which the drawing goes on; the other steps drop what comes back. A change also
 * counts up the element's version and may have it measured before its listeners run.
 */
import type { HandlerOptions } from '#office/model/lists/handler-list.ts'
import type { Mark } from '#office/model/marks/mark.ts'
import type { Node } from '#office/model/nodes/node.ts'
import type { DomRenderPass } from '#office/model/rendering/dom-render-pass.ts'
import { logger } from '../logger.ts'
import { EditorPlugin } from '../plugin-host/editor-plugin.ts'
import type { TypedTarget } from '../plugin-host/listener-target.ts'
import { ensureRecord } from '../pm-element/element-record.ts'
import { PmElement } from '../pm-element/pm-element.ts'
import type { EditorView } from '../view/editor-view.ts'
import {
  createHookTables,
  type DrawHook,
  type DrawListeners,
  type HookTable,
  type HookTables,
  type HookTypeChecker,
} from './draw-hooks.ts'

export interface DrawHookOptions extends HandlerOptions {
  /** the node or mark types to handle: a kind's name or a predicate */
  readonly checker?: HookTypeChecker
}

export interface HookedDrawingOptions {
  readonly hooks?: {
    readonly [Hook in DrawHook]?: readonly {
      readonly checker: HookTypeChecker
      readonly handler: DrawListeners[Hook]
      readonly options?: HandlerOptions
    }[]
  }
}

/** After the hooks of plugins, which come without a priority. */
const defaultHookPriority = -100

/** Has plugins take part in every step of a drawing. */
export abstract class HookedDrawing<Options extends HookedDrawingOptions = HookedDrawingOptions>
  extends EditorPlugin<Options>
  implements TypedTarget<DrawListeners>
{
  declare readonly listenerTypes: DrawListeners
  readonly hooks: HookTables

  constructor(view: EditorView, options: Options) {
    super(view, options)
    // The tables must exist before the loop below, because `addEventListener` looks them up in
    // `this.hooks`.
    this.hooks = createHookTables(view.schema)
    for (const [hook, entries] of Object.entries(options.hooks ?? {})) {
      for (const { checker, handler, options: given } of entries ?? []) {
        // The order in this object matters: a priority among the given options replaces -100,
        // while the entry's own checker replaces any found in them. An entry with `{ priority: 5
        // }` is added at 5, one without options at -100.
        this.addEventListener(hook, handler, { priority: defaultHookPriority, ...given, checker })
      }
    }
  }

  addEventListener(
    hook: string,
    handler: (...args: never[]) => unknown,
    options: DrawHookOptions = {},
  ): void {
    const { checker } = options
    // Wrong input is logged and dropped, not thrown: without a checker nothing is added, and the
    // caller gets no sign of it.
    if (!checker) {
      logger.error(`Given draw hook checker is invalid: ${checker}`)
      return
    }
    this.#tableOf(hook)?.add(checker, handler, options)
  }

  /**
   * Takes no checker, only the handler, so the caller has to keep the very function that it added.
   */
  removeEventListener(hook: string, handler: (...args: never[]) => unknown): void {
    this.#tableOf(hook)?.remove(handler)
  }

  #tableOf(hook: string): HookTable | undefined {
    // Looks at own keys only, so that an inherited name such as `toString` isn't taken for a hook.
    if (Object.hasOwn(this.hooks, hook)) return this.hooks[hook as DrawHook]
    logger.error(`Given draw hook type is invalid: ${hook}`)
    return undefined
  }

  /** What comes back depends on the hook. */
  hook<Hook extends DrawHook>(
    hook: Hook,
    typeName: string,
    args: Parameters<DrawListeners[Hook]>,
  ): unknown {
    return this.hooks[hook].dispatch(typeName, args)
  }

  hookRender(element: Element, node: Node, pass: DomRenderPass, pos: number): Element {
    // The cast checks nothing. The draw plugin sets attributes on this result, so handlers have to
    // leave an element here.
    return this.hook('render', node.name, [element, node, pass, pos]) as Element
  }

  hookAfterRender(node: Node, element: Element, pass: DomRenderPass, pos: number): void {
    this.hook('afterRender', node.name, [node, element, pass, pos])
  }

  hookChildContainer(node: Node, element: Element, container: Element): Element {
    return this.hook('childContainer', node.name, [node, element, container]) as Element
  }

  hookAfterChildRender(node: Node, element: Element, pass: DomRenderPass, pos: number): void {
    this.hook('afterChildRender', node.name, [node, element, pass, pos])
  }

  hookRedraw(node: Node, element: Element, pos: number): void {
    this.hook('redraw', node.name, [node, element, pos])
  }

  /**
   * The element shows something else: it gets a new version, and is measured. What the last two arguments mean, the hook
   * "change" in `draw-hooks.ts` says.
   */
  hookChange(
    node: Node,
    element: Element,
    posOrChanged: number | readonly Element[],
    added?: readonly Element[],
  ): void {
    if (!node.isText && !node.is('RootType')) {
      const record = ensureRecord(element)
      // A record without a version counts as 0, so the first change makes it 1. Texts and the root
      // are left out of the count.
      record.version = (record.version ?? 0) + 1
    }
    // A body that gets one block after the other is summed up once, when it is complete.
    if (!added) this.syncDrawSize(node, element)
    // Comes last, so that handlers already find the new version.
    this.hook('change', node.name, [node, element, posOrChanged, added])
  }

  hookEvent(node: Node, element: Element): void {
    this.hook('event', node.name, [node, element])
  }

  hookMarkRender(element: Element, mark: Mark, pass: DomRenderPass): void {
    this.hook('markRender', mark.name, [element, mark, pass])
  }

  protected syncDrawSize({ type }: Node, element: Element): void {
    if (type.needHeightCalculating) new PmElement(element).syncDrawSize()
  }
}
