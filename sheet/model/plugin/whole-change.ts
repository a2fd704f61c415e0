/** What the listeners of the running change have thrown; undefined while no change runs */
let failures: unknown[] | undefined

/**
 * Runs a change to its end even if listeners fail on the way, and only then throws the first failure: a whole change
 * can be undone, half of one can't. A change within another one belongs to that.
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

/** Calls a listener. Its failure waits for the end of the whole change, if one is running. */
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
