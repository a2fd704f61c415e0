import type { Size } from '../size.ts'

/** units of the drawing */
const longestSide = 1000
/** of the drawing's height, which the text in it has at most */
const textHeight = 0.2
/** of the drawing's width to that of a digit: digits are some 0.6 times as wide as high, and need air beside them */
const digitsAcross = 1.4

/** A drawing in the shape of a picture that isn't shown, with the number of its points. */
export function drawTooLarge({ width, height }: Size): string {
  const scale = longestSide / Math.max(width, height, 1)
  const [across, down] = [width, height].map(side => Math.max(1, Math.round(side * scale)))
  const text = `${width} × ${height}`
  const fontSize = Math.min(down! * textHeight, (across! * digitsAcross) / text.length)
  return (
    `<svg xmlns="http://www.w3.org/2000/svg" width="${across}" height="${down}">` +
    '<rect width="100%" height="100%" fill="#eee"/>' +
    `<text x="50%" y="50%" text-anchor="middle" dominant-baseline="central" fill="#666" ` +
    `font-family="sans-serif" font-size="${fontSize.toFixed(1)}">${text}</text></svg>`
  )
}
