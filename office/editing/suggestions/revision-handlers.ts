import { ReplaceSuggestionHandler } from './replace-suggestion-handler.ts'
import { SuggestionExecutor } from './suggestion-executor.ts'
import { SuggestionHandler } from './suggestion-handler.ts'

export type RevisionHandlerClass = typeof SuggestionExecutor

const handlersByStep = new Map<string, RevisionHandlerClass>()

/** Sets who handles steps while changes are only suggested. The ids are without their versions. */
export function registerRevisionHandler(
  handler: RevisionHandlerClass,
  ...stepIds: readonly string[]
): void {
  for (const id of stepIds) handlersByStep.set(id, handler)
}

export function findRevisionHandler(stepId: string): RevisionHandlerClass {
  return handlersByStep.get(stepId) ?? SuggestionExecutor
}

registerRevisionHandler(ReplaceSuggestionHandler, 'replace')
registerRevisionHandler(SuggestionHandler, 'replaceAround', 'insertNode', 'deleteNode')
