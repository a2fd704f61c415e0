import { pointsPerUnit } from '#common/css-units.ts'
import { emuFromPt } from '../drawing/units.ts'

/** 1/100 mm in 1/12700 pt: some outlines and places are numbers without a unit, which are in these. */
export const emuPerHundredthMm = 360

/** pt of letters of which a file says nothing */
export const usualFontSize = 12

/** Reads "2.5cm", in pt. Undefined for anything that is no length. */
export function readPt(text: string | undefined): number | undefined {
  const [, number, unit] = /^\s*(-?[\d.]+)(pt|in|cm|mm|pc|px)\s*$/.exec(text ?? '') ?? []
  const length = Number(number) * (pointsPerUnit.get(unit ?? '') ?? Number.NaN)
  return Number.isFinite(length) ? length : undefined
}

/** pt of lines whose width is a word */
const namedWidths: ReadonlyMap<string, number> = new Map([
  ['thin', 0.75],
  ['medium', 1.5],
  ['thick', 2.25],
])

/** The width in pt of a line such as "0.5pt solid #000000" or "thin solid". Undefined for none. */
export function readLineWidth(line: string): number | undefined {
  // Some programs name the width of a line that isn't there.
  if (/\b(?:none|hidden)\b/.test(line)) return undefined
  const widths = line.split(/\s+/).map(part => namedWidths.get(part) ?? readPt(part))
  return widths.find(width => width !== undefined)
}

/** Modern files have the lengths of texts in twips: 1/20 pt. */
export const twipsPerPt = 20

export const twipsFromPt = (pt: number): number => Math.round(pt * twipsPerPt)

/** A length in 1/20 pt, as modern files have lengths. */
export function readTwips(text: string | undefined): number | undefined {
  const length = readPt(text)
  return length === undefined ? undefined : twipsFromPt(length)
}

/** A length in 1/12700 pt, as drawings have lengths. */
export function readEmu(text: string | undefined): number | undefined {
  const length = readPt(text)
  return length === undefined ? undefined : emuFromPt(length)
}

/** In 1/100 pt, as drawings have the sizes of letters and the spaces around paragraphs. */
export const hundredthsOfPt = (points: number): number => Math.round(points * 100)

/** Reads "80%" as 0.8. Undefined for anything that is no share. */
export function readShare(text: string | undefined): number | undefined {
  const [, number] = /^\s*(-?[\d.]+)%\s*$/.exec(text ?? '') ?? []
  const share = Number(number) / 100
  return Number.isFinite(share) ? share : undefined
}

/** Six hex digits. Undefined for "transparent" and the like. */
export function readColor(text: string | undefined): string | undefined {
  return /^#([\da-f]{6})$/i.exec(text ?? '')?.[1]?.toLowerCase()
}
