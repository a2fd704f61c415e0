/*
 * Gives access to the background and the objects of a slide-like node. Two indexes, which
 * subclasses can override, fix where the background and the object container lie, and the look-ups
 * by node, offset and data derive from them. The getters that return nodes filter the container's
 * direct children, while the `forEach` methods hand nodes with their offsets to `visitEach`. Only
 * `forEachFloating` and `forEachBox` reach into groups.
 */
import type { FoundNode } from '#office/model/nodes/content-query.ts'
import { Node } from '#office/model/nodes/node.ts'
import type { KindName } from '#office/model/schema/kinds.ts'
import type { MemberVisitor } from '#office/model/selection/presentation-parts.ts'
import { visitEach } from '#office/model/values/visit-each.ts'
import { boxesIn, floatingsIn } from '../floating/floatings-in.ts'
import { type HolderTypeName, holderTypeOf, matchesTypeId } from './holder-match.ts'
import { placedChildren } from './placed-children.ts'

type NodeTest = (node: Node) => boolean
/** The `type_id` of a placeholder; null and undefined stand for any. */
type TypeId = string | null | undefined

/** One node when only one is asked for, else all of them. */
type Matching<One extends boolean> = One extends true ? Node | undefined : readonly Node[]

/**
 * A master, a layout or a slide: a background, then the container of its objects. Offsets count from the
 * start of the node's content.
 */
export class AbstractSlideNode extends Node {
  /**
   * `SlidePath` asks for this index too, so an override moves the background for look-ups by
   * position as well. The content container must then get another index.
   */
  getBackgroundIdx(): number {
    return 0
  }

  getBackgroundNode(): Node {
    return this.child(this.getBackgroundIdx())
  }

  getBackgroundOffset(): number {
    return this.offsetAt(this.getBackgroundIdx())
  }

  getBackgroundData(): FoundNode {
    return this.childData(this.getBackgroundIdx())
  }

  getContentContainerIdx(): number {
    return 1
  }

  getContentContainerNode(): Node {
    return this.child(this.getContentContainerIdx())
  }

  getContentContainerOffset(): number {
    return this.offsetAt(this.getContentContainerIdx())
  }

  getContentContainerData(): FoundNode {
    return this.childData(this.getContentContainerIdx())
  }

  /**
   * Both parts come from one index, so the node is the one that starts at the offset.
   */
  protected childData(index: number): FoundNode {
    return { node: this.child(index), offset: this.offsetAt(index) }
  }

  /** Where a new object goes: above all others. */
  getInsertFloatingOffset(): number {
    const { node, offset } = this.getContentContainerData()
    // The last position inside the container, just before its end. An empty container at offset 2
    // has size 2 and gives 3; without the −1 the result would be 4, which is already behind the
    // container.
    return offset + node.nodeSize - 1
  }

  /**
   * With `findOne` the result is the first match or undefined, without it an array that may be
   * empty. Members of groups aren't tested. The cast is needed because TypeScript can't tie the
   * value of `findOne` to the type `One`.
   */
  getFloatingByFunc<One extends boolean = false>(test: NodeTest, findOne?: One): Matching<One> {
    const objects = this.getContentContainerNode().getContent()
    return (findOne ? objects.find(test) : objects.filter(test)) as Matching<One>
  }

  getFloatingByTypeName<One extends boolean = false>(
    typeName: string,
    findOne?: One,
  ): Matching<One> {
    return this.getFloatingByFunc(node => node.type.name === typeName, findOne)
  }

  getFloatingByTypeCheckKey<One extends boolean = false>(
    flag: KindName,
    findOne?: One,
  ): Matching<One> {
    return this.getFloatingByFunc(node => node.is(flag), findOne)
  }

  /** In spite of its name, it gives any objects when there is no flag. */
  getHolderByTypeCheckKey<One extends boolean = false>(
    flag?: KindName | null,
    typeId?: TypeId,
    findOne?: One,
  ): Matching<One> {
    // An object without a `type_id` of its own passes for any id. With neither flag nor id, this
    // returns the container's whole content.
    return this.getFloatingByFunc(
      node => (!flag || node.is(flag)) && matchesTypeId(node, typeId),
      findOne,
    )
  }

  getHolderByType<One extends boolean = false>(
    holderType: HolderTypeName,
    typeId?: TypeId,
    findOne?: One,
  ): Matching<One> {
    // For objects that aren't placeholders `holderTypeOf` gives undefined, which equals no holder
    // type, so they drop out without a check of their own.
    return this.getFloatingByFunc(
      node => holderTypeOf(node) === holderType && matchesTypeId(node, typeId),
      findOne,
    )
  }

  getHolder<One extends boolean = false>(typeId?: TypeId, findOne?: One): Matching<One> {
    return this.getHolderByTypeCheckKey('isHolder', typeId, findOne)
  }

  /**
   * Goes by the kind flag of the node, whereas `getHolderByType` compares the `holderType` of its
   * type. The getters for the other kinds below work the same way.
   */
  getTitleHolder<One extends boolean = false>(typeId?: TypeId, findOne?: One): Matching<One> {
    return this.getHolderByTypeCheckKey('isTitleHolder', typeId, findOne)
  }

  getSubTitleHolder<One extends boolean = false>(typeId?: TypeId, findOne?: One): Matching<One> {
    return this.getHolderByTypeCheckKey('isSubTitleHolder', typeId, findOne)
  }

  getBodyHolder<One extends boolean = false>(typeId?: TypeId, findOne?: One): Matching<One> {
    return this.getHolderByTypeCheckKey('isBodyHolder', typeId, findOne)
  }

  getPageNumHolder<One extends boolean = false>(typeId?: TypeId, findOne?: One): Matching<One> {
    return this.getHolderByTypeCheckKey('isPageNumHolder', typeId, findOne)
  }

  getDateTimeHolder<One extends boolean = false>(typeId?: TypeId, findOne?: One): Matching<One> {
    return this.getHolderByTypeCheckKey('isDateTimeHolder', typeId, findOne)
  }

  forEachTopFloating<R>(
    visit: MemberVisitor<R>,
    receiver?: unknown,
    stopOnResult?: boolean,
  ): R | undefined {
    // Takes a group as one object and doesn't visit its members.
    return visitEach(this.#topObjects(), visit, receiver, stopOnResult)
  }

  /** Also those in groups, each group before its members. */
  forEachFloating<R>(
    visit: MemberVisitor<R>,
    receiver?: unknown,
    stopOnResult?: boolean,
  ): R | undefined {
    const { node: container, offset } = this.getContentContainerData()
    // The container's content starts one position after the container itself, hence the +1. It
    // makes the offsets count from the start of this node's content, as those of `#topObjects` do.
    return visitEach(floatingsIn(container, offset + 1), visit, receiver, stopOnResult)
  }

  /** All objects but groups, also those inside groups. */
  forEachBox<R>(
    visit: MemberVisitor<R>,
    receiver?: unknown,
    stopOnResult?: boolean,
  ): R | undefined {
    const { node: container, offset } = this.getContentContainerData()
    return visitEach(boxesIn(container, offset + 1), visit, receiver, stopOnResult)
  }

  /** All placeholders, whatever their kind. */
  forEachHolder2<R>(
    visit: MemberVisitor<R>,
    receiver?: unknown,
    stopOnResult?: boolean,
  ): R | undefined {
    return this.forEachHolder('isHolder', null, visit, receiver, stopOnResult)
  }

  /** Without a flag, all placeholders, but no other objects. */
  forEachHolder<R>(
    flag: KindName | null | undefined,
    typeId: TypeId,
    visit: MemberVisitor<R>,
    receiver?: unknown,
    stopOnResult?: boolean,
  ): R | undefined {
    // The fallback flag is what keeps other objects out here; `getHolderByTypeCheckKey` has none.
    // Placeholders inside groups aren't visited, since the list holds top objects alone.
    const holders = this.#topObjects().filter(
      ([node]) => node.is(flag || 'isHolder') && matchesTypeId(node, typeId),
    )
    return visitEach(holders, visit, receiver, stopOnResult)
  }

  forEachHolderByType<R>(
    holderType: HolderTypeName,
    typeId: TypeId,
    visit: MemberVisitor<R>,
    receiver?: unknown,
    stopOnResult?: boolean,
  ): R | undefined {
    // The list is complete before the first visit, so the visitor can't change which placeholders
    // are visited.
    const holders = this.#topObjects().filter(
      ([node]) => holderTypeOf(node) === holderType && matchesTypeId(node, typeId),
    )
    return visitEach(holders, visit, receiver, stopOnResult)
  }

  /**
   * Pairs of node and offset, the order in which visitors take them. With the container at offset
   * 2, its first child gets 2 + 1 + 0 = 3.
   */
  #topObjects(): readonly (readonly [node: Node, offset: number])[] {
    return placedChildren(this.getContentContainerData()).map(({ node, offset }) => [node, offset])
  }
}
