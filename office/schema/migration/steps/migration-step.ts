import type { CommentStore } from '#office/model/comments/comment-store.ts'
import type { StepMap } from '#office/model/maps/step-map.ts'
import type { RootNode } from '#office/model/nodes/root-node.ts'
import type { Slice } from '#office/model/nodes/slice.ts'
import type { Schema } from '#office/model/schema/schema.ts'
import { Step, type StepJson, type StepOutcome } from '#office/model/steps/step.ts'
import type { MigrationOptions } from '../json/json-doc-migrator.ts'

export interface Replacement {
  readonly from: number
  readonly to: number
  readonly slice: Slice
}

type MigrationStepClass = new (version: number, options?: MigrationOptions) => MigrationStep

/** From this many replacements on, the derived state is worked out once, at the end. */
const batchSize = 5

/** A change that raises documents of one version, and leaves all others as they are. */
export abstract class MigrationStep extends Step {
  readonly version: number

  constructor(version: number, _options?: MigrationOptions) {
    super()
    this.version = version
  }

  isVersionMatched(doc: RootNode): boolean {
    return typeof this.version === 'number' && this.version === doc.schema.version
  }

  applyMigration(doc: RootNode, _commentStore: CommentStore): RootNode {
    return doc
  }

  getMigrationPosMap(_doc: RootNode): StepMap | null {
    return null
  }

  shouldBatchReplacement(_doc: RootNode, actions: readonly unknown[]): boolean {
    return actions.length >= batchSize
  }

  /** The actions are in the document's order. The last comes first, so the others' positions stay right. */
  performReplacement<A>(
    doc: RootNode,
    actions: readonly A[],
    makeReplacement: (doc: RootNode, action: A, index: number) => Replacement | null | undefined,
  ): RootNode {
    const isBatch = this.shouldBatchReplacement(doc, actions)
    let current = doc
    for (let i = actions.length - 1; i >= 0; i--) {
      const replacement = makeReplacement(current, actions[i]!, i)
      if (!replacement) continue
      const { from, to, slice } = replacement
      current = isBatch ? current.replaceSimple(from, to, slice) : current.replace(from, to, slice)
    }
    return isBatch ? current.updateStateAndTrim() : current
  }

  protected override doApply(doc: RootNode, commentStore: CommentStore): StepOutcome {
    return this.isVersionMatched(doc) ? this.applyMigration(doc, commentStore) : doc
  }

  protected override doCreatePosMap(doc: RootNode): StepMap | null {
    return this.isVersionMatched(doc) ? this.getMigrationPosMap(doc) : null
  }

  protected override doMap(): Step {
    return this
  }

  override toJSON(): StepJson {
    return { stepType: this.stepType, version: this.version }
  }

  static override fromJSON(_schema: Schema, json: StepJson): Step {
    // biome-ignore lint/complexity/noThisInStatic: the class of the step that is read
    const Class = this as unknown as MigrationStepClass
    return new Class(json.version as number, json.migration_options as MigrationOptions)
  }
}
