import type { Mark } from '../marks/mark.ts'
import type { Node } from '../nodes/node.ts'
import type { KindName } from '../schema/kinds.ts'
import type { RenderOptions } from '../schema/render-options.ts'
import type { DomRenderPass } from './dom-render-pass.ts'

/** One step of a rendering. The sizes of all records of a node add up to its node size. */
export interface RenderRecord {
  readonly node: Node
  /** the outermost element of the node; null when its type renders nothing or it isn't attached yet */
  readonly dom: Element | null
  readonly pos: number
  /** how many positions of the document are done with this step */
  readonly size: number
}

/** A node that was drawn inside another after that one was attached. */
export interface RenderChange {
  readonly node: Node
  readonly dom: Element
  readonly pos: number
  /** from the start of the outer node's content */
  readonly offset: number
}

/** `pos` is where the node starts in the document, `offset` where in its parent's content. */
type NodeHook<R = void> = (
  node: Node,
  element: Element,
  pos: number,
  offset: number,
  pass: DomRenderPass,
) => R

/** When a drawing in slices pauses. Without a preset it does after each record. */
export type StopThreshold =
  | ((record: RenderRecord) => unknown)
  | {
      readonly preset?: 'time' | 'size'
      /** ms for "time", positions of the document for "size" */
      readonly value?: number
      /** ms that later slices may take while nobody does anything; only the view, which has a timer, goes by it */
      readonly longest?: number
    }

export interface RenderPassOptions extends RenderOptions {
  /** where the rendered content starts */
  readonly pos?: number
  /** of a node in its parent */
  readonly offset?: number

  /** before a child node is drawn */
  readonly onBeforeRender?: (node: Node) => void
  /** after the element for a node's content was built: that, and the node's outermost element */
  readonly onChildContainer?: (container: Element, root: Element) => void
  /** gives the element to use for the node */
  readonly onRender?: NodeHook<Element>
  /** gives the element to use once the marks are around it */
  readonly onAfterRender?: NodeHook<Element>
  /** when the node was attached, and again for everything drawn inside it later */
  readonly onChange?: (
    node: Node,
    element: Element,
    pos: number,
    offset: number,
    change: RenderChange | undefined,
    pass: DomRenderPass,
  ) => void
  /** once the node and all of its content is there */
  readonly onAfterChildRender?: NodeHook
  readonly onMarkRender?: (mark: Mark, element: Element, pass: DomRenderPass) => void

  /**
   * Whether each inline node gets mark elements of its own, as it does by default, or shares them
   * with its neighbours. A function also hears of every finished inline node.
   */
  readonly renderInlineFlat?:
    | boolean
    | ((node: Node, element: Element, pos: number, offset: number, ranges: unknown) => void)
  /** handed on to that function */
  readonly ranges?: unknown
  /** gives the element that takes the node's children, asked again for each of them */
  readonly overrideChildContainer?: (node: Node, root: Element, container: Element) => Element
  /** the nodes whose content may be drawn after the node itself is attached: a predicate, or a kind of node */
  readonly filterContentProgressiveRenderable?: KindName | ((node: Node) => boolean)
  /** the children of such nodes that are themselves drawn child by child, as long tables are */
  readonly filterSteppable?: (node: Node) => boolean
  /** the nodes whose content isn't drawn, because nobody would see it */
  readonly filterUnseen?: (node: Node) => boolean
  /** pause after each top-level child, not just once after all of them */
  readonly progressiveRenderContent?: boolean
  readonly progressiveStopThreshold?: StopThreshold | null
}
