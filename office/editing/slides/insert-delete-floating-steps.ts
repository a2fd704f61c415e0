/*
 * Adds objects to slides and deletes them, with steps that undo one another. An insertion is
 * undone by a deletion; a deletion is undone by an insertion or, when it dissolved a group of two,
 * by a step that builds the group again around the member that stayed, and that one is undone by a
 * deletion. While being applied, each step notes how objects moved in what they stand in, and
 * later steps are mapped through those notes, so they are there only after it has run. Places are
 * kept as places on the slide and turned into a group's terms on applying.
 */
import { MatrixUtil } from '#office/drawing/math/matrix-util.ts'
import { copyTransform, type TransformRecord } from '#office/drawing/math/transform-record.ts'
import { TransformUtil } from '#office/drawing/math/transform-util.ts'
import type { CustomMap } from '#office/model/maps/custom-map.ts'
import type { Mappable } from '#office/model/maps/mappable.ts'
import { ReplacePosMap } from '#office/model/maps/replace-pos-map.ts'
import type { StepMap } from '#office/model/maps/step-map.ts'
import { TransformDeltaMap } from '#office/model/maps/transform-delta-map.ts'
import type { Node } from '#office/model/nodes/node.ts'
import type { NodeJson } from '#office/model/nodes/node-json.ts'
import type { RootNode } from '#office/model/nodes/root-node.ts'
import { Slice } from '#office/model/nodes/slice.ts'
import type { Schema } from '#office/model/schema/schema.ts'
import type { PlacedObject } from '#office/model/selection/placed-object.ts'
import { type PreparedStep, Step, type StepJson, type StepOutcome } from '../steps/step.ts'
import { fitObjectGroups } from './fit-groups.ts'
import { FloatingPathStep, parentPlaceOf, placeOf, toCustomMap } from './floating-path-step.ts'
import { leaveGroup } from './group-floating-step.ts'
import { ObjectDelta } from './object-delta.ts'
import { rerouteConnectors } from './reroute-connectors.ts'
import { ParentChangeDelta } from './transform-deltas.ts'

/** Puts a new object on a slide or into a group. */
export class InsertFloatingStep extends Step {
  readonly pos: number
  /** on the slide, also for an object that comes into a group */
  readonly trans: TransformRecord | null
  /**
   * Its own transform gives way to the one worked out from `trans`, unless that is null.
   */
  readonly node: Node
  /**
   * Unset until the step is applied; each run starts a new map, so that moves from an earlier one
   * don't linger.
   */
  #deltas: TransformDeltaMap | undefined

  constructor(pos: number, trans: TransformRecord | null | undefined, node: Node) {
    super()
    this.pos = pos
    this.trans = trans ?? null
    this.node = node
  }

  static override fromJSON(schema: Schema, json: StepJson): InsertFloatingStep {
    return new InsertFloatingStep(
      json.pos as number,
      json.trans as TransformRecord | null,
      schema.nodeFromJSON(json.node as NodeJson),
    )
  }

  override doPrepare(): PreparedStep {
    const { pos, trans, node } = this
    return {
      step: new InsertFloatingStep(pos, trans, node.deepCopy({ target: 'replace' })),
      replacements: [{ pos, insertionSlice: Slice.from(node) }],
    }
  }

  protected override doApply(doc: RootNode): StepOutcome {
    const { parent } = doc.resolve(this.pos)
    const group = parent.is('ObjectGroup') ? placeOf(parent) : {}
    // Worked out only now, from the group as it is in this document: if the group has moved since
    // the step was made, the object still lands at the same place on the slide.
    const transform = this.trans && TransformUtil.split(group.transform, this.trans, group.matrix)
    const node = this.node
      .copy(this.node.content, transform && { transform })
      .deepCopy({ target: 'replace' })
    this.#deltas = new TransformDeltaMap()
    const changed = doc.replace(this.pos, this.pos, Slice.from(node))
    // Needs the changed document, where the new object stands at `pos`.
    return rerouteConnectors(changed.resolve(this.pos), this.#deltas)
  }

  protected override doCreatePosMap(): StepMap {
    return ReplacePosMap.create([this.pos, 0, this.node.nodeSize])
  }

  /** What the step did to the places of lines, if it did anything. */
  get trans_map(): TransformDeltaMap | undefined {
    return this.#deltas?.size ? this.#deltas : undefined
  }

  override customMap(): CustomMap | null {
    return toCustomMap(this.trans_map)
  }

  /**
   * The document isn't needed: what goes in differs from `node` in its transform, not in its size.
   */
  protected override doInvert(): Step {
    return new DeleteFloatingStep(this.pos, this.pos + this.node.nodeSize)
  }

  /**
   * Never null, unlike a deletion, which is dropped once its object is gone. `trans` stays as it
   * is, being a place on the slide.
   */
  protected override doMap(mapping: Mappable): Step {
    return new InsertFloatingStep(mapping.map(this.pos, 1), this.trans, this.node)
  }
}

/** A group of two objects, one of which is deleted. */
interface LiftData {
  readonly group: PlacedObject
  /** the member that stays */
  readonly other: PlacedObject
  /**
   * 0 or 1; undoing needs it to put the member back on its side of the other.
   */
  readonly otherIndex: number
}

/** Deletes an object. A group that would keep a single member goes, too, and that member takes its place. */
export class DeleteFloatingStep extends FloatingPathStep {
  static override fromJSON(_schema: Schema, json: StepJson): DeleteFloatingStep {
    return new DeleteFloatingStep(json.from as number, json.to as number)
  }

  /** For apps that ask steps what they put into the document: nothing. */
  get slice(): Slice {
    return Slice.empty
  }

  /** For the object at the position; null unless it is in a group with one other member. */
  findLiftData(doc: RootNode, pos: number): LiftData | null {
    // The position has to be the start of the object, so that the parent is its group and the
    // index its own. The positions returned are those before the deletion.
    const $pos = doc.resolve(pos)
    const group = $pos.parent
    if (!group.is('ObjectGroup') || group.childCount !== 2) return null
    const otherIndex = $pos.index() === 0 ? 1 : 0
    return {
      group: { node: group, pos: $pos.before() },
      other: { node: group.child(otherIndex), pos: $pos.start() + group.offsetAt(otherIndex) },
      otherIndex,
    }
  }

  protected override doApply(doc: RootNode): StepOutcome {
    if (!this.checkFloatingNode(doc, this.from, this.to)) return 'No valid node in given `from`.'
    const deltas = this.startDeltas()
    const lift = this.findLiftData(doc, this.from)
    // Where the remaining member ends up, or else where the gap is. After a lift, the group that
    // matters below is the one further out, if there is one.
    const pos = lift?.group.pos ?? this.from
    const isInGroup = doc.resolve(pos).parent.is('ObjectGroup')
    const changed = lift ? dissolve(doc, lift, deltas) : doc.replace(this.from, this.to)
    // Comes last, because a group is measured by the members it has left.
    return isInGroup ? fitObjectGroups(changed, [pos], deltas) : changed
  }

  protected override _genPosMap(doc: RootNode): StepMap {
    const lift = this.findLiftData(doc, this.from)
    if (!lift) return ReplacePosMap.create([this.from, this.to - this.from, 0])
    const { group, other } = lift
    const otherEnd = other.pos + other.node.nodeSize
    const groupEnd = group.pos + group.node.nodeSize
    // A group at 10 with members of sizes 4 and 6 ends at 22. Deleting the first removes 10 to 15
    // and 21 to 22; deleting the second removes 10 to 11 and 15 to 22. Positions inside the other
    // member survive either way.
    return ReplacePosMap.create([
      group.pos,
      other.pos - group.pos,
      0,
      otherEnd,
      groupEnd - otherEnd,
      0,
    ])
  }

  /**
   * Takes the document from before the deletion, as the object and its group are read from it.
   */
  protected override doInvert(doc: RootNode): Step | null {
    const node = this.checkFloatingNode(doc, this.from, this.to)
    if (!node) return null
    const lift = this.findLiftData(doc, this.from)
    if (!lift) {
      // A placeholder may have the place that its layout gives it.
      const transform = node.attrs.transform
        ? (copyTransform(placeOf(node).transform) as TransformRecord)
        : null
      return new InsertFloatingStep(this.from, transform, node.deepCopy({ target: 'replace' }))
    }
    const { group, other, otherIndex } = lift
    // The member that stays is stored without content: undoing takes that from the document, so
    // edits made to it in the meantime are kept.
    const template = group.node.copy(
      group.node.content.replaceChild(otherIndex, other.node.copy([])),
    )
    // The range is that of the remaining member after the deletion: at the group's start, with its
    // own size.
    return new LiftDownFloatingStep(
      group.pos,
      group.pos + other.node.nodeSize,
      copyTransform(placeOf(group.node).transform) as TransformRecord,
      template.deepCopy({ target: 'replace' }),
      otherIndex,
    )
  }
}

/**
 * Swaps the whole group for its remaining member in a single replacement, so a group further out
 * keeps its number of members.
 */
function dissolve(doc: RootNode, { group, other }: LiftData, deltas: TransformDeltaMap): RootNode {
  const outside = parentPlaceOf(group.node)
  const delta = ParentChangeDelta.between(placeOf(group.node), outside)
  deltas.set(group.pos, ObjectDelta.of(other.node, delta))
  const left = Slice.from(leaveGroup(other.node, outside))
  return doc.replace(group.pos, group.pos + group.node.nodeSize, left)
}

/** Takes back the deletion of one of two members: the group is there again, with the other one in it. */
export class LiftDownFloatingStep extends FloatingPathStep {
  /** the group's place on the slide */
  readonly trans: TransformRecord
  /** the group with both members; the object gives its content to one of them */
  readonly node: Node
  /** of that member: 0 or 1 */
  readonly index: number

  constructor(from: number, to: number, trans: TransformRecord, node: Node, index: number) {
    super(from, to)
    this.trans = trans
    this.node = node
    this.index = index
  }

  static override fromJSON(schema: Schema, json: StepJson): LiftDownFloatingStep {
    return new LiftDownFloatingStep(
      json.from as number,
      json.to as number,
      json.trans as TransformRecord,
      schema.nodeFromJSON(json.node as NodeJson),
      json.index as number,
    )
  }

  /** The index of the member that was deleted. */
  get del_index(): number {
    return this.index === 0 ? 1 : 0
  }

  /** How many positions of the group come before the object. */
  get before_size(): number {
    // The 1 is for the group's own start. With a deleted first member of size 4 this is 5; with
    // the second one deleted it is 1.
    return this.node.offsetAt(this.index) + 1
  }

  /** How many positions of the group come after the object. */
  get after_size(): number {
    // The size of the emptied member cancels out. With a deleted second member of size 6 this is
    // 7, the last 1 being the group's end.
    return this.node.nodeSize - this.before_size - this.node.child(this.index).nodeSize
  }

  protected override doApply(doc: RootNode): StepOutcome {
    const { trans, index, node: template } = this
    if (template.childCount !== 2) return `Child count of node is not 2. (${template.childCount})`
    if (index !== 0 && index !== 1) return `Invalid index. (${index})`
    const object = this.checkFloatingNode(doc, this.from, this.to)
    if (!object) return 'No valid node in given `from`.'

    const deltas = this.startDeltas()
    const outside = parentPlaceOf(object)
    const matrix = MatrixUtil.fromTransform(trans)
    const inside = { transform: trans, matrix }
    const delta = ParentChangeDelta.between(outside, inside)
    // Keyed by where the object stands once the group is around it, not by where it is now.
    deltas.set(this.from + this.before_size, ObjectDelta.of(object, delta))

    const group = template.deepCopy({ target: 'replace' })
    // The attributes are those stored with the group, the member's place in it among them; only
    // the content comes from the object.
    const member = group.child(index).copy(object.content)
    const transform = TransformUtil.split(outside.transform, trans, outside.matrix, matrix)
    const filled = group.copy(group.content.replaceChild(index, member), { transform })
    const changed = doc.replace(this.from, this.to, Slice.from(filled))
    return rerouteConnectors(changed.resolve(this.from), deltas)
  }

  protected override _genPosMap(): StepMap {
    // Mirrors the map of the deletion: an object at 10 to 16, with 5 positions before it and 1
    // after, comes to lie at 15 to 21.
    return ReplacePosMap.create([this.from, 0, this.before_size, this.to, 0, this.after_size])
  }

  protected override doInvert(doc: RootNode): Step | null {
    const object = this.checkFloatingNode(doc, this.from, this.to)
    if (!object) return null
    const restored = this.node.child(this.del_index)
    // Counts with the size of the object in the document, as the one stored in `node` may be
    // empty. Behind an object of size 4 at 10, the restored member starts at 15.
    const start = this.from + 1 + (this.del_index === 1 ? object.nodeSize : 0)
    return new DeleteFloatingStep(start, start + restored.nodeSize)
  }
}

// The suggestion handler for objects is registered under the names of the insertion and the
// deletion, so a change here has to be made there, too.
InsertFloatingStep.register('insertFloating')
LiftDownFloatingStep.register('liftDownFloating')
DeleteFloatingStep.register('deleteFloating')
