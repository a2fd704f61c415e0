import { fullTurn } from '../box.ts'
import { pxOfUnit } from '../read-values.ts'
import { pxFromEmu } from '../units.ts'

const pxOfVmlUnit: ReadonlyMap<string, number> = new Map([
  ...pxOfUnit,
  ['', 1],
  ['px', 1],
  ['em', 16],
  ['ex', 8],
  ['emu', pxFromEmu(1)],
])

/** Longer lengths come from damaged files, and would make pages without end. */
const mostPx = 1e6

/** px; a number without a unit is px or, inside a group, the group's own unit. */
export function readVmlLength(text: string | undefined): number {
  const match = /^([+-]?(?:\d+(?:\.\d*)?|\.\d+))\s*([a-z]*)$/i.exec(text?.trim() ?? '')
  const unit = match && pxOfVmlUnit.get(match[2]!.toLowerCase())
  const length = unit ? Number(match[1]) * unit : 0
  return Math.max(-mostPx, Math.min(mostPx, length))
}

/** How old files write 1, or 1 degree, in numbers without decimals. */
export const fixedUnit = 65_536

/** Shares are written as "0.5", "50%" or, with an "f", in `fixedUnit`. */
export function readFraction(text: string | undefined, missing: number): number {
  const value = Number.parseFloat(text ?? '')
  if (!Number.isFinite(value)) return missing
  if (text!.trim().endsWith('f')) return value / fixedUnit
  return text!.trim().endsWith('%') ? value / 100 : value
}

/** Degrees are written plain or, with "fd", in `fixedUnit`. */
export function readSignedDegrees(text: string | undefined): number {
  const value = Number.parseFloat(text ?? '')
  if (!Number.isFinite(value)) return 0
  return text!.trim().endsWith('fd') ? value / fixedUnit : value
}

/** The same between 0 and 360 degrees. */
export const readVmlDegrees = (text: string | undefined): number =>
  fullTurn(readSignedDegrees(text))

/** Two numbers such as "21600,21600"; the missing ones are `missing`. */
export function readPair(text: string | undefined, missing: number): [number, number] {
  const [x, y] = (text ?? '').split(/[\s,]+/).map(Number.parseFloat)
  const or = (value: number | undefined) => (Number.isFinite(value) ? value! : missing)
  return [or(x), or(y)]
}

/** What a file switches off or on; `missing` where it says nothing. */
export function readVmlFlag(text: string | undefined, missing: boolean): boolean {
  if (!text) return missing
  return /^(?:t|true|1|on)$/i.test(text)
}
