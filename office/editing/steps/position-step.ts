/*
 * Resolves a stored position to the node that starts there and hands it to hooks that subclasses
 * override. Applying, inverting and building the position map each resolve first, then call their
 * `AtPos` method. Where no accepted node stands, applying throws, while the other two give null.
 * Without overrides, a step returns the root as it is, with no inverse and no map.
 */
import type { CommentStore } from '#office/model/comments/comment-store.ts'
import type { Mappable } from '#office/model/maps/mappable.ts'
import type { StepMap } from '#office/model/maps/step-map.ts'
import type { Node } from '#office/model/nodes/node.ts'
import type { RootNode } from '#office/model/nodes/root-node.ts'
import { ReplaceError } from '#office/model/positions/doc-engine-error.ts'
import type { ResolvedPos } from '#office/model/positions/resolved-pos.ts'
import type { Schema } from '#office/model/schema/schema.ts'
import { Step, type StepJson, type StepOutcome } from './step.ts'

/** A change of the node that starts at a position. */
export class PositionStep extends Step {
  readonly pos: number

  constructor(pos: number) {
    super()
    this.pos = pos
  }

  /**
   * `new this` builds the class that the call is made on, so a subclass whose constructor takes
   * more than a position needs its own `fromJSON`.
   */
  static override fromJSON(_schema: Schema, json: StepJson): Step {
    return new this(json.pos as number)
  }

  /** The kinds of nodes that the steps of the class change. */
  static checkNode(_node: Node): boolean {
    return true
  }

  static resolvePos(doc: RootNode, pos: number, strict: true): ResolvedPos
  static resolvePos(doc: RootNode, pos: number, strict?: boolean): ResolvedPos | null
  static resolvePos(doc: RootNode, pos: number, strict = false): ResolvedPos | null {
    const $pos = doc.resolve(pos)
    if ($pos.self && this.checkNode($pos.self)) return $pos
    if (strict) throw new ReplaceError(`No valid node at position ${pos}.`)
    return null
  }

  checkNode(node: Node): boolean {
    return this.#class.checkNode(node)
  }

  resolvePos(doc: RootNode, strict: true): ResolvedPos
  resolvePos(doc: RootNode, strict?: boolean): ResolvedPos | null
  resolvePos(doc: RootNode, strict?: boolean): ResolvedPos | null {
    return this.#class.resolvePos(doc, this.pos, strict)
  }

  /**
   * Static methods are called through the instance's own class; with `PositionStep` named here, a
   * subclass's `checkNode` would be skipped and every node accepted.
   */
  get #class(): typeof PositionStep {
    return this.constructor as typeof PositionStep
  }

  protected override doApply(doc: RootNode, commentStore: CommentStore): StepOutcome {
    return this.applyAtPos(this.resolvePos(doc, true), commentStore)
  }

  protected applyAtPos($pos: ResolvedPos, _commentStore: CommentStore): StepOutcome {
    return rootOf($pos)
  }

  protected override doInvert(doc: RootNode, _commentStore: CommentStore): Step | null {
    const $pos = this.resolvePos(doc)
    return $pos && this.invertAtPos($pos)
  }

  protected invertAtPos(_$pos: ResolvedPos): Step | null {
    return null
  }

  protected override doCreatePosMap(doc: RootNode): StepMap | null {
    const $pos = this.resolvePos(doc)
    return $pos && this.createPosMapAtPos($pos)
  }

  protected createPosMapAtPos(_$pos: ResolvedPos): StepMap | null {
    return null
  }

  mapPos(mapping: Mappable): number | null {
    // Side 1 keeps the position with the node behind it: when 3 positions are inserted at 5, a
    // step at 5 moves to 8.
    const { pos, deleted } = mapping.mapNodeResult(this.pos, 1)
    return deleted ? null : pos
  }

  protected override doMap(mapping: Mappable): Step | null {
    const pos = this.mapPos(mapping)
    // Compared with null because 0 is a valid position, that of the document's first node.
    return pos === null ? null : this.with({ pos })
  }
}

/** Some stored steps have their position under the name `from`. */
export function storedPos({ pos, from }: StepJson): number {
  // `from` counts only where `pos` is null or undefined: `{ pos: 0, from: 4 }` gives 0.
  return (pos ?? from) as number
}

/** Steps resolve their positions in the root of a document. */
export function rootOf($pos: ResolvedPos): RootNode {
  return $pos.root as RootNode
}
