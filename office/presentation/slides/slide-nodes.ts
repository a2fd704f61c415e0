/*
 * Adds to the common slide node what masters and slides have as their third child: a container of
 * layouts, or a note. Masters also look up their layouts by id or in order, building on one list
 * of layouts with offsets. Offsets count from the start of the master's or slide's own content, so
 * `PresentationRootNode` adds the node's offset and 1 to them.
 */
import type { FoundNode } from '#office/model/nodes/content-query.ts'
import type { Node } from '#office/model/nodes/node.ts'
import { visitEach } from '#office/model/values/visit-each.ts'
import { AbstractSlideNode } from './abstract-slide-node.ts'
import { placedChildren } from './placed-children.ts'

export class MasterNode extends AbstractSlideNode {
  /**
   * Follows the background at 0 and the object container at 1. The other layout methods depend on
   * this index.
   */
  getLayoutContainerIdx(): number {
    return 2
  }

  getLayoutContainerNode(): Node {
    return this.child(this.getLayoutContainerIdx())
  }

  getLayoutContainerOffset(): number {
    return this.offsetAt(this.getLayoutContainerIdx())
  }

  getLayoutContainerData(): FoundNode {
    return this.childData(this.getLayoutContainerIdx())
  }

  /** Where a new layout goes: after all others. */
  getInsertLayoutOffset(): number {
    // The position just before the container's end. For a container of size 10 at offset 6 that is
    // 15.
    return this.getLayoutContainerOffset() + this.getLayoutContainerNode().nodeSize - 1
  }

  getLayoutNodes(): Node[] {
    return this.getLayoutContainerNode().childs
  }

  getLayoutDatas(): FoundNode[] {
    return placedChildren(this.getLayoutContainerData())
  }

  getLayoutOffsets(): number[] {
    return this.getLayoutDatas().map(({ offset }) => offset)
  }

  forEachLayout<R>(
    visit: (layout: Node, offset: number, index: number) => R,
    receiver?: unknown,
    stopOnResult?: boolean,
  ): R | undefined {
    const layouts = this.getLayoutDatas().map(
      ({ node, offset }, index) => [node, offset, index] as const,
    )
    return visitEach(layouts, visit, receiver, stopOnResult)
  }

  /** The first of that id, or the first of all when no id is given. */
  getLayoutData(id?: string | null): FoundNode | undefined {
    // Takes the first match, whereas `createLayoutNodeMap` keeps the last, so they differ where
    // two layouts share an id.
    return this.getLayoutDatas().find(({ node }) => id == null || node.attrs.id === id)
  }

  getLayoutNode(id?: string | null): Node | undefined {
    return this.getLayoutData(id)?.node
  }

  getLayoutOffset(id?: string | null): number {
    // A layout that isn't there has no offset, and NaN can't be taken for a real one.
    return this.getLayoutData(id)?.offset ?? Number.NaN
  }

  /** By id; of two layouts with one id the later counts. */
  createLayoutNodeMap(): Map<string, Node> {
    return new Map(this.getLayoutNodes().map(layout => [layout.attrs.id as string, layout]))
  }
}

/**
 * Has just the two children that the base class knows, so it needs no index of its own.
 */
export class LayoutNode extends AbstractSlideNode {}

export class SlideNode extends AbstractSlideNode {
  /**
   * The same index as a master's layout container, so code that holds an `AbstractSlideNode` can't
   * tell from the index which of the two it gets.
   */
  getNoteIdx(): number {
    return 2
  }

  getNoteNode(): Node {
    return this.child(this.getNoteIdx())
  }

  getNoteOffset(): number {
    return this.offsetAt(this.getNoteIdx())
  }

  getNoteData(): FoundNode {
    return this.childData(this.getNoteIdx())
  }
}
