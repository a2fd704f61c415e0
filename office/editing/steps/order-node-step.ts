import { clamp } from 'es-toolkit'
import type { Mappable } from '#office/model/maps/mappable.ts'
import { ShiftPosMap } from '#office/model/maps/shift-pos-map.ts'
import type { StepMap } from '#office/model/maps/step-map.ts'
import type { RootNode } from '#office/model/nodes/root-node.ts'
import { Slice } from '#office/model/nodes/slice.ts'
import type { DepthInfo } from '#office/model/positions/depth-info.ts'
import type { Schema } from '#office/model/schema/schema.ts'
import { PathStep } from './path-step.ts'
import type { Step, StepJson, StepOutcome } from './step.ts'

/** Moves a node to another place among its siblings. */
export class OrderNodeStep extends PathStep {
  /** the node's index after the move; one past the end is the end */
  readonly index: number

  constructor(from: number, to: number, index: number) {
    super(from, to)
    this.index = index
  }

  static override fromJSON(_schema: Schema, json: StepJson): OrderNodeStep {
    return new OrderNodeStep(json.from as number, json.to as number, json.index as number)
  }

  protected override doApply(doc: RootNode): StepOutcome {
    const info = this.checkPathData(doc, this.from, this.to)
    if (!info) return 'No valid node in given from.'
    const { oldIndex, newIndex } = this.#indexesOf(info)
    if (oldIndex === newIndex) return doc

    const { $pos, node } = info
    const { parent } = $pos
    const content = parent.content
      .replaceChild(oldIndex, node.copy(node.content))
      .moveTo(oldIndex, newIndex)
    if (!parent.type.validContent(content, parent.attrs)) {
      return `Invalid order of content for node ${parent.name}`
    }
    if ($pos.depth > 0) {
      return doc.replace($pos.before(), $pos.after(), Slice.from(parent.copy(content)))
    }
    const first = Math.min(oldIndex, newIndex)
    const end = Math.max(oldIndex, newIndex) + 1
    const moved = Slice.from(content.cutByIndex(first, end))
    return doc.replace(doc.offsetAt(first), doc.offsetAt(end), moved)
  }

  #indexesOf({ $pos }: DepthInfo): { readonly oldIndex: number; readonly newIndex: number } {
    const last = $pos.parent.childCount - 1
    return { oldIndex: $pos.index(), newIndex: clamp(this.index, 0, last) }
  }

  protected override doCreatePosMap(doc: RootNode): StepMap {
    const info = this.checkPathData(doc, this.from, this.to)
    if (!info) return ShiftPosMap.empty
    const { oldIndex, newIndex } = this.#indexesOf(info)
    if (oldIndex === newIndex) return ShiftPosMap.empty

    const { $pos, node, pos } = info
    const target =
      oldIndex < newIndex
        ? $pos.parent.offsetAt(newIndex + 1) - node.nodeSize
        : $pos.parent.offsetAt(newIndex)
    return new ShiftPosMap([pos, node.nodeSize, $pos.start() + target])
  }

  protected override doInvert(doc: RootNode): Step | null {
    const info = this.checkPathData(doc, this.from, this.to)
    if (!info) return null
    const { from, to } = this.mapNodeResult(this.posMap(doc), this.from, this.to)
    return new OrderNodeStep(from, to, info.$pos.index())
  }

  protected override doMap(mapping: Mappable): Step | null {
    const { from, to, deleted } = this.mapNodeResult(mapping, this.from, this.to)
    return deleted ? null : new OrderNodeStep(from, to, this.index)
  }
}

OrderNodeStep.register('orderNode')
