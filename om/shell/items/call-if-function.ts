/**
 * A setting that may be a value or a function that gives it. The function is somebody else's: when
 * it throws, the console says so, and the answer is null.
 */
export function callIfFunction<Value, Args extends unknown[]>(
  value: Value | ((...args: Args) => Value),
  ...args: Args
): Value | null {
  if (!isFunction<Value, Args>(value)) return value
  try {
    return value(...args)
  } catch (error) {
    console.error('A function of the host failed.', error)
    return null
  }
}

function isFunction<Value, Args extends unknown[]>(
  value: Value | ((...args: Args) => Value),
): value is (...args: Args) => Value {
  return typeof value === 'function'
}
