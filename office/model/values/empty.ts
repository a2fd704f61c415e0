/** The default of options: no members of its own, none inherited. */
export const emptyObject: Readonly<Record<string, never>> = Object.freeze(Object.create(null))

export const emptyArray: readonly never[] = Object.freeze([])
