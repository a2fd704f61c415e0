import { isEqual } from 'es-toolkit'
import { own } from '#common/own.ts'
import { randomId } from '#common/random-id.ts'
import type { AttrValues } from '../attrs/attr-values.ts'
import { type MarkSet, noMarks, sameSet } from '../marks/mark-set.ts'
import type { NodeType } from '../schema/node-type.ts'
import type { GlobalState } from '../state/global-state.ts'
import { type RaisedChildren, reportRaised } from '../state/raised-children.ts'
import { RENDER_NONE, STATE_NONE, STATE_UPDATE } from '../state/ranks.ts'
import { Fragment, type NodesLike } from './fragment.ts'
import type { Node } from './node.ts'
import { NodeWithMarks } from './node-with-marks.ts'

/** What a node means where it stands, as the update functions of its type worked it out. */
export type LocalState = Record<string, unknown>

/**
 * State records are never made or copied by spreading: V8 gives each result a hidden class of its own, which
 * takes more memory than the record.
 */
export function copyState(state: LocalState): LocalState {
  return Object.assign({}, state)
}

export interface NodeOptions {
  readonly state?: LocalState
  readonly state_rank?: number
  readonly render_rank?: number
  /** of root nodes */
  readonly global_state?: GlobalState
}

export interface NodeCopyOptions extends NodeOptions {
  /** changes of a list attribute may name its elements by index */
  readonly loose?: boolean
  /** only what copies carry of the old attributes */
  readonly filter_copyable?: boolean
}

/** Text nodes hold their text in place of a fragment. */
export type NodeContent = Fragment | string

type NodeClass<N> = new (
  type: NodeType,
  attrs: AttrValues,
  content: NodeContent,
  marks: MarkSet,
  options: NodeOptions,
) => N

/**
 * What a node holds. Type, attributes, content and marks never change; the derived state, the ranks and
 * the element that shows the node do. There are hundreds of thousands of nodes, so neither this class nor
 * those around it have `#private` members, which take more memory than others.
 */
export abstract class NodeBase extends NodeWithMarks {
  readonly content: Fragment
  override readonly marksRaw: MarkSet
  /** absent for types without `enableLocalAttrs` */
  state: LocalState | undefined
  /** one of `STATE_NONE` to `STATE_REDRAW`: what the next update of the derived state has to do here */
  state_rank: number
  /** one of `RENDER_NONE` to `RENDER_REDRAW`: what has to be drawn again */
  render_rank: number
  raisedChildren: RaisedChildren = null
  /** the element that shows the node, once it is drawn */
  dom: Element | null = null

  constructor(
    type: NodeType,
    attrs: AttrValues,
    content?: NodeContent | null,
    marks?: MarkSet | null,
    options?: NodeOptions,
  ) {
    super(type, attrs)
    const hasState = type.enableLocalAttrs
    this.content = content && typeof content !== 'string' ? content : Fragment.empty
    this.marksRaw = marks ?? noMarks
    this.state = hasState && options?.state ? copyState(options.state) : undefined
    this.state_rank = hasState ? (options?.state_rank ?? STATE_UPDATE) : STATE_NONE
    this.render_rank = options?.render_rank ?? RENDER_NONE
    type.nodeConstructor(this, options)
    if (hasState) this.state ??= type.createDefaultLocalAttrs(this)
  }

  override getContent(): readonly Node[] {
    return this.content.content
  }

  override getContentSize(): number {
    return this.content.size
  }

  /** Names this very object; copies get their own. Made when first asked for: few nodes ever are. */
  get node_id(): string {
    requireState(this)
    const id = nodeIds.get(this) ?? randomId()
    nodeIds.set(this, id)
    return id
  }

  get localAttrs(): LocalState {
    return requireState(this)
  }

  set localAttrs(state: LocalState) {
    requireState(this)
    this.state = state
  }

  override getState<V = unknown>(key: string): V | undefined
  override getState<V>(key: string, fallback: V): V
  override getState(key: string, fallback?: unknown): unknown {
    return this.state?.[key] ?? fallback
  }

  setState(key: string, value: unknown): void {
    requireState(this)[key] = value
  }

  getDOM(): Element | null {
    return this.dom
  }

  setDOM(dom: Element | null): void {
    this.dom = dom
  }

  getStateRank(): number {
    return this.state_rank
  }

  setStateRank(rank: number): void {
    if (this.state_rank === STATE_NONE && rank > STATE_NONE) reportRaised(this)
    this.state_rank = rank
  }

  setMinStateRank(rank: number): void {
    if (this.state_rank < rank) this.setStateRank(rank)
  }

  setMaxStateRank(rank: number): void {
    if (this.state_rank > rank) this.state_rank = rank
  }

  getRenderRank(): number {
    return this.render_rank
  }

  setRenderRank(rank: number): void {
    this.render_rank = rank
  }

  setMinRenderRank(rank: number): void {
    if (this.render_rank < rank) this.render_rank = rank
  }

  setMaxRenderRank(rank: number): void {
    if (this.render_rank > rank) this.render_rank = rank
  }

  resetRenderRank(): void {
    this.render_rank = RENDER_NONE
  }

  /** Without `attrs`, those are meant that a node has which is created without any. */
  hasMarkup(
    type: NodeType,
    attrs?: AttrValues | null,
    marks?: MarkSet | null,
    raw = false,
  ): boolean {
    if (this.type !== type) return false
    const given = attrs ?? type.getPresetAttrValues() ?? {}
    return (
      (this.attrs === given || isEqual(this.attrs, given)) &&
      sameSet(this.getMarks(raw), marks ?? noMarks)
    )
  }

  sameMarkup(other: NodeBase, raw = false): boolean {
    return this === other || this.hasMarkup(other.type, other.attrs, other.getMarks(raw), raw)
  }

  eq(other: NodeBase): boolean {
    return this === other || (this.sameMarkup(other, true) && this.content.eq(other.content))
  }

  /** Whether the node's own element looks different from that of the node before the change. */
  shouldRender(previous: NodeBase): boolean {
    if (this === previous) return false
    if (this.type !== previous.type || !sameSet(this.marks, previous.marks)) return true
    if (this.attrs === previous.attrs) return false
    return Object.entries(this.type.attrs).some(
      ([name, spec]) => !spec.hidden && !isEqual(own(this.attrs, name), own(previous.attrs, name)),
    )
  }

  /** What a copy takes over beside the content, attributes and marks. */
  defaultOptions(options?: NodeOptions): NodeOptions {
    return {
      state: this.state,
      state_rank: this.state_rank,
      render_rank: this.render_rank,
      ...options,
    }
  }

  protected rebuild(
    content: NodeContent,
    attrs: AttrValues,
    marks: MarkSet,
    options: NodeOptions,
  ): this {
    const Class = this.constructor as NodeClass<this>
    return new Class(this.type, attrs, content, marks, options)
  }

  /** The same node in the same place but for the changes: it keeps its own marks and its state ranks. */
  duplicate(
    content?: NodesLike | string,
    attrs?: AttrValues | null,
    marks: MarkSet = this.marksRaw,
  ): this {
    return this.rebuild(
      content == null ? this.content : asContent(content),
      this.type.copyAttrs(this.attrs, attrs),
      marks,
      this.defaultOptions(),
    )
  }

  /**
   * A node for another place: it takes along the marks in effect, and is due for an update unless
   * `stateRank` says otherwise; null keeps the current rank. Without content it is empty.
   */
  copy(
    content?: NodesLike | string,
    attrs?: AttrValues | null,
    stateRank: number | null = STATE_UPDATE,
    options?: NodeCopyOptions,
  ): this {
    const copied = this.defaultOptions(options)
    return this.rebuild(
      asContent(content),
      this.type.copyAttrs(this.attrs, attrs, options),
      this.marks,
      stateRank === null ? copied : { ...copied, state_rank: stateRank },
    )
  }

  copyWithAttrs(attrs: AttrValues): this {
    return this.copy(this.content, attrs)
  }

  copyWithContent(content: NodesLike): this {
    return this.copy(content)
  }

  duplicateWithAttrs(attrs: AttrValues): this {
    return this.duplicate(undefined, attrs)
  }

  duplicateWithContent(content: NodesLike): this {
    return this.duplicate(Fragment.from(content))
  }

  /** The node with these marks of its own. An inline node has no others until the next update finds what it inherits. */
  mark(marks: MarkSet = noMarks): this {
    if (sameSet(marks, this.marksRaw) && sameSet(this.marks, this.marksRaw)) return this
    return this.rebuild(this.content, this.attrs, marks, this.defaultOptions())
  }

  cut(from: number, to?: number): this {
    return this.copy(this.content.cut(from, to))
  }
}

const nodeIds = new WeakMap<NodeBase, string>()

function requireState({ state, name }: NodeBase): LocalState {
  if (state) return state
  throw new Error(`Local attrs is not enabled for type ${name}`)
}

function asContent(content: NodesLike | string): NodeContent {
  return typeof content === 'string' ? content : Fragment.from(content)
}
