/** Some ten years of days, more than any chart has px. Dates that would need more places stand side by side instead. */
const mostPlaces = 4000

export interface DateSlots {
  /** the day, month or year of each slot, in their order */
  readonly places: readonly number[]
  /** the slot of each point, by the point's place in the file; without points beyond the ends of the axis */
  readonly slotOf: ReadonlyMap<number, number>
}

/** Points of one day stand side by side, and all do so where there would be too many days. */
export function findDateSlots(
  stored: readonly (number | null)[],
  ends: { readonly first: number | undefined; readonly last: number | undefined },
): DateSlots {
  const known = stored.filter(place => place !== null)
  const first = ends.first ?? known.reduce((least, place) => Math.min(least, place))
  const last = ends.last ?? known.reduce((most, place) => Math.max(most, place))
  const order = stored
    .flatMap((place, at) =>
      place !== null && place >= first && place <= last ? { place, at } : [],
    )
    .sort((one, other) => one.place - other.place)
  const shared = order.length - new Set(order.map(({ place }) => place)).size
  const isTooLong = last - first + 1 + shared > mostPlaces
  const places: number[] = []
  const slotOf = new Map<number, number>()
  let next = first
  const fillUpTo = (end: number) => {
    for (; !isTooLong && next < end; next++) places.push(next)
  }
  for (const { place, at } of order) {
    fillUpTo(place)
    slotOf.set(at, places.length)
    places.push(place)
    next = place + 1
  }
  fillUpTo(last + 1)
  return { places, slotOf }
}
