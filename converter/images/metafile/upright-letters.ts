/**
 * Fonts whose names begin with an @ are for lines that run down: the whole line is turned, and each East Asian letter in
 * it turned back.
 */
export const isForColumns = (family: string): boolean => family.startsWith('@')

/**
 * Brackets, dashes and the like aren't: they run down with the line. Rare letters and emojis are known by the first of the two
 * units that they take of a text.
 */
const upright =
  /(?![\u3008-\u3011\u3014-\u301f\u30fc\uff08\uff09\uff0d\uff1a-\uff1e\uff3b\uff3d\uff5b-\uff60])[\u2e80-\u9fff\uac00-\ud7af\ud83c-\ud8bf\uf900-\ufaff\uff01-\uff60]/
const secondUnit = /[\udc00-\udfff]/

/** How far an East Asian letter reaches above and below its baseline, in its sizes */
const ascent = 0.88
const descent = 0.12

/** One number for each UTF-16 unit, as SVG counts letters. It passes over that of a letter's second one. */
interface Column {
  readonly x: readonly number[]
  readonly y: readonly number[]
  /** degrees */
  readonly turns: readonly number[]
}

/** Where letters stand in the turned line, whose baseline is at `y`. Without an advance, each is a square. */
export function placeUpright(
  text: string,
  advances: readonly number[],
  size: number,
  y: number,
): Column {
  let start = 0
  const letters = Array.from({ length: text.length }, (_, at) => {
    const x = start
    start += advances[at] || (secondUnit.test(text[at]!) ? 0 : size)
    return upright.test(text[at]!)
      ? { x: x + ascent * size, y: y + descent * size, turn: -90 }
      : { x, y, turn: 0 }
  })
  return {
    x: letters.map(({ x }) => x),
    y: letters.map(({ y }) => y),
    turns: letters.map(({ turn }) => turn),
  }
}
