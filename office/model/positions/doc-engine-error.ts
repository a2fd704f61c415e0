/** The base of the errors that say why a document can't be changed as asked. */
export class DocEngineError extends Error {
  // Written out in every class: a build shortens the names of the classes themselves.
  override readonly name: string = 'DocEngineError'

  constructor(message = '') {
    super(message)
  }
}

/** Content that the model refuses. */
export class ReplaceError extends DocEngineError {
  override readonly name = 'ReplaceError'
}
