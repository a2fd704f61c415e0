import { ReplacePosMap } from '#office/model/maps/replace-pos-map.ts'
import type { StepMap } from '#office/model/maps/step-map.ts'
import type { Step } from '../steps/step.ts'
import { registerRevisionHandler } from '../suggestions/revision-handlers.ts'
import { SuggestionHandler } from '../suggestions/suggestion-handler.ts'
import type { StepOptions } from '../transforms/step-options.ts'
import { DeleteFloatingStep } from './insert-delete-floating-steps.ts'

/** Suggests that objects come to slides or go. */
class FloatingSuggestionHandler extends SuggestionHandler {
  override deleteSelfInsertion(map: StepMap, step: Step, options?: StepOptions): boolean {
    return super.deleteSelfInsertion(withoutGroup(map, step), step, options)
  }

  override trackDeletionRanges(map: StepMap, step: Step, options?: StepOptions): void {
    super.trackDeletionRanges(withoutGroup(map, step), step, options)
  }

  override convertInsertionStep(step: Step): Step | null {
    return step instanceof DeleteFloatingStep ? null : step
  }

  /** The group around the object may have to go, too, or shrink. */
  protected override createDeletion(pos: number): Step {
    const { self } = this.doc.resolve(pos)
    return new DeleteFloatingStep(pos, pos + (self?.nodeSize ?? 0))
  }
}

/** With one of two members, the step also deletes the group around them. The suggestion is about the member alone. */
function withoutGroup(map: StepMap, step: Step): StepMap {
  if (!(step instanceof DeleteFloatingStep)) return map
  return ReplacePosMap.create([step.from, step.to - step.from, 0])
}

registerRevisionHandler(FloatingSuggestionHandler, 'insertFloating', 'deleteFloating')
