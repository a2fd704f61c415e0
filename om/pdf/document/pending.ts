/** A promise together with what fulfils it. */
export interface Pending<Value> {
  readonly promise: Promise<Value>
  /** Only the first call counts. */
  readonly resolve: (value: Value) => void
}

export function pending<Value>(): Pending<Value> {
  let resolve: (value: Value) => void
  const promise = new Promise<Value>(fulfil => {
    resolve = fulfil
  })
  return { promise, resolve: resolve! }
}
