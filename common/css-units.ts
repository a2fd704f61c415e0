const pointsPerCm = 72 / 2.54

/** Points in each CSS unit that always has the same length, as "em" and "%" don't */
export const pointsPerUnit: ReadonlyMap<string, number> = new Map([
  ['px', 0.75],
  ['pt', 1],
  ['pc', 12],
  ['in', 72],
  ['cm', pointsPerCm],
  ['mm', pointsPerCm / 10],
  ['q', pointsPerCm / 40],
])

/** of CSS, and of screens as office files and their pictures know them */
export const pxPerInch = 96

/** Between CSS pixels (1/96 inch) and points (1/72 inch) */
export const pxFromPt = (pt: number): number => pt / 0.75
export const ptFromPx = (px: number): number => px * 0.75

/** Not-a-number for a unit that isn't known, or has no length of its own. In small letters. */
export const pixelsPer = (unit: string): number => pxFromPt(pointsPerUnit.get(unit) ?? Number.NaN)

/**
 * Converts a length. "%" and the empty unit are shares of `base`, which is given in the other unit;
 * not-a-number without one, as for a unit that isn't known. 0 is 0 in every unit of length, known or not.
 */
export function convertCssUnit(
  value: number,
  fromUnit: string,
  toUnit: string,
  base = Number.NaN,
): number {
  const from = fromUnit.toLowerCase()
  const to = toUnit.toLowerCase()
  if (from === to) return value
  const fromShare = shareSize(from)
  const toShare = shareSize(to)
  if (fromShare && toShare) return (value / fromShare) * toShare
  if (fromShare) return (value * base) / fromShare
  if (toShare) return (value / base) * toShare
  return value === 0 ? 0 : (value * pixelsPer(from)) / pixelsPer(to)
}

/** How many of a unit make up the whole `base`: 100 per cent, or 1 of a number without a unit. Undefined for units of length. */
function shareSize(unit: string): number | undefined {
  if (unit === '%') return 100
  return unit === '' ? 1 : undefined
}

/** Reads a length such as "12pt"; not-a-number for a text that doesn't start with a number. */
export function parseCssLength(value: string | number, toUnit: string, base?: number): number {
  const number = Number.parseFloat(String(value))
  if (Number.isNaN(number)) return number
  // The look-behind lets the unit begin only at its first letter: tried from each, a very long one would take minutes.
  const unit = typeof value === 'string' ? /(?<![a-z%])[a-z%]*$/i.exec(value.trim())![0] : ''
  return convertCssUnit(number, unit, toUnit, base)
}

/** px; 0 for a text that is no length */
export function pxOf(length: string): number {
  return parseCssLength(length, 'px') || 0
}
