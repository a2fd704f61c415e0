/** Some ten years of days, more than any chart has px. Dates that would need more slots stand side by side instead. */
const mostSlots = 4000

export interface DateSlots {
  /** the day, month or year of each slot, by the number that its `TimeUnit` gives it */
  readonly numbers: readonly number[]
  /** the slot of each point, by the point's place in the file; without points beyond the ends of the axis */
  readonly slotOf: ReadonlyMap<number, number>
}

/** Points of one day stand side by side, and all do so where there would be too many days. */
export function findDateSlots(
  stored: readonly (number | null)[],
  ends: { readonly first: number | undefined; readonly last: number | undefined },
): DateSlots {
  const known = stored.filter(number => number !== null)
  const first = ends.first ?? known.reduce((least, number) => Math.min(least, number))
  const last = ends.last ?? known.reduce((most, number) => Math.max(most, number))
  const order = stored
    .flatMap((number, at) =>
      number !== null && number >= first && number <= last ? { number, at } : [],
    )
    .sort((one, other) => one.number - other.number)
  const shared = order.length - new Set(order.map(({ number }) => number)).size
  const isTooLong = last - first + 1 + shared > mostSlots
  const numbers: number[] = []
  const slotOf = new Map<number, number>()
  let next = first
  const fillUpTo = (end: number) => {
    for (; !isTooLong && next < end; next++) numbers.push(next)
  }
  for (const { number, at } of order) {
    fillUpTo(number)
    slotOf.set(at, numbers.length)
    numbers.push(number)
    next = number + 1
  }
  fillUpTo(last + 1)
  return { numbers, slotOf }
}
