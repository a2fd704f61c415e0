/*
 * Turns the range steps of old documents into today's tracking steps while they are read. The two
 * abstract classes never have instances: each only holds a `fromJSON` under an old name, and what
 * it returns is a step of another class.
 */
import type { Schema } from '#office/model/schema/schema.ts'
import type { TrackingRanges } from '#office/model/tracking/tracking-ranges.ts'
import { Step, type StepJson } from '../steps/step.ts'
import { AddCommentTrackingStep, RemoveCommentTrackingStep } from './comment-tracking-steps.ts'

interface LegacyRangeJson extends StepJson {
  readonly id: string
  readonly ranges: TrackingRanges
  readonly applyOnNode?: boolean
}

/** Old documents name one comment a step, and no user, who counts as number 0. `applyOnNode` is what is `sticky` today. */
abstract class LegacyCreateRangeStep extends Step {
  static override fromJSON(_schema: Schema, json: LegacyRangeJson): Step {
    // The one id becomes a list of one. Only a literal true sets the last argument, so a missing
    // `applyOnNode` counts as false.
    return new AddCommentTrackingStep(0, [json.id], json.ranges, json.applyOnNode === true)
  }
}

abstract class LegacyRemoveRangeStep extends Step {
  static override fromJSON(_schema: Schema, json: LegacyRangeJson): Step {
    return new RemoveCommentTrackingStep(0, [json.id], json.ranges, json.applyOnNode === true)
  }
}

LegacyCreateRangeStep.register('createCommentRange')
LegacyRemoveRangeStep.register('removeCommentRange')
