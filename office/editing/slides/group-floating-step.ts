import { MatrixUtil } from '#office/drawing/math/matrix-util.ts'
import type { TransformRecord } from '#office/drawing/math/transform-record.ts'
import { TransformUtil } from '#office/drawing/math/transform-util.ts'
import { GroupPosMap } from '#office/model/maps/group-pos-map.ts'
import type { Mappable } from '#office/model/maps/mappable.ts'
import { ReplacePosMap } from '#office/model/maps/replace-pos-map.ts'
import type { StepMap } from '#office/model/maps/step-map.ts'
import type { TransformDeltaMap } from '#office/model/maps/transform-delta-map.ts'
import type { JsonConversionOptions } from '#office/model/marks/json-conversion.ts'
import type { Node } from '#office/model/nodes/node.ts'
import type { NodeJson } from '#office/model/nodes/node-json.ts'
import type { RootNode } from '#office/model/nodes/root-node.ts'
import { Slice } from '#office/model/nodes/slice.ts'
import type { Schema } from '#office/model/schema/schema.ts'
import type { PlacedObject } from '#office/model/selection/placed-object.ts'
import type { Step, StepJson, StepOutcome } from '../steps/step.ts'
import { applyTransforms, type TransformMap } from './apply-transforms.ts'
import { fitObjectGroup } from './fit-groups.ts'
import { GroupablePathStep, GroupPathStep, parentPlaceOf, placeOf } from './floating-path-step.ts'
import { ObjectDelta } from './object-delta.ts'
import { ParentChangeDelta, type Placement } from './transform-deltas.ts'

/** Gathers objects in a new group, which takes the place of the last of them. */
export class GroupFloatingStep extends GroupablePathStep {
  readonly from_arr: readonly number[]
  readonly to_arr: readonly number[]
  /** what the group is to be; its content doesn't matter */
  readonly node: Node
  /** The new group goes into the group that the objects are in already. For undoing the dissolving of such a group. */
  readonly nested: true | undefined

  constructor(from_arr: readonly number[], to_arr: readonly number[], node: Node, nested?: true) {
    super(Math.min(...from_arr), Math.max(...to_arr))
    this.from_arr = from_arr
    this.to_arr = to_arr
    this.node = node
    this.nested = nested
  }

  static override fromJSON(schema: Schema, json: StepJson): GroupFloatingStep {
    return new GroupFloatingStep(
      json.from_arr as readonly number[],
      json.to_arr as readonly number[],
      schema.nodeFromJSON(json.node as NodeJson),
      json.nested as true | undefined,
    )
  }

  /**
   * The objects in the document's order, without those that are in a group already, unless the new one belongs
   * there. An empty list when fewer than two are left; null when a range isn't that of an object, or is there twice.
   */
  checkGroup(
    doc: RootNode,
    from_arr: readonly number[],
    to_arr: readonly number[],
  ): readonly PlacedObject[] | null {
    if (from_arr.length !== to_arr.length || new Set(from_arr).size !== from_arr.length) return null
    const byGroup = new Map<Node | null, PlacedObject[]>([[null, []]])
    for (const [i, pos] of from_arr.entries()) {
      const $pos = this.checkGroupableResolvedPos(doc, pos, to_arr[i])
      if (!$pos?.self) return null
      const group = $pos.parent.is('ObjectGroup') ? $pos.parent : null
      if (group && !this.nested) continue
      const members = byGroup.get(group) ?? []
      byGroup.set(group, members)
      members.push({ node: $pos.self, pos })
    }
    for (const [group, members] of byGroup) {
      // With all members in it, the new group would be the only member of the old one.
      const canGroup = members.length > 1 && members.length !== group?.childCount
      if (canGroup) return members.sort((a, b) => a.pos - b.pos)
    }
    return []
  }

  protected override doApply(doc: RootNode): StepOutcome {
    const { from_arr, to_arr } = this
    if (from_arr.length !== to_arr.length) {
      return `Array of \`from\` and \`to\` has different length. (${from_arr}, ${to_arr})`
    }
    const members = this.checkGroup(doc, from_arr, to_arr)
    if (!members) return 'No groupable node at given position.'
    const deltas = this.startDeltas()
    return members.length === 0 ? doc : this.#group(doc, members, deltas)
  }

  #group(doc: RootNode, members: readonly PlacedObject[], deltas: TransformDeltaMap): RootNode {
    const template = this.node.deepCopy({ target: 'replace' })
    const transform = template.attrs.transform as TransformRecord
    const place = { transform, matrix: MatrixUtil.fromTransform(transform) }
    const content = members.map(({ node }) => {
      const own = placeOf(node)
      const inGroup = TransformUtil.split(transform, own.transform, place.matrix, own.matrix)
      return node.copy(node.content, { transform: inGroup })
    })
    const outside = parentPlaceOf(members[0]!.node)
    const group = template.copy(content, {
      transform: TransformUtil.split(outside.transform, transform, outside.matrix, place.matrix),
    })

    // The new group comes first: one around it must never be left with a single member.
    const last = members.at(-1)!
    let changed = doc.replace(last.pos, last.pos + last.node.nodeSize, Slice.from(group))
    for (const { node, pos } of members.slice(0, -1).reverse()) {
      changed = changed.replace(pos, pos + node.nodeSize)
    }
    const groupPos = groupPosOf(members)

    const delta = ParentChangeDelta.between(outside, place)
    for (const { offset, index } of group.iterateChildren()) {
      deltas.set(groupPos + 1 + offset, ObjectDelta.of(members[index]!.node, delta))
    }
    const transforms: TransformMap = new Map()
    fitObjectGroup(deltas, transforms, changed.nodeAt(groupPos)!, groupPos)
    return applyTransforms(changed, transforms)
  }

  protected override _genPosMap(doc: RootNode): StepMap {
    const members = this.checkGroup(doc, this.from_arr, this.to_arr) ?? []
    return members.length > 0 ? new GroupPosMap(members, members.at(-1)!.pos) : GroupPosMap.empty
  }

  protected override doInvert(doc: RootNode): Step | null {
    const members = this.checkGroup(doc, this.from_arr, this.to_arr) ?? []
    if (members.length === 0) return null
    const last = members.at(-1)!
    // The group adds its own start and end.
    return new UngroupFloatingStep(groupPosOf(members), last.pos + last.node.nodeSize + 2)
  }

  protected override doMap(mapping: Mappable): Step | null {
    const ranges = this.from_arr
      .map((from, i) => mapping.mapNodeRange(from, this.to_arr[i]!))
      .filter(({ deleted }) => !deleted)
    if (ranges.length < 2) return null
    return new GroupFloatingStep(
      ranges.map(({ from }) => from),
      ranges.map(({ to }) => to),
      this.node,
      this.nested,
    )
  }

  override toJSON(options?: JsonConversionOptions): StepJson {
    const { stepType, from_arr, to_arr, node, nested } = this
    return { stepType, from_arr, to_arr, node: node.toJSON(options), ...(nested && { nested }) }
  }
}

/** Where the last member is once the others are gone. */
function groupPosOf(members: readonly PlacedObject[]): number {
  return members.slice(0, -1).reduce((pos, { node }) => pos - node.nodeSize, members.at(-1)!.pos)
}

/** Dissolves a group: its members stay where they are on the slide. */
export class UngroupFloatingStep extends GroupPathStep {
  static override fromJSON(_schema: Schema, json: StepJson): UngroupFloatingStep {
    return new UngroupFloatingStep(json.from as number, json.to as number)
  }

  protected override doApply(doc: RootNode): StepOutcome {
    const group = this.checkGroupNode(doc, this.from, this.to)
    if (!group) return 'No group node at given position.'
    const deltas = this.startDeltas()
    const outside = parentPlaceOf(group)
    const delta = ParentChangeDelta.between(placeOf(group), outside)
    const members = Array.from(group.iterateChildren(), ({ node, offset }) => {
      deltas.set(this.from + offset, ObjectDelta.of(node, delta))
      return leaveGroup(node, outside)
    })
    return doc.replace(this.from, this.to, Slice.from(members))
  }

  protected override _genPosMap(): StepMap {
    return ReplacePosMap.create([this.from, 1, 0, this.to - 1, 1, 0])
  }

  protected override doInvert(doc: RootNode): Step | null {
    const group = this.checkGroupNode(doc, this.from, this.to)
    if (!group) return null
    const members = Array.from(group.iterateChildren(), ({ node, offset }) => ({
      from: this.from + offset,
      to: this.from + offset + node.nodeSize,
    }))
    const { transform } = placeOf(group)
    return new GroupFloatingStep(
      members.map(({ from }) => from),
      members.map(({ to }) => to),
      group.copy([], transform ? { transform } : null).deepCopy({ target: 'replace' }),
      doc.resolve(this.from).parent.is('ObjectGroup') || undefined,
    )
  }
}

/** The member as it has to be outside of its group to lie where it did. */
export function leaveGroup(member: Node, outside: Placement): Node {
  const own = placeOf(member)
  const transform = TransformUtil.split(
    outside.transform,
    own.transform,
    outside.matrix,
    own.matrix,
  )
  return member.copy(member.content, { transform })
}

GroupFloatingStep.register('groupFloatingV2')
UngroupFloatingStep.register('ungroupFloating')
