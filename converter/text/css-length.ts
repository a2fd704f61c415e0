import { pointsPerUnit } from '#common/css-units.ts'

/** 1/20 pt: the 16 px that letters have in browsers by themselves */
const usualSize = 240
/** 22 inches: no page is larger. */
const longest = 31_680

/** A length of a web page in 1/20 pt. `size` is that of the letters. Undefined for shares and words. */
export function readCssLength(text: string | undefined, size = usualSize): number | undefined {
  const [, number, unit = ''] =
    /^(-?(?:\d+(?:\.\d*)?|\.\d+))([a-z]*)$/.exec(text?.trim() ?? '') ?? []
  if (number === undefined) return undefined
  const relative = unit === 'em' ? size : unit === 'rem' ? usualSize : undefined
  const factor = relative ?? 20 * (pointsPerUnit.get(unit) ?? Number.NaN)
  if (Number(number) === 0) return 0
  if (Number.isNaN(factor)) return undefined
  return Math.round(Math.max(-longest, Math.min(Number(number) * factor, longest)))
}

/** 25 of "25%" */
export function readCssShare(text: string | undefined): number | undefined {
  const [, share] = /^(\d+(?:\.\d*)?|\.\d+)%$/.exec(text?.trim() ?? '') ?? []
  return share === undefined ? undefined : Number(share)
}

/** What the attribute for the width or height of an element says, as style sheets do: a number alone counts pixels. */
export const cssOfSize = (attribute: string | undefined): string | undefined =>
  attribute && /^\d+$/.test(attribute) ? `${attribute}px` : attribute

export type CssSide = 'top' | 'right' | 'bottom' | 'left'
export const cssSides: readonly CssSide[] = ['top', 'right', 'bottom', 'left']

/** Of the one to four words by which a property describes all sides, the one that is for this side */
export function wordOfSide(
  [top, right = top, bottom = top, left = right]: readonly string[],
  side: CssSide,
): string | undefined {
  return { top, right, bottom, left }[side]
}
