import { type CustomMap, type CustomMapBody, makeCustomMap } from './custom-map.ts'
import { type TransformDelta, TransformDeltaList } from './transform-delta.ts'

/** The transform deltas of one step, by the position of the object that they change. */
export class TransformDeltaMap implements CustomMapBody {
  readonly inverted: boolean
  readonly #deltas = new Map<number, TransformDelta>()
  declare map: CustomMap['map']

  constructor(inverted = false) {
    this.inverted = inverted
  }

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

  invert(): TransformDeltaMap {
    const inverse = new TransformDeltaMap(!this.inverted)
    for (const [key, delta] of this.#deltas) inverse.set(key, delta.invert())
    return inverse
  }

  _map(value: unknown, pos: number): unknown {
    const delta = this.#deltas.get(pos)
    return delta ? delta.applyResult(value) : value
  }
}

makeCustomMap(TransformDeltaMap)
