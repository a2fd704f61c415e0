import { msPerDay } from '#common/days.ts'

/** A million days before and after the start of 1970: what the kit's date controls can show. */
export const maxTime = msPerDay * 1_000_000
export const minTime = -maxTime

export const maxDate = new Date(maxTime)
export const minDate = new Date(minTime)
