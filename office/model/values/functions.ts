// Apps get all of these; the engine itself calls only some.

export { noop } from 'es-toolkit'
export { isDefined as isNotNull } from '#common/is-defined.ts'

export function returnNull(): null {
  return null
}

export function returnTrue(): true {
  return true
}

export function returnFalse(): false {
  return false
}

export function sameValue(a: unknown, b: unknown): boolean {
  return a === b
}

/** The body of an operation that every subclass has to give. */
export function mustOverride(..._args: unknown[]): never {
  throw new Error('Must override me.')
}

export function assert(condition: unknown, message = 'Assertion failed.'): asserts condition {
  if (!condition) throw new Error(message)
}
