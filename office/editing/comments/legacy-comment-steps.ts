/*
 * Lets four kinds of stored comment steps load, apply and undo without touching the document.
 * `fromJSON` puts the raw `comment` into a step of the class it was called on, and `doApply` gives
 * back the root it got. Inverting makes the opposite kind with the same `comment`: create against
 * remove, resolve against reopen.
 */
import type { RootNode } from '#office/model/nodes/root-node.ts'
import type { Schema } from '#office/model/schema/schema.ts'
import type { Step, StepJson } from '../steps/step.ts'
import { UnmappedStep } from '../steps/unmapped-step.ts'

/** Steps of old documents. They are kept as they are, and change nothing. */
abstract class LegacyCommentStep extends UnmappedStep {
  /** as the document holds it */
  readonly comment: unknown

  constructor(comment: unknown) {
    super()
    this.comment = comment
  }

  /**
   * `this` is the class whose registered name was read, so one reader serves all four subclasses.
   */
  static override fromJSON(_schema: Schema, json: StepJson): Step {
    return this.create(json.comment)
  }

  protected override doApply(doc: RootNode): RootNode {
    return doc
  }
}

class LegacyCreateCommentStep extends LegacyCommentStep {
  /** For apps, like `isReopenCommentStep`: nothing here asks for them. */
  get isCreateCommentStep(): boolean {
    return true
  }

  protected override doInvert(): Step {
    return new LegacyRemoveCommentStep(this.comment)
  }
}

class LegacyRemoveCommentStep extends LegacyCommentStep {
  protected override doInvert(): Step {
    return new LegacyCreateCommentStep(this.comment)
  }
}

class LegacyResolveCommentStep extends LegacyCommentStep {
  protected override doInvert(): Step {
    return new LegacyReopenCommentStep(this.comment)
  }
}

class LegacyReopenCommentStep extends LegacyCommentStep {
  get isReopenCommentStep(): boolean {
    return true
  }

  protected override doInvert(): Step {
    return new LegacyResolveCommentStep(this.comment)
  }
}

// The strings are what stored steps carry. A class may get a new name, its string may not, or old
// documents no longer find it.
LegacyCreateCommentStep.register('createComment')
LegacyRemoveCommentStep.register('removeComment')
LegacyResolveCommentStep.register('resolveComment')
LegacyReopenCommentStep.register('reopenComment')
