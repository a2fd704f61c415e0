/*
 * Steps that insert or delete one whole node, each the usual inverse of the other. Both strip the
 * node with `deepCopy` for the target `replace` before it goes into a document or an inverse.
 * Where a single node can't describe what has to be undone, the inverse is a `ReplaceStep`
 * instead. Deleting needs the document from before the step to invert, since the step itself
 * stores only a position.
 */
import type { Mappable } from '#office/model/maps/mappable.ts'
import { ReplacePosMap } from '#office/model/maps/replace-pos-map.ts'
import type { StepMap } from '#office/model/maps/step-map.ts'
import type { Node } from '#office/model/nodes/node.ts'
import type { NodeJson } from '#office/model/nodes/node-json.ts'
import type { RootNode } from '#office/model/nodes/root-node.ts'
import { Slice } from '#office/model/nodes/slice.ts'
import type { ResolvedPos } from '#office/model/positions/resolved-pos.ts'
import type { Schema } from '#office/model/schema/schema.ts'
import { PositionStep, rootOf, storedPos } from './position-step.ts'
import { ReplaceStep } from './replace-step.ts'
import { type PreparedStep, Step, type StepJson } from './step.ts'

export class InsertNodeStep extends Step {
  readonly pos: number
  readonly node: Node

  constructor(pos: number, node: Node) {
    super()
    this.pos = pos
    this.node = node
  }

  static override fromJSON(schema: Schema, json: StepJson): InsertNodeStep {
    return new InsertNodeStep(json.pos as number, schema.nodeFromJSON(json.node as NodeJson))
  }

  /**
   * The prepared step carries the stripped copy, while the replacement reported with it holds the
   * node as it was given.
   */
  override doPrepare(): PreparedStep {
    const { pos, node } = this
    return {
      step: new InsertNodeStep(pos, node.deepCopy({ target: 'replace' })),
      replacements: [{ pos, insertionSlice: Slice.from(node) }],
    }
  }

  protected override doApply(doc: RootNode): RootNode {
    // Without the attributes and marks that steps can't set
    const node = this.node.deepCopy({ target: 'replace' })
    return doc.replace(this.pos, this.pos, Slice.from(node))
  }

  /** A text may have joined its neighbours, so that no node of its own is left to delete. */
  protected override doInvert(): Step {
    const { pos, node } = this
    // A text "ab" inserted at 5 is undone by removing 5 to 7, whatever text node those characters
    // are in by then.
    return node.isText ? new ReplaceStep(pos, pos + node.nodeSize) : new DeleteNodeStep(pos)
  }

  protected override doCreatePosMap(): StepMap {
    // Nothing is replaced at the position, and the node's size is added: with a node of size 4 at
    // 10, what stood at 12 moves to 16.
    return ReplacePosMap.create([this.pos, 0, this.node.nodeSize])
  }

  protected override doMap(mapping: Mappable): Step | null {
    // The 1 makes the position stay with what follows it, so the node lands behind content that
    // another change inserted at the same place. If the surroundings were deleted, the step is
    // dropped.
    const { pos, deleted } = mapping.mapResult(this.pos, 1)
    return deleted ? null : new InsertNodeStep(pos, this.node)
  }
}

export class DeleteNodeStep extends PositionStep {
  static override fromJSON(_schema: Schema, json: StepJson): DeleteNodeStep {
    return new DeleteNodeStep(storedPos(json))
  }

  protected override applyAtPos($pos: ResolvedPos): RootNode {
    return rootOf($pos).replace($pos.pos, $pos.pos + $pos.self!.nodeSize)
  }

  protected override invertAtPos($pos: ResolvedPos): Step {
    const { pos } = $pos
    const root = rootOf($pos)
    const node = $pos.self!.deepCopy({ target: 'replace' })
    // Sections of the document that begin or end with the node: only a slice can carry them.
    const places = root.type.placesBetween(root, pos, pos + node.nodeSize)
    // `InsertNodeStep` has no field for places, so it serves only where there are none to restore.
    return places
      ? new ReplaceStep(pos, pos, Slice.from(node).withPlaces(places))
      : new InsertNodeStep(pos, node)
  }

  protected override createPosMapAtPos($pos: ResolvedPos): StepMap {
    return ReplacePosMap.create([$pos.pos, $pos.self!.nodeSize, 0])
  }
}

InsertNodeStep.register('insertNode')
DeleteNodeStep.register('deleteNode')
