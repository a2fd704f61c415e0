import type { Node } from '#office/model/nodes/node.ts'
import type { RenderPassOptions } from '#office/model/rendering/render-pass-options.ts'
import { RENDER_NONE, RENDER_REDRAW } from '#office/model/state/ranks.ts'
import { type DirtyNodes, dirtyNode } from '../flush/dirty-nodes.ts'
import { findChildContainer, firstPmChild } from '../pm-element/children.ts'
import { isLineElement, readSize, writeOffset, writeSize } from '../pm-element/element-kinds.ts'
import { allSegments } from '../pm-element/segments.ts'
import type { RedrawnNodes } from '../view/view-events.ts'
import { childPlaces } from './child-places.ts'
import { DrawDomCursor } from './draw-dom-cursor.ts'
import { HookedDrawing, type HookedDrawingOptions } from './hooked-drawing.ts'
import { updateTrailingBreak } from './trailing-break.ts'

export interface DrawScope {
  /** to be drawn although the document didn't change there */
  readonly dirty?: DirtyNodes
  /** takes note of every node that is drawn anew */
  readonly redrawn?: RedrawnNodes
  /** Nobody sees anything before all is drawn. */
  readonly isDrawnAtOnce?: boolean
}

export type ScanOptions = RenderPassOptions & DrawScope

/** What became of a child, in the numbers that `slidePreview` is told. */
const childFate = { removed: -1, kept: 0, drawnAnew: 1 } as const

/** The node that was drawn before, and how far the scan has come in its children. */
interface OldChildren {
  readonly node: Node
  index: number
  offset: number
}

/** One walk over the children of a node. */
interface Scan {
  /** among what is on the page */
  readonly cursor: DrawDomCursor
  readonly oldChildren: OldChildren
  /** Whether an old child is also one of the new ones. */
  readonly isStillThere: (old: Node) => boolean
  readonly options: ScanOptions
}

/**
 * The redraw: compares the tree with the one that is on the page, keeps every element that still fits, and
 * draws only the rest.
 */
export abstract class DrawPluginBase<
  Options extends HookedDrawingOptions = HookedDrawingOptions,
> extends HookedDrawing<Options> {
  abstract linkDOM(node: Node, element: Element): void

  /**
   * Brings the element, drawn for the old node, up to date with the node, whose content starts at `start`.
   * Gives its segments or pages in which anything came or went.
   */
  scan(
    element: Element,
    node: Node,
    old: Node,
    start: number,
    options: ScanOptions,
  ): { readonly changed: readonly Element[] } {
    const cursor = new DrawDomCursor(element)
    const oldChildren: OldChildren = { node: old, index: 0, offset: 0 }
    const scan: Scan = { cursor, oldChildren, isStillThere: childTest(node), options }
    const findOld = indexFinder(old)
    let offset = 0
    for (const child of node.getContent()) {
      const pos = start + offset
      options.onBeforeRender?.(child)
      const index = findOld(child, oldChildren.index)
      if (index !== -1) this.#skipOld(oldChildren, index, pos)
      const oldChild = old.maybeChild(oldChildren.index)
      const kept = this.#keep(scan, child, oldChild, index !== -1, pos)
      if (kept && oldChild) {
        this.#report(childFate.kept, kept, child, pos, oldChildren.index)
        moveTo(cursor, kept, child, offset, oldChildren.offset)
        oldChildren.index++
        oldChildren.offset += oldChild.nodeSize
      } else {
        this.#drawAnew(cursor, child, offset, pos, options)
        this.#report(childFate.drawnAnew, child.dom, child, pos, -1)
      }
      offset += child.nodeSize
    }
    this.#skipOld(oldChildren, old.childCount, start + offset)
    cursor.removeRest()

    if (node.isTextblock) updateTrailingBreak(node, element)
    const changed = cursor.getChangedArray()
    this.hookChange(node, element, changed)
    return { changed }
  }

  /** The element that is there for the old child, once it shows the new one; undefined where it can't. */
  #keep(
    { cursor, oldChildren, isStillThere, options }: Scan,
    child: Node,
    old: Node | null,
    isSame: boolean,
    pos: number,
  ): Element | undefined {
    const rank = child.getRenderRank()
    child.resetRenderRank()
    if (isSame && rank === RENDER_NONE && !options.dirty?.has(child)) {
      return cursor.reach(oldChildren.offset)
    }
    if (!old || rank === RENDER_REDRAW || !this.#fits(child, old, options)) return undefined
    // Old nodes that are still to come keep their elements for themselves.
    if (old !== child && isStillThere(old)) return undefined
    return this.#reuse(cursor, child, old, oldChildren.offset, pos, options)
  }

  /** Whether what was drawn for the old node can show the new one, apart from the content. */
  #fits(node: Node, old: Node, { dirty }: ScanOptions): boolean {
    const isDirty = dirty?.get(old) === dirtyNode || dirty?.get(node) === dirtyNode
    if (isDirty || node.isText || node.shouldRender(old)) return false
    const element = old.dom
    if (node.isTextblock && (this.pm.enableBreakLineHook || (element && holdsLines(element)))) {
      return false
    }
    if (!element || !node.is('TableCell')) return true
    const isDisplayed = (element as HTMLElement).style.display !== 'none'
    return (node.getState('display') !== false) === isDisplayed
  }

  #reuse(
    cursor: DrawDomCursor,
    node: Node,
    old: Node,
    oldOffset: number,
    pos: number,
    options: ScanOptions,
  ): Element | undefined {
    const element = cursor.reach(oldOffset)
    if (!element) return undefined
    this.linkDOM(node, element)
    if (!old.isLeaf && !isLeftUndrawn(node, element, options)) {
      const { changed } = this.scan(element, node, old, pos + 1, options)
      for (const inner of changed) cursor.collectChanged(inner)
    }
    for (const segment of allSegments(element)) writeSize(segment, node.nodeSize)
    return element
  }

  #drawAnew(
    cursor: DrawDomCursor,
    node: Node,
    offset: number,
    pos: number,
    options: ScanOptions,
  ): void {
    options.redrawn?.set(node, pos)
    const renderer = node.schema.getDomRenderer()
    const { children } = renderer.renderNode(node, { ...options, pos, offset })
    // Marked ranges may cut a text into several elements.
    if (children.length !== 1 && !node.isInline) {
      throw new Error('not support multi-dom for non-inline node yet.')
    }
    for (const element of [...children]) cursor.insertBefore(element)
  }

  #skipOld(old: OldChildren, index: number, pos: number): void {
    for (; old.index < index; old.index++) {
      const child = old.node.child(old.index)
      this.#report(childFate.removed, child.dom, child, pos, -1)
      old.offset += child.nodeSize
    }
  }

  /** `oldIndex` is −1 for a child that is gone or new. */
  #report(
    change: (typeof childFate)[keyof typeof childFate],
    element: Element | null,
    node: Node,
    pos: number,
    oldIndex: number,
  ): void {
    this.pm.hook.slidePreview?.(change, element, node, pos, oldIndex)
  }
}

/** Finds old children from an index on. */
function indexFinder(old: Node): (node: Node, from: number) => number {
  let indexes: ReadonlyMap<Node, number> | undefined
  return (node, from) => {
    if (old.maybeChild(from) === node) return from
    indexes ??= childPlaces(old)
    const index = indexes.get(node) ?? -1
    return index >= from ? index : -1
  }
}

/** Whether nobody sees the node's content, and nothing was drawn of it before. */
function isLeftUndrawn(node: Node, element: Element, { filterUnseen }: ScanOptions): boolean {
  if (!filterUnseen?.(node)) return false
  const container = findChildContainer(element)
  return !container || !firstPmChild(container)
}

/** Finds out whether a node is one of the children. */
function childTest(parent: Node): (node: Node) => boolean {
  let children: ReadonlySet<Node> | undefined
  return node => {
    children ??= new Set(parent.getContent())
    return children.has(node)
  }
}

/** Whether the text was cut into lines. These have to be made anew with every change of it. */
function holdsLines(textblock: Element): boolean {
  const container = findChildContainer(textblock)
  const first = container && firstPmChild(container)
  return first !== undefined && isLineElement(first)
}

/** The elements of a node that stayed get its new offset, and the cursor passes them. */
function moveTo(
  cursor: DrawDomCursor,
  element: Element,
  node: Node,
  offset: number,
  oldOffset: number,
): void {
  if (!node.isText) {
    if (offset !== oldOffset) for (const at of allSegments(element)) writeOffset(at, offset)
    cursor.next()
    return
  }
  // A text may have been cut into several elements.
  const end = offset + node.nodeSize
  for (let at = offset; at < end; ) {
    const piece = cursor.next()
    if (!piece) return
    writeOffset(piece, at)
    at += readSize(piece) || node.nodeSize
  }
}
