import type { Mappable } from '#office/model/maps/mappable.ts'
import { ReplacePosMap } from '#office/model/maps/replace-pos-map.ts'
import type { StepMap } from '#office/model/maps/step-map.ts'
import type { SliceJson } from '#office/model/nodes/node-json.ts'
import type { RootNode } from '#office/model/nodes/root-node.ts'
import { Slice } from '#office/model/nodes/slice.ts'
import type { Schema } from '#office/model/schema/schema.ts'
import { hasContentBetween } from './has-content-between.ts'
import { type PreparedStep, Step, type StepJson, type StepOutcome } from './step.ts'

/**
 * Puts a slice in place of a range. The document gets a copy each time, because nodes remember what they
 * inherit where they stand, and a step may be kept, sent and applied again. With the target "replace",
 * a copy has only what can be set, and nothing that was worked out.
 */
export class ReplaceStep extends Step {
  readonly from: number
  readonly to: number
  readonly slice: Slice
  /** The step only joins, splits or wraps: it fails where it would take away content. */
  readonly structure: boolean

  constructor(from: number, to: number, slice = Slice.empty, structure = false) {
    super()
    this.from = from
    this.to = to
    this.slice = slice
    this.structure = structure
  }

  static override fromJSON(schema: Schema, json: StepJson): ReplaceStep {
    return new ReplaceStep(
      json.from as number,
      json.to as number,
      Slice.fromJSON(schema, json.slice as SliceJson | null),
      Boolean(json.structure),
    )
  }

  override doPrepare(): PreparedStep {
    const { from, to, slice, structure } = this
    return {
      step: new ReplaceStep(from, to, slice.deepCopy({ target: 'replace' }), structure),
      replacements: [{ pos: from, insertionSlice: slice }],
    }
  }

  protected override doApply(doc: RootNode): StepOutcome {
    const { from, to, slice } = this
    if (this.structure && hasContentBetween(doc, from, to)) {
      return 'Structure replace would overwrite content'
    }
    return doc.replace(from, to, slice.deepCopy({ target: 'replace' }))
  }

  protected override doInvert(doc: RootNode): Step {
    const { from, to, slice } = this
    const replaced = doc.slice(from, to).deepCopy({ target: 'replace' })
    const places = doc.type.placesBetween(doc, from, to)
    return new ReplaceStep(from, from + slice.size, replaced.withPlaces(places))
  }

  protected override doCreatePosMap(): StepMap {
    return ReplacePosMap.create([this.from, this.to - this.from, this.slice.size])
  }

  /** The new step loses `structure`. All apps that share a document have to map steps alike, and do it so. */
  protected override doMap(mapping: Mappable): Step | null {
    const { from, to, deleted } = mapping.mapRange(this.from, this.to)
    return deleted ? null : new ReplaceStep(from, Math.max(from, to), this.slice)
  }
}

ReplaceStep.register('replace')
