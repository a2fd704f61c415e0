import { DocEngineError } from '#office/model/positions/doc-engine-error.ts'

/** A change that can't be made; the message says why. */
export class TransformError extends DocEngineError {
  override readonly name = 'TransformError'
}
