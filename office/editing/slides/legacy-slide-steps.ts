import type { Schema } from '#office/model/schema/schema.ts'
import { NoopStep } from '../steps/noop-step.ts'
import { Step, type StepJson } from '../steps/step.ts'
import { GroupFloatingStep } from './group-floating-step.ts'

// Steps that old presentations still name.

/** Groups once had to be fitted by a step of their own. */
class FixGroupStep extends NoopStep {}

FixGroupStep.register('fixGroup')

/** An older `GroupFloatingStep`, with the new group's place (`trans`) instead of the group. It is read as one of today. */
abstract class LegacyGroupFloatingStep extends Step {
  static override fromJSON(schema: Schema, { from_arr, to_arr, trans }: StepJson): Step {
    const group = schema.nodeType('object_group').create(trans ? { transform: trans } : null)
    return new GroupFloatingStep(from_arr as readonly number[], to_arr as readonly number[], group)
  }
}

LegacyGroupFloatingStep.register('groupFloating')
