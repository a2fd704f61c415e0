/*
 * Keeps a list of sibling nodes together with their total size, and derives changed lists from it
 * without touching the original. The content mixin does the lookups by index, offset and name,
 * reading the list through `getContent` and `getContentSize`. Edits build a new array and carry
 * the size along by differences where they can, so a wrong node size or total would spread to
 * later fragments. Whether neighbouring texts merge depends on the way in: `from`, `fromArray`,
 * `append` and `map` join them, while `create`, `fromJSON`, `cut` and `splice` do not.
 */
import { isList } from '#common/is-list.ts'
import { getDocument } from '../dom/documents.ts'
import type { JsonConversionOptions, JsonStreamWriter } from '../marks/json-conversion.ts'
import type { MixinBase } from '../mixins/mixin-base.ts'
import type { RenderOptions } from '../schema/render-options.ts'
import type { Schema } from '../schema/schema.ts'
import { emptyArray } from '../values/empty.ts'
import { normalizeIndex } from '../values/lists.ts'
import { type ChildRecord, ContentMixin } from './content-mixin.ts'
import { type DifferentEnds, findDiffEnd, findDiffStart } from './fragment-diff.ts'
import type { WalkMembers } from './installed-members.ts'
import { isText } from './is-text.ts'
import type { Node } from './node.ts'
import type { NodeJson } from './node-json.ts'

/** Everything that can stand for a list of nodes. */
export type NodesLike = Fragment | Node | readonly Node[] | null | undefined

export type ChildMapper = (node: Node, offset: number, index: number) => Node

/** Its arguments have another order than those of `NodeVisitor`. */
export type RangeVisitor = (node: Node, pos: number, parent: Node | null, index: number) => unknown

/**
 * The mixin needs a class to extend, and an empty one will do. Its `getContent` and
 * `getContentSize` throw until they are overridden below.
 */
const FragmentBase = ContentMixin(class {})

/** A list of sibling nodes. What changes it gives a new one, or the very same when nothing changes. */
export class Fragment extends (FragmentBase as typeof FragmentBase &
  MixinBase<WalkMembers<Fragment>>) {
  static readonly empty = new Fragment(emptyArray, 0)

  /**
   * Kept as given, not copied. Offsets of longer lists are cached under this very array, so
   * changing it in place would leave `findIndex` and `offsetAt` with old answers.
   */
  readonly content: readonly Node[]
  /** the node sizes of all children together */
  readonly size: number

  /**
   * A size that is passed in is not checked. It must equal the sum of the node sizes, because
   * range checks and cuts rely on it.
   */
  constructor(content: readonly Node[], size = sizeOf(content)) {
    super()
    this.content = content
    this.size = size
  }

  override getContent(): readonly Node[] {
    return this.content
  }

  override getContentSize(): number {
    return this.size
  }

  /** Neighbouring texts stay apart, unlike in `fromArray` and `from`. */
  static create(nodes: readonly Node[], size?: number): Fragment {
    return nodes.length > 0 ? new Fragment(nodes, size) : Fragment.empty
  }

  /** Neighbouring texts with the same markup become one. */
  static fromArray(nodes: readonly Node[]): Fragment {
    // The index of the first text that can join the one before it. Without such a pair the given
    // array itself is kept; otherwise the nodes before it are copied and the rest are added one by
    // one, so a run of three texts also ends up as one.
    const first = nodes.findIndex((node, i) => i > 0 && canMerge(nodes[i - 1]!, node))
    if (first === -1) return Fragment.create(nodes)

    const merged = nodes.slice(0, first)
    for (const node of nodes.slice(first)) appendNode(merged, node)
    return new Fragment(merged)
  }

  static from(nodes?: NodesLike): Fragment {
    if (!nodes) return Fragment.empty
    if (nodes instanceof Fragment) return nodes
    return isList(nodes) ? Fragment.fromArray(nodes) : new Fragment([nodes], nodes.nodeSize)
  }

  /** Texts without a letter, which some files hold, take up no position and are left out. */
  static fromJSON(schema: Schema, json?: readonly NodeJson[] | null): Fragment {
    if (!json?.length) return Fragment.empty
    const nodes: Node[] = []
    for (const child of json) if (!isEmptyText(child)) nodes.push(schema.nodeFromJSON(child))
    return Fragment.create(nodes)
  }

  static jsonFrom(json?: NodeJson | readonly NodeJson[] | null): readonly NodeJson[] {
    if (!json) return []
    return isList(json) ? json : [json]
  }

  [Symbol.iterator](): Generator<ChildRecord, void> {
    return this.iterateChildren()
  }

  /**
   * Visits what overlaps the range, at every depth. Returning false skips a node's content. `start` is the
   * position at which this fragment begins.
   */
  nodesBetween(
    from: number,
    to: number,
    visit: RangeVisitor,
    start = 0,
    parent: Node | null = null,
  ): void {
    // This comes before `findIndex`, which throws for offsets outside the content. A range that
    // only touches an edge of the content visits nothing.
    if (this.size === 0 || from >= this.size || to <= 0) return
    const first = this.findIndex(Math.max(from, 0)).index
    for (const { node, offset, index } of this.iterateChildren(first)) {
      if (offset >= to) return
      if (visit(node, start + offset, parent, index) === false || node.isEmpty) continue
      // A node's content begins one position after the node. For a range of 3 to 10 and a
      // paragraph of five letters at 7, `inner` is 8 and the range within becomes 0 to 2.
      const inner = offset + 1
      node.content.nodesBetween(
        Math.max(0, from - inner),
        Math.min(node.getContentSize(), to - inner),
        visit,
        start + inner,
        node,
      )
    }
  }

  cut(from: number, to = this.size): Fragment {
    if (from <= 0 && to >= this.size) return this
    if (from >= to || from >= this.size || to <= 0) return Fragment.empty

    const nodes: Node[] = []
    const first = this.findIndex(Math.max(from, 0)).index
    for (const { node, offset } of this.iterateChildren(first)) {
      if (offset >= to) break
      // Nodes that lie fully in the range are reused, so only those at the two edges are cut.
      const isWhole = from <= offset && to >= offset + node.nodeSize
      nodes.push(isWhole ? node : cutNode(node, from - offset, to - offset))
    }
    return Fragment.create(nodes)
  }

  cutByIndex(fromIndex: number, toIndex = this.childCount): Fragment {
    // Negative indexes are left to `slice`, which counts them from the end; a reversed range gives
    // the empty fragment.
    if (fromIndex === toIndex) return Fragment.empty
    if (fromIndex === 0 && toIndex === this.childCount) return this
    return Fragment.create(this.content.slice(fromIndex, toIndex))
  }

  /** Without the children from one index up to another. */
  dropByIndex(fromIndex?: number, toIndex?: number): Fragment {
    const { childCount } = this
    const from = normalizeIndex(fromIndex, childCount)
    const to = toIndex === undefined ? childCount : normalizeIndex(toIndex, childCount)
    return from < to ? this.splice(from, to - from) : this
  }

  /** A text that meets a text with the same markup joins it. */
  append(...items: readonly NodesLike[]): Fragment {
    // Empty items are dropped here, so that `content[0]` below is there for each one left.
    const added = items.map(Fragment.from).filter(({ size }) => size > 0)
    if (added.length === 0) return this

    const nodes = [...this.content]
    let size = this.size
    for (const { content, size: addedSize } of added) {
      // Only the first node of an item can meet the text before it. The others are taken over as
      // they are, even where a given fragment holds neighbouring texts apart.
      appendNode(nodes, content[0]!)
      for (let i = 1; i < content.length; i++) nodes.push(content[i]!)
      size += addedSize
    }
    return new Fragment(nodes, size)
  }

  prepend(first?: NodesLike, ...items: readonly NodesLike[]): Fragment {
    // This fragment goes last in the append, so its first text can join the last one put before
    // it.
    return Fragment.from(first).append(...items, this)
  }

  replaceChild(index: number, node: Node): Fragment {
    // Throws a RangeError if there is no such child; negative indexes are not counted from the end
    // here.
    const current = this.child(index)
    if (current === node) return this
    return new Fragment(
      this.content.toSpliced(index, 1, node),
      this.size + node.nodeSize - current.nodeSize,
    )
  }

  eq(other: Fragment): boolean {
    if (this === other) return true
    // Count and size are compared first, as they are cheap. Equal counts also ensure that every
    // index exists in the other list.
    return (
      this.childCount === other.childCount &&
      this.size === other.size &&
      this.content.every((node, i) => node.eq(other.content[i]!))
    )
  }

  /** The first position at which the two differ, or null. Kinds of whitespace count as the same. */
  findDiffStart(other: Fragment, start = 0): number | null {
    return findDiffStart(this, other, start)
  }

  /** The last positions, in this fragment and the other, at which the two differ, or null. */
  findDiffEnd(other: Fragment, end = this.size, otherEnd = other.size): DifferentEnds | null {
    return findDiffEnd(this, other, end, otherEnd)
  }

  map(change: ChildMapper, receiver?: unknown): Fragment {
    // The offsets passed on are those of the old children, whatever sizes the new ones have. Texts
    // that come out with the same markup are merged, so the result can have fewer children.
    const nodes: Node[] = []
    this.forEach((node, offset, index) => {
      nodes.push(change.call(receiver, node, offset, index))
    })
    return Fragment.from(nodes)
  }

  /** Neighbouring texts stay apart. */
  splice(index: number, count: number, ...items: readonly NodesLike[]): Fragment {
    const start = normalizeIndex(index, this.childCount)
    const added = items.flatMap(listNodes)
    // A count beyond the end removes only what is there, which is why the code below uses
    // `removed.length`: with three children, `splice(2, 5)` removes one.
    const removed = this.content.slice(start, start + Math.max(count, 0))
    if (added.length === 0 && removed.length === 0) return this
    return Fragment.create(
      [...this.content.slice(0, start), ...added, ...this.content.slice(start + removed.length)],
      this.size - sizeOf(removed) + sizeOf(added),
    )
  }

  /** Exchanges two children. */
  swap(index: number, otherIndex: number): Fragment {
    const a = placeOf(index, this.childCount)
    const b = placeOf(otherIndex, this.childCount)
    if (this.childCount === 0 || a === b) return this
    const nodes = [...this.content]
    nodes[a] = this.content[b]!
    nodes[b] = this.content[a]!
    return new Fragment(nodes, this.size)
  }

  /** `toIndex` is the one that the child has afterwards. */
  moveTo(fromIndex: number, toIndex: number): Fragment {
    const from = placeOf(fromIndex, this.childCount)
    const to = placeOf(toIndex, this.childCount)
    if (this.childCount === 0 || from === to) return this
    // Taking the child out first makes `to` its final index: moving 0 to 2 in a, b, c leaves b, c,
    // and inserting at 2 gives b, c, a.
    const others = this.content.toSpliced(from, 1)
    return new Fragment(others.toSpliced(to, 0, this.content[from]!), this.size)
  }

  move(index: number, delta: number): Fragment {
    const from = placeOf(index, this.childCount)
    // Stops at the front, since a negative target would be counted from the end. A target past the
    // end is limited in `moveTo`.
    return this.moveTo(from, Math.max(from + delta, 0))
  }

  deepCopy(options?: JsonConversionOptions): Fragment {
    // A fragment has no schema of its own and asks its first child for it. Without children there
    // is nothing to copy.
    const first = this.firstChild
    return first ? first.schema.nodesFromJSON(this.toJSON(options)) : this
  }

  render(options: RenderOptions = {}): DocumentFragment {
    const first = this.firstChild
    if (first) return first.schema.getDomRenderer().renderFragment(this, options)
    return getDocument(options).createDocumentFragment()
  }

  toJSON(options: JsonConversionOptions = {}): NodeJson[] {
    return this.content.map(node => node.toJSON(options))
  }

  toJSONString(options: JsonConversionOptions = {}): string {
    return `[${this.content.map(node => node.toJSONString(options)).join(',')}]`
  }

  async toJSONStream(writer: JsonStreamWriter, options: JsonConversionOptions = {}): Promise<void> {
    await writer.write('[')
    for (const [i, node] of this.content.entries()) {
      // Each write is awaited before the next, which keeps the pieces of the JSON array in order.
      if (i > 0) await writer.write(',')
      await node.toJSONStream(writer, options)
    }
    await writer.write(']')
  }

  override toString(): string {
    return `<${this.toStringInner()}>`
  }

  toStringInner(): string {
    return this.content.join(', ')
  }
}

function sizeOf(nodes: readonly Node[]): number {
  let size = 0
  for (const node of nodes) size += node.nodeSize
  return size
}

/** Indexes past the end name the last child. */
function placeOf(index: number, childCount: number): number {
  // Without children this is negative, so `swap` and `moveTo` check the child count before they
  // use it.
  return Math.min(normalizeIndex(index, childCount), childCount - 1)
}

function listNodes(item: NodesLike): readonly Node[] {
  if (!item) return emptyArray
  if (item instanceof Fragment) return item.content
  return isList(item) ? item : [item]
}

function isEmptyText({ type, text }: NodeJson): boolean {
  return type === 'text' && !text
}

function canMerge(node: Node, next: Node): boolean {
  return node.isText && next.isText && node.sameMarkup(next)
}

/** Adds a node to a list that nobody else holds yet. */
function appendNode(nodes: Node[], node: Node): void {
  const last = nodes.at(-1)
  if (last && isText(last) && isText(node) && last.sameMarkup(node)) {
    // The last text is replaced by a copy and not changed, because other fragments may hold the
    // same node.
    nodes[nodes.length - 1] = last.copyWithText(last.text + node.text)
    return
  }
  nodes.push(node)
}

/**
 * Takes offsets from the node's start, which may lie outside it and are limited here. In a text
 * they count characters; in other nodes the opening position is subtracted: 3 to 10 in a paragraph
 * with `hello` becomes 2 to 5 of its content, which leaves `llo`.
 */
function cutNode(node: Node, from: number, to: number): Node {
  if (node.isText) return node.cut(Math.max(0, from), Math.min(node.nodeSize, to))
  return node.cut(Math.max(0, from - 1), Math.min(node.getContentSize(), to - 1))
}
