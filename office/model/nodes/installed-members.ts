import type { KindName } from '../schema/kinds.ts'
import type { Fragment } from './fragment.ts'
import type { Node } from './node.ts'
import type { RootNode } from './root-node.ts'
import type { Slice } from './slice.ts'

/**
 * Members of nodes, fragments and slices whose code itself builds on nodes. Only their types stand
 * here: `positions/node-members.ts` puts them on the classes as it loads, because modules that extend
 * each other's classes in a circle don't load at all. `tracking/tracking-schema.ts` loads that file.
 */

/** A result of true ends the whole walk, false skips the node's content. */
export type NodeVisitor = (
  node: Node,
  pos: number,
  index: number,
  parent: NodeParent | null,
  /** the second visit of a node, after its content */
  leaving: boolean,
) => unknown

export type NodeParent = Node | Fragment | Slice

/** The node to use instead, of the same size. */
export type NodeMapper = (
  node: Node,
  pos: number,
  index: number,
  parent: NodeParent | null,
  leaving: boolean,
) => Node

/** The node after the position; null at the end of a content. */
export type PosVisitor = (
  node: Node | null,
  pos: number,
  index: number,
  parent: Node | null,
) => unknown

export interface WalkOptions {
  /** added to every reported position */
  readonly start?: number
  /** reported as the parent of the top-level children */
  readonly parent?: NodeParent | null
}

export interface NodeMapOptions extends WalkOptions {
  readonly skipInlineContent?: boolean
  /** nodes that aren't leaves are reported again after their content */
  readonly enableLeaving?: boolean
}

export interface NodeWalkOptions extends NodeMapOptions {
  /** "editor": an `overrideRoot` of "ContentEditable", and inline content skipped */
  readonly preset?: 'editor'
  /** starts at the deepest node that holds both ends, the nearest one of that name, or at that depth */
  readonly overrideRoot?: boolean | KindName | number
  /** reports no nodes that begin before the range, nor, when leaving, that end behind it; what is in them counts */
  readonly skipOutOfRange?: boolean
}

export interface TextOptions {
  readonly blockSeparator?: string
  readonly inlineSeparator?: string
  readonly endOfLine?: string
  readonly tabText?: string
  readonly prependListItem?: boolean | { readonly listItemIndentText?: string }
  /** empty blocks are separated from the next one, too */
  readonly forceSeparateBlock?: boolean
  /** one character for every position of inline content */
  readonly keepInlineSize?: boolean
}

export interface TextTestOptions {
  readonly includeBlockSeparator?: boolean
  readonly includeInlineObject?: boolean
  readonly ignoreWhiteSpace?: boolean
}

/** Of every container; `Self` is what mapping its nodes gives. A number in place of options is their `start`. */
export interface WalkMembers<Self> {
  nodesInside(
    from: number,
    to: number,
    visit: NodeVisitor,
    options?: NodeWalkOptions | number,
  ): unknown
  descendants(visit: NodeVisitor, options?: NodeWalkOptions | number): unknown
  mapNodesInside(from: number, to: number, map: NodeMapper, options?: NodeMapOptions): Self
  mapDescendants(map: NodeMapper, options?: NodeMapOptions): Self
  walkPos(pos: number, direction: number, visit: PosVisitor, options?: WalkOptions): void
  posBetween(from: number, to: number, visit: PosVisitor, options?: WalkOptions): void
  textBetween(from: number, to: number, options?: TextOptions): string
  textDescendants(options?: TextOptions): string
  containTextBetween(from: number, to: number, options?: TextTestOptions): boolean
  containTextDescendants(options?: TextTestOptions): boolean
}

export interface MarksAtOptions {
  /** above 0: the marks of the node after the position, else of the one before it */
  readonly bias?: number
  /** the marks of that node alone, whatever is on the other side */
  readonly usePureNodeMarks?: boolean
}

/** What leads from nodes to positions. Positions stand above nodes, so they declare it themselves. */
// biome-ignore lint/suspicious/noEmptyInterface: its members are declared where they are made
export interface NodePositionMembers {}

export interface NodeReplaceMembers {
  /** Marks the new node for an update of its derived state, which it doesn't run. */
  replaceSimple(from: number, to: number, slice?: Slice): this
  replace(from: number, to: number, slice?: Slice): this
  replaceAll(slice: Slice): this
}

export interface RootReplaceMembers {
  /** The new tree, its derived state up to date. `rank` is what the changed nodes are raised to. */
  replace(from: number, to: number, slice?: Slice, rank?: number): RootNode
  replaceRootAttrs(attrs: Readonly<Record<string, unknown>>): RootNode
}
