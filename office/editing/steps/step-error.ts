import { DocEngineError } from '#office/model/positions/doc-engine-error.ts'

/** Thrown by a step that can't be applied: it fails with the message. */
export class StepError extends DocEngineError {
  override readonly name = 'StepError'
}
