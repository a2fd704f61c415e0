/**
 * How a floating object was moved, scaled or put under another parent. `Value` is what the object stores of its place,
 * `Result` the record in which a mapping carries such a value across steps.
 */
export abstract class TransformDelta<Value = unknown, Result = Value> {
  invert(): TransformDelta<Value, Result> {
    throw new Error('Override me!')
  }

  apply(_value: Value, _options?: object): Value {
    throw new Error('Override me!')
  }

  applyResult(_result: Result, _options?: object): Result {
    throw new Error('Override me!')
  }
}

/** Several deltas, one after the other. */
export class TransformDeltaList<Value = unknown, Result = Value> extends TransformDelta<
  Value,
  Result
> {
  readonly items: TransformDelta<Value, Result>[]

  constructor(items: readonly TransformDelta<Value, Result>[] = []) {
    super()
    this.items = [...items]
  }

  /** Both in one list: `a` itself, which grows, if it is one. */
  static merge<Value, Result>(
    a: TransformDelta<Value, Result>,
    b: TransformDelta<Value, Result>,
  ): TransformDeltaList<Value, Result> {
    return a instanceof TransformDeltaList ? a.append(b) : new TransformDeltaList([a, b])
  }

  append(delta: TransformDelta<Value, Result>): this {
    this.items.push(delta)
    return this
  }

  override invert(): TransformDeltaList<Value, Result> {
    return new TransformDeltaList(this.items.map(item => item.invert()).reverse())
  }

  override apply(value: Value, options?: object): Value {
    return this.items.reduce((current, item) => item.apply(current, options), value)
  }

  override applyResult(result: Result, options?: object): Result {
    return this.items.reduce((current, item) => item.applyResult(current, options), result)
  }
}
