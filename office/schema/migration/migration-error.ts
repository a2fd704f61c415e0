/** Why a stored document can't be raised to the current version. */
export class MigrationError extends Error {
  /** The version is none that the schema knows. */
  static readonly ERR_SCHEMA_INVALID = 0
  /** The document doesn't fit the version that it names. */
  static readonly ERR_MIGRATION_FAILED = 1

  override readonly name = 'MigrationError'
  readonly status: number

  constructor(message: string, status: number, options?: ErrorOptions) {
    super(message, options)
    this.status = status
  }
}
