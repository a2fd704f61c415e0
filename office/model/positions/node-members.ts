import { mixinClassMembers } from '../mixins/mixin.ts'
import { Fragment } from '../nodes/fragment.ts'
import type {
  NodeParent,
  NodePositionMembers,
  NodeReplaceMembers,
  NodeWalkOptions,
  RootReplaceMembers,
  WalkMembers,
  WalkOptions,
} from '../nodes/installed-members.ts'
import { Node } from '../nodes/node.ts'
import { RootNode } from '../nodes/root-node.ts'
import { Slice } from '../nodes/slice.ts'
import { TextNode } from '../nodes/text-node.ts'
import type { KindName, KindPath } from '../schema/kinds.ts'
import { STATE_UPDATE } from '../state/ranks.ts'
import { emptyObject } from '../values/empty.ts'
import { replaceInRoot } from './replace-in-root.ts'
import { replaceResolved } from './replace-resolved.ts'
import { ResolvedPos } from './resolved-pos.ts'
import { containsTextBetween, textBetween } from './text-between.ts'
import { mapNodesInside, visitNodesInside } from './walk-nodes.ts'
import { walkPositions } from './walk-positions.ts'

// What nodes, fragments and slices do with positions. It is put on their classes as this module
// loads, because all of it builds on them.

declare module '../nodes/installed-members.ts' {
  interface WalkMembers<Self> {
    queryChildResolvedPos(name: KindName, required?: boolean): ResolvedPos | null
    queryResolvedPos(path: KindPath, required?: boolean): ResolvedPos | null
  }

  interface NodePositionMembers {
    resolve(pos: number): ResolvedPos
    resolveNoCache(pos: number): ResolvedPos
    resolveIndex(indexes: number | readonly number[]): ResolvedPos
    resolveCommon(a: number, b: number): ResolvedPos | null
  }
}

type OwnWalks = 'nodesInside' | 'mapNodesInside' | 'walkPos'

/** The options of `walkPos`, with one that only `posBetween` sets. */
interface PosWalkOptions extends WalkOptions {
  /** an offset into the content at which the walk ends */
  readonly end?: number
}

/**
 * The walks that all containers share. They build on the three that each kind of container has for itself (`OwnWalks`).
 */
function sharedWalks<C extends NodeParent>(): Omit<WalkMembers<C>, OwnWalks> {
  const members: Omit<WalkMembers<C>, OwnWalks> & ThisType<WalkMembers<C> & NodeParent> = {
    descendants(visit, options) {
      return this.nodesInside(0, this.getContentSize(), visit, options)
    },
    mapDescendants(map, options) {
      return this.mapNodesInside(0, this.getContentSize(), map, options)
    },
    posBetween(from, to, visit, options) {
      const range: PosWalkOptions = { ...options, end: to }
      // Of the direction only the sign counts.
      if (from !== to) this.walkPos(from, to - from, visit, range)
    },
    textBetween(from, to, options = emptyObject) {
      return textBetween(this, from, to, options)
    },
    textDescendants(options) {
      return this.textBetween(0, this.getContentSize(), options)
    },
    containTextBetween(from, to, options = emptyObject) {
      return containsTextBetween(this, from, to, options)
    },
    containTextDescendants(options) {
      return this.containTextBetween(0, this.getContentSize(), options)
    },
    queryChildResolvedPos(name, required) {
      const index = this.queryChildIndex(name, required)
      return index === -1 ? null : ResolvedPos.resolveIndex(this, index)
    },
    queryResolvedPos(path, required) {
      const offset = this.queryOffset(path, required)
      return offset === -1 ? null : ResolvedPos.resolve(this, offset)
    },
  }
  return members
}

function asWalkOptions(options: NodeWalkOptions | number = emptyObject): NodeWalkOptions {
  return typeof options === 'number' ? { start: options } : options
}

const fragmentWalks: WalkMembers<Fragment> & ThisType<Fragment> = {
  ...sharedWalks<Fragment>(),
  nodesInside(from, to, visit, options) {
    return visitNodesInside(this, from, to, visit, asWalkOptions(options))
  },
  mapNodesInside(from, to, map, options = emptyObject) {
    return Fragment.from(mapNodesInside(this, from, to, map, options))
  },
  walkPos(pos, direction, visit, options: PosWalkOptions = emptyObject) {
    const { parent, start = 0, end } = options
    walkPositions(parent ?? this, pos, direction, visit, start, end)
  },
}

/**
 * Ranges are offsets into the content. What `mapNodesInside` and `walkPos` report counts in the slice's own size, but
 * `nodesInside` reports offsets like those of its range, by which the walks through texts cut these.
 */
const sliceWalks: WalkMembers<Slice> & ThisType<Slice> = {
  ...sharedWalks<Slice>(),
  nodesInside(from, to, visit, options) {
    return visitNodesInside(this, from, to, visit, asWalkOptions(options))
  },
  mapNodesInside(from, to, map, options = emptyObject) {
    const { openLeft, openRight, possibleParent, places } = this
    const start = (options.start ?? 0) - openLeft
    const parent = possibleParent ?? options.parent
    const nodes = mapNodesInside(this, from, to, map, { ...options, start, parent })
    return new Slice(nodes, openLeft, openRight, possibleParent, places)
  },
  walkPos(pos, direction, visit, options: PosWalkOptions = emptyObject) {
    const { parent, start = 0, end } = options
    walkPositions(parent ?? this, pos, direction, visit, start - this.openLeft, end)
  },
}

const nodeMembers: WalkMembers<Node> & NodePositionMembers & ThisType<Node> = {
  ...sharedWalks<Node>(),
  nodesInside(from, to, visit, options) {
    return visitNodesInside(this, from, to, visit, { ...asWalkOptions(options), parent: this })
  },
  mapNodesInside(from, to, map, options) {
    return this.copyWithContent(mapNodesInside(this, from, to, map, { ...options, parent: this }))
  },
  walkPos(pos, direction, visit, options: PosWalkOptions = emptyObject) {
    walkPositions(this, pos, direction, visit, options.start ?? 0, options.end)
  },

  resolve(pos) {
    return ResolvedPos.resolveCached(this, pos)
  },
  resolveNoCache(pos) {
    return ResolvedPos.resolve(this, pos)
  },
  resolveIndex(indexes) {
    return ResolvedPos.resolveIndex(this, indexes)
  },
  resolveCommon(a, b) {
    return ResolvedPos.resolveCommon(this, a, b)
  },
}

const textWalks: Partial<WalkMembers<Node>> & ThisType<TextNode> = {
  mapNodesInside() {
    return this
  },
  textBetween(from, to) {
    return this.text.slice(from, to)
  },
  textDescendants() {
    return this.text
  },
}

// The update of a new tree changes the state of nodes that the old one shares with it. So the old one is marked, too, in
// case it is used again.

const replacing: NodeReplaceMembers & ThisType<Node> = {
  replaceSimple(from, to, slice = Slice.empty) {
    if (from === to && slice.size === 0) return this
    this.setMinStateRank(STATE_UPDATE)
    const replaced = replaceResolved(this.resolve(from), this.resolve(to), slice)
    replaced.setMinStateRank(STATE_UPDATE)
    return replaced
  },
  replace(from, to, slice) {
    return this.replaceSimple(from, to, slice)
  },
  replaceAll(slice) {
    return this.replace(0, this.getContentSize(), slice)
  },
}

const rootReplacing: RootReplaceMembers & ThisType<RootNode> = {
  replace(from, to, slice = Slice.empty, rank = STATE_UPDATE) {
    return replaceInRoot(this, from, to, slice, rank)
  },
  replaceRootAttrs(attrs) {
    this.setMinStateRank(STATE_UPDATE)
    return this.copyWithAttrs(attrs).updateState()
  },
}

mixinClassMembers(Fragment, fragmentWalks)
mixinClassMembers(Slice, sliceWalks)
mixinClassMembers(Node, nodeMembers)
mixinClassMembers(Node, replacing)
mixinClassMembers(TextNode, textWalks)
mixinClassMembers(RootNode, rootReplacing)
