import { CustomMapBase } from './custom-map.ts'
import { type TransformDelta, TransformDeltaList } from './transform-delta.ts'

/** The transform deltas of one step, by the position of the object that they change. */
export class TransformDeltaMap extends CustomMapBase {
  readonly #deltas = new Map<number, TransformDelta>()

  get size(): number {
    return this.#deltas.size
  }

  /** A second delta for the same object follows the first. */
  set(key: number, delta: TransformDelta): void {
    const stored = this.#deltas.get(key)
    this.#deltas.set(key, stored ? TransformDeltaList.merge(stored, delta) : delta)
  }

  get(key: number): TransformDelta | undefined {
    return this.#deltas.get(key)
  }

  override invert(): TransformDeltaMap {
    const inverse = new TransformDeltaMap(!this.inverted)
    for (const [key, delta] of this.#deltas) inverse.set(key, delta.invert())
    return inverse
  }

  override _map(value: unknown, pos: number): unknown {
    const delta = this.#deltas.get(pos)
    return delta ? delta.applyResult(value) : value
  }
}
