/** What the engine refuses. Each class states its name: builds shorten the names of classes. */
export class DocEngineError extends Error {
  override get name(): string {
    return 'DocEngineError'
  }
}

/** Content that can't stand where it was to be put. A step that meets it fails, and changes nothing. */
export class ReplaceError extends DocEngineError {
  override get name(): string {
    return 'ReplaceError'
  }
}
