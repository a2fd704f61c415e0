import { mustOverride } from '../util/functions.ts'
import { mixin } from '../util/mixin.ts'
import type { AnyClass } from '../util/self-property-name.ts'

/** Carries values other than positions across one step, beside the step's map of positions. */
export interface CustomMap {
  /**
   * Called before the step's map (`after` false) and after it, with the position that is being mapped
   * at that time. `deleted`: the position is gone by now.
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

/** What a class gives that `makeCustomMap` completes. */
export interface CustomMapBody extends CustomMap {
  readonly inverted: boolean
  _map(value: unknown, pos: number, bias: number | undefined, isNode: boolean): unknown
}

/**
 * Makes a class a custom map. It acts once per step, always on the side of the step where positions
 * count in the document that the step made: after the step's map, or before it when inverted.
 */
export function makeCustomMap(type: AnyClass): void {
  const map: CustomMapBody['map'] = function (
    this: CustomMapBody,
    value,
    pos,
    bias,
    isNode,
    deleted,
    after,
  ) {
    if (deleted || after === this.inverted) return value
    return this._map(value, pos, bias, isNode)
  }
  mixin(type, 'map', map, false)
  mixin(type, '_map', mustOverride, false)
  mixin(type, 'invert', mustOverride, false)
  Reflect.set(type, 'mapType', 'custom')
}
