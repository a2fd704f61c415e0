import { clamp } from 'es-toolkit'
import type { Mappable } from '../maps/mappable.ts'
import { computeActiveMark } from '../marks/active-marks.ts'
import { type MarkSet, noMarks } from '../marks/mark-set.ts'
import type { MarksAtOptions, NodeParent } from '../nodes/installed-members.ts'
import type { Node } from '../nodes/node.ts'
import type { KindName, OfKind } from '../schema/kinds.ts'
import type { NodeType } from '../schema/node-type.ts'
import { emptyObject } from '../values/empty.ts'
import { cutPath, followIndexes, followOffset, type Path, withLastChild } from './pos-path.ts'
import { ResolveCache } from './resolve-cache.ts'
import { ResolvedPosBase } from './resolved-pos-base.ts'

export interface FindDepthOptions {
  /** the node that starts at the position doesn't count */
  readonly excludeSelf?: boolean
  /** from the outermost node inwards, as with a `dir` above 0 */
  readonly reversed?: boolean
  readonly dir?: number
  /** the first and the last depth that is looked at */
  readonly startDepth?: number
  readonly endDepth?: number
  /** a kind of node at which the search ends */
  readonly stopAt?: KindName
}

/** A node around a position. */
export interface FoundDepth {
  readonly depth: number
  readonly node: Node
  /** before the node */
  readonly pos: number
}

/** Neighbouring nodes at one depth, from the one around `$from` to the one around `$to`. */
export interface NodeRange {
  readonly $from: ResolvedPos
  readonly $to: ResolvedPos
  readonly depth: number
}

export interface ExpandedRange {
  readonly $from: ResolvedPos
  readonly $to: ResolvedPos
}

const cache = new ResolveCache<ResolvedPos>()

type LiftPredicate = ($pos: ResolvedPos, depth: number) => unknown

/**
 * A position of a tree with the nodes that it lies in. It never changes; moving gives another one.
 */
export class ResolvedPos extends ResolvedPosBase {
  static resolve(root: NodeParent, pos: number): ResolvedPos {
    return new ResolvedPos(pos, followOffsetInside([], root, 0, pos))
  }

  static resolveCached(root: NodeParent, pos: number): ResolvedPos {
    const known = cache.find(root, pos)
    if (known) return known
    const $pos = ResolvedPos.resolve(root, pos)
    cache.add(root, $pos)
    return $pos
  }

  /** The position before the child that the indexes lead to. */
  static resolveIndex(root: NodeParent, indexes: number | readonly number[]): ResolvedPos {
    return atPathEnd(followIndexes([], root, 0, indexes))
  }

  /** The position before the deepest node that contains both; null when that is the root. */
  static resolveCommon(root: NodeParent, a: number, b: number): ResolvedPos | null {
    const $a = ResolvedPos.resolve(root, a)
    const depth = $a.commonDepth(ResolvedPos.resolve(root, b))
    return depth === 0 ? null : $a.shrink(depth - 1)
  }

  /** The range with each end moved out of its parent, if it is at the parent's edge (`lift`). */
  static expandRange(
    $from: ResolvedPos,
    $to: ResolvedPos,
    predicate?: LiftPredicate,
  ): ExpandedRange {
    return { $from: $from.lift(-1, predicate), $to: $to.lift(1, predicate) }
  }

  /** Behind the next node, or behind the text that the position is in; at the end of the parent it stays. */
  plusOne(): ResolvedPos {
    const index = this.index()
    const node = this.parent.maybeChild(index)
    if (!node) return this
    const pos = this.pos - this.innerOffset + node.nodeSize
    return new ResolvedPos(pos, withLastChild(this.path, index + 1, pos))
  }

  /** The same backwards. */
  minusOne(): ResolvedPos {
    if (!this.atNodeBoundary) return new ResolvedPos(this.pos - this.innerOffset, this.path)
    const index = this.index()
    if (index === 0) return this
    const pos = this.pos - this.parent.child(index - 1).nodeSize
    return new ResolvedPos(pos, withLastChild(this.path, index - 1, pos))
  }

  /** Where the position is in the document after a change. */
  map(doc: Node, mapping: Mappable, bias?: number): ResolvedPos {
    return doc.resolve(mapping.map(this.pos, bias))
  }

  /**
   * The range from one position to the other in the deepest node around both that the predicate accepts. A textblock
   * that this position is in doesn't count, as the range is one of blocks, nor does the parent if both positions are the same.
   */
  blockRange(
    other: ResolvedPos = this,
    predicate?: (node: Node) => unknown,
  ): NodeRange | undefined {
    if (other.pos < this.pos) return other.blockRange(this, predicate)
    const isInside = this.parent.isTextblock || this.pos === other.pos
    for (let depth = this.depth - (isInside ? 1 : 0); depth >= 0; depth--) {
      const isAround = other.pos <= this.end(depth)
      if (isAround && (!predicate || predicate(this.node(depth)))) {
        return { $from: this, $to: other, depth }
      }
    }
    return undefined
  }

  /** The marks that text gets when it is inserted here. */
  getMarks({ bias = -1, usePureNodeMarks = false }: MarksAtOptions = emptyObject): MarkSet {
    const { parent } = this
    if (!parent.type?.is('Textblock')) return noMarks
    if (parent.childCount === 0) return parent.is('MarksBlock') ? parent.textMarks : noMarks

    const index = this.index()
    if (!this.atNodeBoundary) return parent.child(index).marks

    const isAfter = index === 0 || (index < parent.childCount && bias > 0)
    const node = parent.child(isAfter ? index : index - 1)
    if (usePureNodeMarks) return node.marks
    // Text typed behind a link isn't part of it. Whether the link ends here shows on the other side.
    const other = parent.maybeChild(isAfter ? index - 1 : index)
    const otherMarks = other ? other.marks : inheritedTextMarks(parent)
    return computeActiveMark(parent.schema, node.marks, otherMarks)
  }

  /** From the innermost node to the root; a result of true ends it. */
  forEach(visit: (depth: number, node: Node) => unknown, receiver?: unknown): void {
    for (let depth = this.deepest(); depth >= 0; depth--) {
      if (visit.call(receiver, depth, this.node(depth)) === true) return
    }
  }

  /** The depth of the node that starts here, or else of the one around the position. */
  deepest(excludeSelf = false): number {
    return this.self && !excludeSelf ? this.depth + 1 : this.depth
  }

  /** The depth of the nearest node of the kind, or NaN. The root is never looked at. */
  findDepth(name: KindName, options: FindDepthOptions = emptyObject): number {
    const { stopAt, startDepth, endDepth } = options
    const deepest = this.deepest(options.excludeSelf)
    const isInwards = options.reversed || (options.dir ?? 0) > 0
    const step = isInwards ? 1 : -1
    const start = isInwards
      ? clamp(startDepth ?? 1, 1, deepest + 1)
      : clamp(startDepth ?? deepest, 0, deepest)
    const end = isInwards ? Math.min(endDepth ?? deepest, deepest) : Math.max(endDepth ?? 1, 1)

    for (let depth = start; isInwards ? depth <= end : depth >= end; depth += step) {
      const node = this.node(depth)
      if (stopAt && node.is(stopAt)) return Number.NaN
      if (node.is(name)) return depth
    }
    return Number.NaN
  }

  findData(name: KindName, options?: FindDepthOptions): FoundDepth | null {
    const depth = this.findDepth(name, options)
    return depth >= 0 ? { depth, node: this.node(depth), pos: this.before(depth) } : null
  }

  findNode<K extends KindName>(name: K, options?: FindDepthOptions): OfKind<Node, K> | null {
    return (this.findData(name, options)?.node ?? null) as OfKind<Node, K> | null
  }

  findPos(name: KindName, options?: FindDepthOptions): number {
    return this.findData(name, options)?.pos ?? -1
  }

  /** The index of the position inside that node, so the one that only starts here doesn't count. */
  findIndex(name: KindName, options?: FindDepthOptions): number {
    const depth = this.findDepth(name, { ...options, excludeSelf: true })
    return depth >= 0 ? this.index(depth) : -1
  }

  exists(name: KindName, options?: FindDepthOptions): boolean {
    return this.findDepth(name, options) >= 0
  }

  /**
   * The position before the parent, when this one is at the parent's start. With a positive direction it is the one
   * after the parent, when this one is at its end. Anywhere else, and in parents that aren't editable, it is this one.
   */
  lift(direction: number, predicate?: LiftPredicate): ResolvedPos {
    const { depth, parent } = this
    const isAtEdge = direction > 0 ? this.atEnd : this.atStart
    const isLifted = depth > 0 && isAtEdge && parent.is('EditableType')
    if (!isLifted || (predicate && !predicate(this, depth))) return this
    return this.shrink(depth - 1, direction > 0)
  }

  toStart(): ResolvedPos {
    return this.toSibling(0)
  }

  toEnd(): ResolvedPos {
    return this.toSibling(this.parent.childCount)
  }

  /** The position before another child of the same parent. The root can't be the parent: there it throws. */
  toSibling(index: number): ResolvedPos {
    if (this.atNodeBoundary && this.index() === index) return this
    return this.shrink(-1).extendIndex(index)
  }

  /**
   * The position directly inside the node at the depth: before the child that this one lies in, or with `after` behind
   * it. A kind stands for the depth around the nearest node of that kind. Null when there is no such depth.
   */
  maybeShrink(depthOrName?: number | KindName | null, after = false): ResolvedPos | null {
    const depth =
      typeof depthOrName === 'string'
        ? this.findDepth(depthOrName) - 1
        : this.resolveDepth(depthOrName)
    if (!(depth >= 0 && depth <= this.depth)) return null
    if (depth === this.depth) return after ? this.plusOne() : this

    const path = cutPath(this.path, depth)
    if (!after) return atPathEnd(path)
    const pos = this.pathOffset(depth)! + this.node(depth + 1).nodeSize
    return new ResolvedPos(pos, withLastChild(path, this.index(depth) + 1, pos))
  }

  shrink(depthOrName?: number | KindName | null, after?: boolean): ResolvedPos {
    const $pos = this.maybeShrink(depthOrName, after)
    if (!$pos) throw new RangeError(`Depth matching predicate [${depthOrName}] is out of range.`)
    return $pos
  }

  /** The position at an offset into the content of the node that starts here. */
  extend(offset: number): ResolvedPos {
    const start = this.pos + 1
    const path = followOffsetInside(this.path, this.#requireSelf(), start, offset)
    return new ResolvedPos(start + offset, path)
  }

  extendIndex(indexes: number | readonly number[]): ResolvedPos {
    return atPathEnd(followIndexes(this.path, this.#requireSelf(), this.pos + 1, indexes))
  }

  #requireSelf(): Node {
    if (this.self) return this.self
    throw new RangeError(`There is no node at given position ${this.pos} for extending.`)
  }
}

function followOffsetInside(path: Path, root: NodeParent, start: number, offset: number): Path {
  if ('type' in root && root.isLeaf) {
    throw new RangeError(`Leaf node ${root.name} could not be resolved.`)
  }
  return followOffset(path, root, start, offset)
}

function atPathEnd(path: Path): ResolvedPos {
  return new ResolvedPos(path.at(-1) as number, path)
}

/** Types of blocks with a style for their text say which marks text in them inherits. */
interface MarksBlockType extends NodeType {
  getInheritedTextMarks(node: Node): MarkSet
}

function inheritedTextMarks(node: Node): MarkSet {
  const { type } = node
  return isMarksBlockType(type) ? type.getInheritedTextMarks(node) : noMarks
}

function isMarksBlockType(type: NodeType): type is MarksBlockType {
  return 'getInheritedTextMarks' in type
}
