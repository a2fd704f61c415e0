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
 * Replaces a range but for a gap in it, whose content then stands at an offset in the slice: so nodes
 * are wrapped and unwrapped without a copy of what they hold.
 */
export class ReplaceAroundStep extends Step {
  readonly from: number
  readonly to: number
  readonly gapFrom: number
  readonly gapTo: number
  readonly slice: Slice
  /** the gap's place, an offset in the slice's own size */
  readonly insert: number
  /** The step fails where it would take away content. */
  readonly structure: boolean
  /**
   * For apps, which find it in the step's JSON: nothing here asks for it. Mapped steps, inverses and steps that were read
   * from JSON don't have it.
   */
  readonly skipSuggest: boolean

  constructor(
    from: number,
    to: number,
    gapFrom: number,
    gapTo: number,
    slice: Slice,
    insert: number,
    structure = false,
    skipSuggest = false,
  ) {
    super()
    this.from = from
    this.to = to
    this.gapFrom = gapFrom
    this.gapTo = gapTo
    this.slice = slice
    this.insert = insert
    this.structure = structure
    this.skipSuggest = skipSuggest
  }

  static override fromJSON(schema: Schema, json: StepJson): ReplaceAroundStep {
    return new ReplaceAroundStep(
      json.from as number,
      json.to as number,
      json.gapFrom as number,
      json.gapTo as number,
      Slice.fromJSON(schema, json.slice as SliceJson | null),
      json.insert as number,
      Boolean(json.structure),
    )
  }

  override doPrepare(): PreparedStep {
    const slice = this.slice.deepCopy({ target: 'replace' })
    return { step: this.with({ slice }) }
  }

  protected override doApply(doc: RootNode): StepOutcome {
    const { from, to, gapFrom, gapTo, insert } = this
    if (
      this.structure &&
      (hasContentBetween(doc, from, gapFrom) || hasContentBetween(doc, gapTo, to))
    ) {
      return 'Structure gap-replace would overwrite content'
    }
    const gap = doc.slice(gapFrom, gapTo)
    if (gap.openLeft > 0 || gap.openRight > 0) return 'Gap is not a flat range'
    const slice = this.slice.deepCopy({ target: 'replace' })
    if (!(insert >= 0 && insert <= slice.size)) return 'Content does not fit in gap'
    return doc.replace(from, to, slice.insertAt(insert, gap.content))
  }

  protected override doInvert(doc: RootNode): Step {
    const { from, to, gapFrom, gapTo, slice, insert } = this
    const gap = gapTo - gapFrom
    const replaced = doc
      .slice(from, to)
      .removeBetween(gapFrom - from, gapTo - from)
      .deepCopy({ target: 'replace' })
    return new ReplaceAroundStep(
      from,
      from + slice.size + gap,
      from + insert,
      from + insert + gap,
      replaced,
      gapFrom - from,
      this.structure,
    )
  }

  protected override doCreatePosMap(): StepMap {
    const { from, to, gapFrom, gapTo, slice, insert } = this
    return ReplacePosMap.create([
      from,
      gapFrom - from,
      insert,
      gapTo,
      to - gapTo,
      slice.size - insert,
    ])
  }

  protected override doMap(mapping: Mappable): Step | null {
    const { from, to, deleted } = mapping.mapRange(this.from, this.to)
    const gapFrom = mapping.map(this.gapFrom, -1)
    const gapTo = mapping.map(this.gapTo, 1)
    if (deleted || gapFrom < from || gapTo > to) return null
    return new ReplaceAroundStep(from, to, gapFrom, gapTo, this.slice, this.insert, this.structure)
  }
}

ReplaceAroundStep.register('replaceAround')
