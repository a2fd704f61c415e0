import { clamp } from 'es-toolkit'
import { pxFromPt } from '#common/css-units.ts'
import { degreesFromAngle, pxFromEmu, shareUnit } from './units.ts'

/** Larger lengths aren't meant: they come from damaged files and would make pages without end. */
const mostEmu = 2 ** 31
const mostPx = pxFromEmu(mostEmu)

/** 0 for what isn't a number. */
export function readInteger(text: string | undefined): number {
  const value = Number.parseInt(text ?? '', 10)
  return Number.isFinite(value) ? clamp(value, -mostEmu, mostEmu) : 0
}

/** px of a length in EMU, or with a unit such as "2.5cm" */
export function readPx(text: string | undefined): number {
  const unit = /^(-?[\d.]+)(mm|cm|in|pt|pc|pi)$/.exec(text ?? '')
  if (!unit) return pxFromEmu(readInteger(text))
  const length = Number(unit[1]) * pxOfUnit.get(unit[2]!)!
  return Number.isFinite(length) ? clamp(length, -mostPx, mostPx) : 0
}

export const pxOfUnit: ReadonlyMap<string, number> = new Map([
  ['mm', 96 / 25.4],
  ['cm', 96 / 2.54],
  ['in', 96],
  ['pt', pxFromPt(1)],
  // Both are picas.
  ['pc', 16],
  ['pi', 16],
])

/** A share written in 1/100000 or with a percent sign. */
export function readShare(text: string | undefined): number {
  if (text?.endsWith('%')) return (Number.parseFloat(text) || 0) / 100
  return readInteger(text) / shareUnit
}

/** Degrees from 0 to less than 360 */
export function readDegrees(text: string | undefined): number {
  const degrees = degreesFromAngle(readInteger(text)) % 360
  return degrees < 0 ? degrees + 360 : degrees
}

export function readFlag(text: string | undefined): boolean {
  return text === '1' || text === 'true' || text === 'on' || text === 't'
}
