import type { RootNode } from '#office/model/nodes/root-node.ts'
import { Step, type StepOutcome } from './step.ts'

/** Stands for steps that old documents still name and that no longer do anything. */
export class NoopStep extends Step {
  static override fromJSON(): Step {
    return new this()
  }

  protected override doApply(doc: RootNode): StepOutcome {
    return doc
  }
}
