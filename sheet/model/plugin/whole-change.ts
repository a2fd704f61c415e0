/** What those who listen to the running change have thrown; undefined while none runs */
let failures: unknown[] | undefined

/**
 * Goes on to the end of a change though somebody who listens fails on the way, and throws the first failure
 * then: a whole change can be taken back, half of one can't. Inside of another it is a part of that.
 */
export function makeWholeChange(change: () => void): void {
  if (failures) {
    change()
    return
  }
  const thrown: unknown[] = []
  failures = thrown
  try {
    change()
  } catch (error) {
    thrown.push(error)
  } finally {
    failures = undefined
  }
  if (thrown.length > 0) throw thrown[0]
}

/** Calls somebody who listens. Outside of a whole change a failure ends what runs. */
export function callListener(call: () => void): void {
  if (!failures) {
    call()
    return
  }
  try {
    call()
  } catch (error) {
    failures.push(error)
  }
}
