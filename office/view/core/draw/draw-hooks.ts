import { PipelineSubscription, Subscription } from '#office/model/lists/handler-list.ts'
import type { Mark } from '#office/model/marks/mark.ts'
import type { MarkType } from '#office/model/marks/mark-type.ts'
import type { Node } from '#office/model/nodes/node.ts'
import type { DomRenderPass } from '#office/model/rendering/dom-render-pass.ts'
import type { KindName } from '#office/model/schema/kinds.ts'
import type { NodeType } from '#office/model/schema/node-type.ts'
import type { Schema } from '#office/model/schema/schema.ts'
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
   * Children came or went. When the node is drawn for the first time: its position, and the child that was
   * added later than the node itself. When it is redrawn: those of its segments or pages in which something
   * changed.
   */
  change: (
    node: Node,
    element: Element,
    posOrChanged: number | readonly Element[],
    added?: readonly Element[],
  ) => void
  afterChildRender: (node: Node, element: Element, pass: DomRenderPass, pos: number) => void
  redraw: (node: Node, element: Element, pos: number) => void
  event: (node: Node, element: Element) => void
  markRender: (element: Element, mark: Mark, pass: DomRenderPass) => void
}

export type DrawHook = keyof DrawListeners

export type HookTypeChecker = KindName | ((type: NodeType & MarkType) => boolean)

/** For each hook the handlers by the name of the node or mark type. */
export type HookTables = Readonly<Record<DrawHook, Readonly<Record<string, AnySubscription>>>>

const plain = () => new Subscription()

const createHandlerList: Readonly<Record<DrawHook, () => AnySubscription>> = {
  render: () =>
    new PipelineSubscription({ pipelineTransformer: (result, previous) => result ?? previous }),
  afterRender: plain,
  childContainer: () => new PipelineSubscription({ pipelineParameterIndex: 2 }),
  change: plain,
  afterChildRender: plain,
  redraw: plain,
  event: plain,
  markRender: plain,
}

export function createHookTables({ nodes, marks }: Schema): HookTables {
  const tables: Record<string, Record<string, AnySubscription>> = {}
  for (const [hook, createList] of Object.entries(createHandlerList)) {
    const table: Record<string, AnySubscription> = Object.create(null)
    for (const name of Object.keys(hook === 'markRender' ? marks : nodes))
      table[name] = createList()
    tables[hook] = table
  }
  return tables as HookTables
}
