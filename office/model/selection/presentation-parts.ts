import type { JsonConversionOptions } from '../marks/json-conversion.ts'
import type { Node } from '../nodes/node.ts'

// What selections ask of the nodes of presentations. Offsets count from the start of the node's
// content.

export type MemberVisitor<R> = (member: Node, offset: number) => R

/**
 * Objects that were grouped. The walks go through all depths; `stopOnResult` ends them at a result.
 */
export interface ObjectGroup extends Node {
  /** Also gives the groups, each before its members. */
  forEachFloating<R>(
    visit: MemberVisitor<R>,
    receiver?: unknown,
    stopOnResult?: boolean,
  ): R | undefined
  forEachBox<R>(visit: MemberVisitor<R>, receiver?: unknown, stopOnResult?: boolean): R | undefined
}

export interface TableBox extends Node {
  getTextBlockData(): { readonly node: Node; readonly offset: number }
}

/** The root of a presentation finds masters and layouts by id; not-a-number when there is none. */
export interface PresentationRoot extends Node {
  getMasterOffset(masterId: string | undefined): number
  getLayoutOffset(masterId: string | undefined, layoutId: string | undefined): number
}

export function isObjectGroup(node: Node): node is ObjectGroup {
  return node.is('ObjectGroup')
}

export function isTableBox(node: Node): node is TableBox {
  return node.is('TableBox')
}

export function isPresentationRoot(node: Node): node is PresentationRoot {
  return 'getMasterOffset' in node
}

export interface SlideJsonOptions extends JsonConversionOptions {
  /** objects are written as they lie on the slide, not in their group */
  readonly use_abs_transform?: boolean
}
