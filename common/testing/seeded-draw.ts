/** A whole number below the limit */
export type Draw = (limit: number) => number

/** Draws the same numbers in every run, so that a test that fails can be run again. */
export function createDraw(seed: number): Draw {
  let state = seed
  return limit => {
    state = (Math.imul(state, 1_103_515_245) + 12_345) >>> 0
    return Math.floor((state / 2 ** 32) * limit)
  }
}

/** The same by another way: tests that name the seeds of old faults stay with the one that found them. */
export function createRemainderDraw(seed: number): Draw {
  let state = seed
  return limit => {
    state = (state * 48_271) % 0x7fff_ffff
    return state % limit
  }
}
