import { Step, type StepJson, type StepOutcome } from '#office/editing/steps/step.ts'
import type { CommentStore } from '#office/model/comments/comment-store.ts'
import type { StepMap } from '#office/model/maps/step-map.ts'
import type { RootNode } from '#office/model/nodes/root-node.ts'
import type { Schema } from '#office/model/schema/schema.ts'
import type { MigrationOptions } from '../json/json-doc-migrator.ts'
import { type Replacement, replaceRanges } from './replace-ranges.ts'

type MakeReplacement<A> = (
  doc: RootNode,
  action: A,
  index: number,
) => Replacement | null | undefined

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
    return this.version === doc.schema.version
  }

  applyMigration(doc: RootNode, _commentStore?: CommentStore): RootNode {
    return doc
  }

  getMigrationPosMap(_doc: RootNode): StepMap | null {
    return null
  }

  shouldBatchReplacement(_doc: RootNode, actions: readonly unknown[]): boolean {
    return actions.length >= batchSize
  }

  /**
   * The actions are in the document's order. The last comes first, so the others' positions stay right. Of
   * the document that it is given, `makeReplacement` reads only what it replaces.
   */
  performReplacement<A>(
    doc: RootNode,
    actions: readonly A[],
    makeReplacement: MakeReplacement<A>,
  ): RootNode {
    if (this.shouldBatchReplacement(doc, actions)) {
      return replaceInBatches(doc, actions, makeReplacement).updateStateAndTrim()
    }
    return actions.reduceRight((current, action, index) => {
      const replacement = makeReplacement(current, action, index)
      if (!replacement) return current
      return current.replace(replacement.from, replacement.to, replacement.slice)
    }, doc)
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
    // Only concrete steps are registered, so `this` is never the abstract class.
    const Class = this as unknown as MigrationStepClass
    return new Class(json.version as number, json.migration_options as MigrationOptions)
  }
}

/** A replacement around others, as of a table that has changes inside, is made once those are done. */
function replaceInBatches<A>(
  doc: RootNode,
  actions: readonly A[],
  makeReplacement: MakeReplacement<A>,
): RootNode {
  let current = doc
  let waiting: Replacement[] = []
  for (let i = actions.length - 1; i >= 0; i--) {
    let replacement = makeReplacement(current, actions[i]!, i)
    const next = waiting.at(-1)
    if (replacement && next && replacement.to > next.from) {
      current = replaceRanges(current, waiting.reverse())
      waiting = []
      replacement = makeReplacement(current, actions[i]!, i)
    }
    if (replacement) waiting.push(replacement)
  }
  return replaceRanges(current, waiting.reverse())
}
