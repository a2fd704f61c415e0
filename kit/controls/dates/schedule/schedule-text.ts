/** A slot of a week; `column` counts the slots of its day. */
export interface SlotPlace {
  readonly day: number
  readonly column: number
}

/** A rectangle of slots between two opposite corners, in either order. Both belong to it. */
export interface SlotArea {
  readonly from: SlotPlace
  readonly to: SlotPlace
}

const daysPerWeek = 7

/** How many slots an hour has */
export function splitsOf(splitMinute: number): number {
  return 60 / splitMinute
}

/** How many slots a day has */
export function columnsOf(splitMinute: number): number {
  return 24 * splitsOf(splitMinute)
}

/** Has one digit a slot, the index of its option, day after day. Missing slots get option 0. */
export function completeSchedule(text: string, columns: number): string {
  return text.padEnd(daysPerWeek * columns, '0')
}

export function isInArea({ day, column }: SlotPlace, { from, to }: SlotArea): boolean {
  const isBetween = (value: number, a: number, b: number) =>
    value >= Math.min(a, b) && value <= Math.max(a, b)
  return isBetween(day, from.day, to.day) && isBetween(column, from.column, to.column)
}

/** The schedule with this option's digit in the area. */
export function paint(text: string, columns: number, area: SlotArea, option: number): string {
  const digits = [...completeSchedule(text, columns)]
  return digits
    .map((digit, index) => {
      const place = { day: Math.floor(index / columns), column: index % columns }
      return isInArea(place, area) ? String(option) : digit
    })
    .join('')
}
