import { Step } from './step.ts'

/** A change that no other change moves or makes void. */
export abstract class UnmappedStep extends Step {
  override map(): Step | null {
    return this
  }
}
