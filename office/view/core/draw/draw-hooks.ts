import {
  type HandlerOptions,
  PipelineSubscription,
  Subscription,
} from '#office/model/lists/handler-list.ts'
import type { Mark } from '#office/model/marks/mark.ts'
import type { MarkType } from '#office/model/marks/mark-type.ts'
import type { Node } from '#office/model/nodes/node.ts'
import type { DomRenderPass } from '#office/model/rendering/dom-render-pass.ts'
import type { KindName } from '#office/model/schema/kinds.ts'
import type { NodeType } from '#office/model/schema/node-type.ts'
import type { Schema } from '#office/model/schema/schema.ts'
import { TypeBase } from '#office/model/schema/type-base.ts'
import type { AnySubscription } from '../plugin-host/listener-target.ts'

/** What plugins may do to each node and mark that is drawn, in the order in which it happens. */
export interface DrawListeners {
  /** gives the element to use in place of the node's own, or nothing */
  render: (
    element: Element,
    node: Node,
    pass: DomRenderPass,
    pos: number,
  ) => Element | null | undefined
  /** once the marks are around it */
  afterRender: (node: Node, element: Element, pass: DomRenderPass, pos: number) => void
  /** gives the element that takes the node's children */
  childContainer: (node: Node, element: Element, container: Element) => Element
  /**
   * Children came or went. While the node is drawn for the first time, the third argument is its position, and `added`
   * has the child that joined it in a later slice. After a redraw, the third argument has those of the node's segments or
   * pages in which something changed.
   */
  change: (
    node: Node,
    element: Element,
    posOrChanged: number | readonly Element[],
    added?: readonly Element[],
  ) => void
  afterChildRender: (node: Node, element: Element, pass: DomRenderPass, pos: number) => void
  /** once the node is drawn anew with all that is in it */
  redraw: (node: Node, element: Element, pos: number) => void
  /** for listeners on the element; called for each further element of the node, too, such as its copies on pages */
  event: (node: Node, element: Element) => void
  markRender: (element: Element, mark: Mark, pass: DomRenderPass) => void
}

export type DrawHook = keyof DrawListeners

export type HookTypeChecker = KindName | ((type: NodeType & MarkType) => boolean)

export type HookTables = Readonly<Record<DrawHook, HookTable>>

interface HookEntry {
  readonly accepts: (type: never) => boolean
  readonly handler: (...args: never[]) => unknown
  readonly options: HandlerOptions
}

/**
 * The handlers of one hook by the name of the node or mark type. Those of a type are gathered when it is first
 * drawn: a document uses few of them, and has to show soon.
 */
export class HookTable {
  readonly #types: Schema['nodes'] | Schema['marks']
  readonly #createList: () => AnySubscription
  /** in the order in which they were added */
  #entries: readonly HookEntry[] = []
  readonly #lists = new Map<string, AnySubscription>()

  constructor(types: Schema['nodes'] | Schema['marks'], createList: () => AnySubscription) {
    this.#types = types
    this.#createList = createList
  }

  add(checker: HookTypeChecker, handler: HookEntry['handler'], options: HandlerOptions): void {
    const entry = { accepts: TypeBase.ensureFilter<never>(checker), handler, options }
    this.#entries = [...this.#entries, entry]
    for (const [typeName, list] of this.#lists) this.#addTo(list, typeName, entry)
  }

  remove(handler: HookEntry['handler']): void {
    this.#entries = this.#entries.filter(entry => entry.handler !== handler)
    for (const list of this.#lists.values()) list.remove(handler as never)
  }

  /** What comes back depends on the hook. */
  dispatch(typeName: string, args: readonly unknown[]): unknown {
    return this.#handlersOf(typeName).dispatch(...(args as never[]))
  }

  #handlersOf(typeName: string): AnySubscription {
    let list = this.#lists.get(typeName)
    if (!list) {
      list = this.#createList()
      this.#lists.set(typeName, list)
      for (const entry of this.#entries) this.#addTo(list, typeName, entry)
    }
    return list
  }

  #addTo(list: AnySubscription, typeName: string, { accepts, handler, options }: HookEntry): void {
    const type = this.#types[typeName]
    if (type && accepts(type as never)) list.add(handler as never, options)
  }
}

const plain = () => new Subscription()

const createHandlerList: Readonly<Record<DrawHook, () => AnySubscription>> = {
  render: () =>
    new PipelineSubscription({ pipelineTransformer: (result, previous) => result ?? previous }),
  afterRender: plain,
  // Each handler gets the container, the third argument, as the one before it left it.
  childContainer: () => new PipelineSubscription({ pipelineParameterIndex: 2 }),
  change: plain,
  afterChildRender: plain,
  redraw: plain,
  event: plain,
  markRender: plain,
}

export function createHookTables({ nodes, marks }: Schema): HookTables {
  const tables = Object.entries(createHandlerList).map(([hook, createList]) => [
    hook,
    new HookTable(hook === 'markRender' ? marks : nodes, createList),
  ])
  return Object.fromEntries(tables)
}
