import type { MixinBase } from '../mixins/mixin-base.ts'
import type { KindName, KindPath, OfKind } from '../schema/kinds.ts'
import { normalizeIndex } from '../values/lists.ts'
import { type ChildPlace, findChild, offsetOfChild } from './child-offsets.ts'
import { type FoundNode, findAllByPath, findByPath } from './content-query.ts'
import type { Node } from './node.ts'

export interface ChildRecord {
  readonly node: Node
  /** from the start of the container's content */
  readonly offset: number
  readonly index: number
}

/** The child at one side of an offset; null where there is none. */
export interface ChildAt {
  readonly node: Node | null
  readonly index: number
  readonly offset: number
}

export type OffsetRange = readonly [from: number, to: number]

type ChildVisitor<R> = (node: Node, offset: number, index: number) => R

/**
 * Access to children, for every class that can list them and tell their size. Offsets count positions
 * from the start of the content: each child takes up its node size.
 */
export function ContentMixin<B extends MixinBase>(Base: B) {
  abstract class ContentAccess extends Base {
    getContent(): readonly Node[] {
      throw new Error('getContent must be implemented')
    }

    getContentSize(): number {
      throw new Error('getContentSize must be implemented')
    }

    get isEmpty(): boolean {
      return this.getContentSize() === 0
    }

    /** Apps know it by both names. */
    get empty(): boolean {
      return this.isEmpty
    }

    get childCount(): number {
      return this.getContent().length
    }

    get firstChild(): Node | null {
      return this.getContent()[0] ?? null
    }

    get lastChild(): Node | null {
      return this.getContent().at(-1) ?? null
    }

    /** A list of its own, for the caller to change. */
    get childs(): Node[] {
      return [...this.getContent()]
    }

    maybeChild(index: number): Node | null {
      return this.getContent()[index] ?? null
    }

    child(index: number): Node {
      return this.getContent()[index] ?? refuseIndex(this, index)
    }

    assertIndex(index: number): void {
      if (!(index >= 0 && index <= this.childCount)) refuseIndex(this, index)
    }

    assertOffset(offset: number): void {
      if (!(offset >= 0 && offset <= this.getContentSize())) {
        throw new RangeError(
          `Offset ${offset} out of range for ${this.getContentSize()} with count ${this.childCount}.`,
        )
      }
    }

    /**
     * The child that starts at the offset or contains it; with a bias of 0 or more, the one after a child
     * that contains it. The result is one shared record, which the next call overwrites.
     */
    findIndex(offset: number, bias = -1): Readonly<ChildPlace> {
      this.assertOffset(offset)
      return findChild(this.getContent(), offset, bias)
    }

    /** The child that ends at the offset or contains it. */
    childBefore(offset: number): ChildAt {
      const { index, offset: start } = this.findIndex(offset)
      if (offset === 0) return { node: null, index: 0, offset: 0 }
      if (start < offset) return { node: this.child(index), index, offset: start }
      const node = this.child(index - 1)
      return { node, index: index - 1, offset: offset - node.nodeSize }
    }

    /** The child that starts at the offset or contains it. */
    childAfter(offset: number): ChildAt {
      const { index, offset: start } = this.findIndex(offset)
      return { node: this.maybeChild(index), index, offset: start }
    }

    /** The node, at any depth, that starts at the offset, or the text that contains it. */
    nodeAt(offset: number): Node | null {
      const { index, offset: start } = this.findIndex(offset)
      const node = this.maybeChild(index)
      if (!node || start === offset || node.isText) return node
      return node.nodeAt(offset - start - 1)
    }

    indexOf(node: Node, startIndex = 0): number {
      return this.getContent().indexOf(node, startIndex)
    }

    /** Apps know it by both names. */
    index(node: Node, startIndex = 0): number {
      return this.indexOf(node, startIndex)
    }

    offsetAt(index: number): number {
      this.assertIndex(index)
      if (index === this.childCount) return this.getContentSize()
      return offsetOfChild(this.getContent(), index)
    }

    /** The size of the children from one index up to another. Negative indexes count from the end. */
    sizeBetween(fromIndex?: number, toIndex?: number): number {
      const { childCount } = this
      const from = normalizeIndex(fromIndex, childCount)
      const to = toIndex === undefined ? childCount : normalizeIndex(toIndex, childCount)
      return from < to ? this.offsetAt(to) - this.offsetAt(from) : 0
    }

    *iterateChildren(fromIndex = 0, toIndex = this.childCount): Generator<ChildRecord, void> {
      const children = this.getContent()
      const end = Math.min(toIndex, children.length)
      let offset = this.offsetAt(fromIndex)
      for (let index = fromIndex; index < end; index++) {
        const node = children[index]!
        yield { node, offset, index }
        offset += node.nodeSize
      }
    }

    *iterateChildrenByOffset(
      fromOffset = 0,
      toOffset = this.getContentSize(),
    ): Generator<ChildRecord, void> {
      for (const child of this.iterateChildren(this.findIndex(fromOffset).index)) {
        if (child.offset >= toOffset) return
        yield child
      }
    }

    /** Both indexes are included. With `stopOnResult` the first result that is there ends the walk. */
    forRange<R>(
      fromIndex = 0,
      toIndex = this.childCount - 1,
      visit: ChildVisitor<R>,
      receiver?: unknown,
      stopOnResult = false,
    ): R | undefined {
      const children = this.getContent()
      const end = Math.min(toIndex, children.length - 1)
      if (fromIndex > end) return undefined
      let offset = this.offsetAt(fromIndex)
      for (let index = fromIndex; index <= end; index++) {
        const node = children[index]!
        const result = visit.call(receiver, node, offset, index)
        if (stopOnResult && result != null) return result
        offset += node.nodeSize
      }
      return undefined
    }

    forEach<R>(visit: ChildVisitor<R>, receiver?: unknown, stopOnResult = false): R | undefined {
      return this.forRange(0, this.childCount - 1, visit, receiver, stopOnResult)
    }

    /** The first child whose type answers to the name. */
    queryChild(name: KindName, required = false): ChildRecord | null {
      for (const child of this.iterateChildren()) if (child.node.is(name)) return child
      if (required) throw new RangeError(`There is no child matched with \`${name}\`.`)
      return null
    }

    queryChildNode<K extends KindName>(name: K, required?: boolean): OfKind<Node, K> | null {
      return (this.queryChild(name, required)?.node ?? null) as OfKind<Node, K> | null
    }

    queryChildOffset(name: KindName, required?: boolean): number {
      return this.queryChild(name, required)?.offset ?? -1
    }

    queryChildOffsetRange(name: KindName, required?: boolean): OffsetRange | null {
      const child = this.queryChild(name, required)
      return child && offsetRange(child)
    }

    queryChildIndex(name: KindName, required?: boolean): number {
      return this.queryChild(name, required)?.index ?? -1
    }

    queryAllChild(name: KindName): ChildRecord[] {
      return [...this.iterateChildren()].filter(({ node }) => node.is(name))
    }

    queryAllChildNode(name: KindName): Node[] {
      return this.getContent().filter(node => node.is(name))
    }

    queryAllChildOffset(name: KindName): number[] {
      return this.queryAllChild(name).map(({ offset }) => offset)
    }

    queryAllChildOffsetRange(name: KindName): OffsetRange[] {
      return this.queryAllChild(name).map(offsetRange)
    }

    queryAllChildIndex(name: KindName): number[] {
      return this.queryAllChild(name).map(({ index }) => index)
    }

    /**
     * The first node on the path: names joined by "/", each looked for among the children of what the one
     * before found. The first name is looked for at any depth, or, after a leading "/", among the
     * children.
     */
    query(path: KindPath, required = false): FoundNode | null {
      const found = findByPath(this, path)
      if (!found && required) throw new RangeError(`There is no node matched with \`${path}\`.`)
      return found
    }

    queryNode(path: KindPath, required?: boolean): Node | null {
      return this.query(path, required)?.node ?? null
    }

    queryOffset(path: KindPath, required?: boolean): number {
      return this.query(path, required)?.offset ?? -1
    }

    queryOffsetRange(path: KindPath, required?: boolean): OffsetRange | null {
      const found = this.query(path, required)
      return found && offsetRange(found)
    }

    queryAll(path: KindPath): FoundNode[] {
      return findAllByPath(this, path)
    }

    queryAllNode(path: KindPath): Node[] {
      return this.queryAll(path).map(({ node }) => node)
    }

    queryAllOffset(path: KindPath): number[] {
      return this.queryAll(path).map(({ offset }) => offset)
    }

    queryAllOffsetRange(path: KindPath): OffsetRange[] {
      return this.queryAll(path).map(offsetRange)
    }
  }
  return ContentAccess
}

interface Sized {
  readonly childCount: number
  getContentSize(): number
}

function refuseIndex(container: Sized, index: number): never {
  const { childCount } = container
  throw new RangeError(
    `Index ${index} out of range for ${childCount} with size ${container.getContentSize()}.`,
  )
}

function offsetRange({ node, offset }: FoundNode): OffsetRange {
  return [offset, offset + node.nodeSize]
}
