/** Carries values other than positions across one step, beside the step's map of positions. */
export interface CustomMap {
  /**
   * Called before the step's map (`after` false) and after it, with the position that is being
   * mapped at that time. `deleted`: the position is gone by now. `isNode`: a node starts there, and the mapping
   * follows the node. The bias is that of `Mappable`.
   */
  map(
    value: unknown,
    pos: number,
    bias: number | undefined,
    isNode: boolean,
    deleted: boolean,
    after: boolean,
  ): unknown
  invert(): CustomMap
}

/**
 * A custom map that acts once per step, on the side of the step where positions count in the
 * document that the step made: after the step's map, or before it when inverted.
 */
export abstract class CustomMapBase implements CustomMap {
  readonly inverted: boolean

  constructor(inverted = false) {
    this.inverted = inverted
  }

  map(
    value: unknown,
    pos: number,
    _bias: number | undefined,
    _isNode: boolean,
    deleted: boolean,
    after: boolean,
  ): unknown {
    return deleted || after === this.inverted ? value : this._map(value, pos)
  }

  abstract _map(value: unknown, pos: number): unknown
  abstract invert(): CustomMapBase
}
