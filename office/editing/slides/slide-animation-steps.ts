/*
 * Registers the steps that insert, remove, reorder, modify or replace effects in a slide's
 * `animations` list. The classes are empty because their behaviour comes from the attribute path
 * steps they extend; each exists to carry static settings of its own, which are written onto it
 * before it is registered. Loading the module does all of this.
 */
import type { AttrPathStepClass } from './attr-path-step.ts'
import {
  AttrPathInsertStep,
  AttrPathModifyStep,
  AttrPathRemoveStep,
  AttrPathReorderStep,
  AttrPathSetStep,
} from './attr-path-steps.ts'

// Changes of the effects with which the objects of a slide appear.

export class InsertSlideAnimationStep extends AttrPathInsertStep {}
export class RemoveSlideAnimationStep extends AttrPathRemoveStep {}
export class ReorderSlideAnimationStep extends AttrPathReorderStep {}
export class ModifySlideAnimationStep extends AttrPathModifyStep {}
export class SetSlideAnimationStep extends AttrPathSetStep {}

/** Steps without an `invertStepCls` are undone by one of their own class. */
function registerSlideAnimationStep(
  id: string,
  type: AttrPathStepClass,
  invertStepCls?: AttrPathStepClass,
): void {
  // One name for all of them, so that an index in one step can be mapped through what another one
  // did to the list.
  type.customMapName = 'slide_animation_index'
  type.nodeTypeName = 'slide'
  type.namePath = ['animations']
  type.invertStepCls = invertStepCls
  type.register(id)
}

registerSlideAnimationStep(
  'insertSlideAnimation',
  InsertSlideAnimationStep,
  RemoveSlideAnimationStep,
)
registerSlideAnimationStep(
  'removeSlideAnimation',
  RemoveSlideAnimationStep,
  InsertSlideAnimationStep,
)
registerSlideAnimationStep('reorderSlideAnimation', ReorderSlideAnimationStep)
registerSlideAnimationStep('modifySlideAnimation', ModifySlideAnimationStep)
registerSlideAnimationStep('setSlideAnimation', SetSlideAnimationStep)
