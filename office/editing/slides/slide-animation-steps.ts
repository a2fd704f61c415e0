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
  type: { register(id: string): void },
  invertStepCls?: unknown,
): void {
  Object.assign(type, {
    customMapName: 'slide_animation_index',
    nodeTypeName: 'slide',
    namePath: ['animations'],
    invertStepCls,
  })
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
