import type { CommentJson } from '#office/model/comments/comment.ts'
import { CommentStore } from '#office/model/comments/comment-store.ts'
import { ReplacePosMap } from '#office/model/maps/replace-pos-map.ts'
import type { StepMap } from '#office/model/maps/step-map.ts'
import type { NodeJson } from '#office/model/nodes/node-json.ts'
import type { RootNode } from '#office/model/nodes/root-node.ts'
import type { Schema } from '#office/model/schema/schema.ts'
import type { Step, StepJson } from './step.ts'
import { StepResult } from './step-result.ts'
import { UnmappedStep } from './unmapped-step.ts'

/** Puts another document with its comments in place of the whole. */
export class OverwriteStep extends UnmappedStep {
  readonly root: RootNode
  readonly comments: readonly CommentJson[]

  constructor(root: RootNode, comments: readonly CommentJson[]) {
    super()
    this.root = root
    this.comments = comments
  }

  static override fromJSON(schema: Schema, json: StepJson): OverwriteStep {
    const root = schema.nodeFromJSON(json.root as NodeJson) as RootNode
    return new OverwriteStep(root, json.comments as CommentJson[])
  }

  protected override doApply(): StepResult {
    // When an overwriting is undone, the root is an older document, whose nodes may have the derived state of a later one.
    const root = this.root.updateStateAndTrim({ force: true })
    return StepResult.ok(root, CommentStore.fromJSON(this.comments))
  }

  protected override doInvert(doc: RootNode, commentStore: CommentStore): Step {
    return new OverwriteStep(doc, commentStore.toJSON())
  }

  protected override doCreatePosMap(doc: RootNode): StepMap {
    return ReplacePosMap.create([0, doc.getContentSize(), this.root.getContentSize()])
  }
}

OverwriteStep.register('overwrite')
