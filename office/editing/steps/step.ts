import { CommentStore } from '#office/model/comments/comment-store.ts'
import type { CustomMap } from '#office/model/maps/custom-map.ts'
import type { Mappable } from '#office/model/maps/mappable.ts'
import { ReplacePosMap } from '#office/model/maps/replace-pos-map.ts'
import type { StepMap } from '#office/model/maps/step-map.ts'
import type { JsonConversionOptions } from '#office/model/marks/json-conversion.ts'
import { RootNode } from '#office/model/nodes/root-node.ts'
import type { Slice } from '#office/model/nodes/slice.ts'
import { ReplaceError } from '#office/model/positions/doc-engine-error.ts'
import type { Schema } from '#office/model/schema/schema.ts'
import { isRecord } from '#office/model/values/records.ts'
import { KnownChanges } from './known-changes.ts'
import { StepError } from './step-error.ts'
import { StepResult, type StepSuccess } from './step-result.ts'

export interface StepJson {
  readonly stepType: string
  readonly [field: string]: unknown
}

/** Content that a step brings into the document, before it was copied for that: the copy lacks the ids of comments. */
export interface StepReplacement {
  readonly pos: number
  readonly insertionSlice: Slice
}

export interface PreparedStep {
  /** the step to apply */
  readonly step: Step
  readonly replacements?: readonly StepReplacement[]
}

/** A new document, a new comment store, a whole result, or the reason of a refusal. */
export type StepOutcome = RootNode | CommentStore | StepResult | string

type StepClass = typeof Step

const classesById = new Map<string, StepClass>()

/**
 * One atomic change of a document and its comments. Steps are plain values: the constructor of a class takes all fields, in
 * the order in which it sets them, and they are the step's JSON. A step is made for one document and must be mapped before
 * it is applied to a later one.
 */
export abstract class Step {
  /** The name in JSON, given by `register`. */
  static stepType = ''

  readonly #known = new KnownChanges()

  /** Has the steps, once applied in their order, make one change of the document together. */
  static join(steps: readonly Step[], before: RootNode, after: RootNode): void {
    KnownChanges.join(
      steps.map(step => step.#known),
      before,
      after,
    )
  }

  /** The class's `stepType`, which apps know by both names. */
  get jsonID(): string {
    return (this.constructor as StepClass).stepType
  }

  get stepType(): string {
    return this.jsonID
  }

  is(id: string): boolean {
    return this.stepType === id
  }

  /** The step to apply to the document in place of this one, with what it inserts. */
  prepare(doc: RootNode): PreparedStep {
    const prepared = this.doPrepare(doc)
    prepared.step.#known.takeOver(this.#known)
    return prepared
  }

  doPrepare(_doc: RootNode): PreparedStep {
    return { step: this }
  }

  apply(doc: RootNode, commentStore: CommentStore): StepResult {
    // State of nodes that was put off (`DeferredStates`) is worked out now: the new document shares these nodes, and its first
    // update would take their state for done.
    doc.getGlobalState().deferred?.finish()
    const joint = this.#known.jointAt(doc)
    if (joint) {
      return StepResult.ok(joint.after.maybeUpdateState({ partialUpdate: true }), commentStore)
    }
    const result = this.#applySafely(doc, commentStore)
    if (!result.succ) return result
    // Both documents share nodes, whose derived state is that of the newer one by now: the old one gets its own back.
    const restored = this.#known.documentBefore(doc)?.updateState({ partialUpdate: true })
    this.#known.note(doc, restored ?? result.doc)
    return restored ? StepResult.ok(restored, result.commentStore) : result
  }

  /** What the model refuses is a failure; any other error is the caller's. */
  #applySafely(doc: RootNode, commentStore: CommentStore): StepResult {
    try {
      return toResult(this.doApply(doc, commentStore), doc, commentStore)
    } catch (error) {
      const isRefusal = error instanceof ReplaceError || error instanceof StepError
      if (isRefusal) return StepResult.fail(error.message)
      throw error
    }
  }

  protected doApply(_doc: RootNode, _commentStore: CommentStore): StepOutcome {
    throw new Error('must override')
  }

  /**
   * The step that undoes this one, told by the state before it; null when there is none. Applied to the very document that
   * this step made, it gives back the very one before (`KnownChanges`).
   */
  invert(doc: RootNode, commentStore: CommentStore): Step | null {
    try {
      const before = this.#known.jointAt(doc)?.before ?? doc
      const inverse = this.doInvert(before, commentStore)
      if (inverse) this.#known.tellInverse(inverse.#known, doc)
      return inverse
    } catch (error) {
      console.error('Caught exception during Step.invert().')
      console.error(error instanceof Error ? error.stack : error)
      return null
    }
  }

  protected doInvert(_doc: RootNode, _commentStore: CommentStore): Step | null {
    return null
  }

  /** How the step moves the positions of the document before it. */
  posMap(doc: RootNode): StepMap {
    return this.doCreatePosMap(doc) ?? ReplacePosMap.empty
  }

  protected doCreatePosMap(_doc: RootNode): StepMap | null {
    return null
  }

  /** How the step changes what steps hold beside positions, such as indexes of a list. */
  customMap(_doc: RootNode): CustomMap | null {
    return null
  }

  /** The step for the document after other changes; null when those left nothing for it to do. */
  map(mapping: Mappable): Step | null {
    return this.doMap(mapping)
  }

  protected doMap(_mapping: Mappable): Step | null {
    return null
  }

  /** Applies another step as a part of this one. */
  protected relay(doc: RootNode, commentStore: CommentStore, step: Step): StepSuccess {
    const result = step.apply(doc, commentStore)
    if (!result.succ) throw new ReplaceError(result.reason)
    result.commentStore ??= commentStore
    return result
  }

  /** The same step with other values in some fields. */
  protected with(changes: object): this {
    const fields = { ...this, ...changes }
    const copy: this = Reflect.construct(this.constructor, Object.values(fields))
    // By name, so that a constructor that sets its fields in another order doesn't mix them up.
    return Object.assign(copy, fields)
  }

  /** Shares no content with the step, and may belong to another schema. */
  deepCopy(schema: Schema, options?: JsonConversionOptions): Step {
    return (this.constructor as StepClass).fromJSON(schema, this.toJSON(options))
  }

  toJSON(options?: JsonConversionOptions): StepJson {
    const fields = Object.entries(this).map(([name, value]) => [
      name,
      hasJsonForm(value) ? value.toJSON(options) : value,
    ])
    return { stepType: this.stepType, ...Object.fromEntries(fields) }
  }

  static fromJSON(schema: Schema, json: StepJson): Step {
    return Step.stepClass(json.stepType).fromJSON(schema, json)
  }

  static create(...args: unknown[]): Step {
    return Reflect.construct(this, args)
  }

  static register(id: string, type: StepClass = this): void {
    if (classesById.has(id)) throw new RangeError(`Duplicate use of step JSON ID \`${id}\`.`)
    classesById.set(id, type)
    type.stepType = id
  }

  /** Like `register`, and gives the class back. */
  static jsonID<C extends StepClass>(id: string, type: C): C {
    Step.register(id, type)
    return type
  }

  static stepClass(id: string): StepClass {
    const type = classesById.get(id)
    if (!type) throw new RangeError(`No step named ${id}`)
    return type
  }

  /** The id without its version, as suggestions name steps: 'insertTableRowV2' → 'insertTableRow'. */
  static normalizeStepId(id: string): string {
    return id.replace(/v\d+$/i, '')
  }
}

function toResult(outcome: StepOutcome, doc: RootNode, commentStore: CommentStore): StepResult {
  if (outcome instanceof RootNode) return StepResult.ok(outcome, commentStore)
  if (outcome instanceof CommentStore) return StepResult.ok(doc, outcome)
  if (isStepResult(outcome)) return outcome
  if (typeof outcome === 'string') return StepResult.fail(outcome)
  return StepResult.fail(`Invalid returned value of Step.prototype.doApply(). (${String(outcome)})`)
}

function isStepResult(outcome: unknown): outcome is StepResult {
  return isRecord(outcome) && typeof outcome.succ === 'boolean'
}

interface JsonForm {
  toJSON(options?: JsonConversionOptions): unknown
}

function hasJsonForm(value: unknown): value is JsonForm {
  return isRecord(value) && typeof value.toJSON === 'function'
}
