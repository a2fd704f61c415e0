import type { Size } from '../size.ts'

/** units of the drawing */
const longestSide = 1000
/** of the drawing's height, which the text in it has at most */
const textHeight = 0.2
/**
 * A digit's height, in terms of its share of the drawing's width. Digits are some 0.6 times as wide as high, so with 1.7 they
 * would fill all of it: this leaves air at both ends.
 */
const digitHeight = 1.4

/** A drawing in the shape of a picture that isn't shown, with the number of its points. */
export function drawTooLarge({ width, height }: Size): string {
  const scale = longestSide / Math.max(width, height, 1)
  const [across, down] = [width, height].map(side => Math.max(1, Math.round(side * scale)))
  const text = `${width} × ${height}`
  const fontSize = Math.min(down! * textHeight, (across! * digitHeight) / text.length)
  return (
    `<svg xmlns="http://www.w3.org/2000/svg" width="${across}" height="${down}">` +
    '<rect width="100%" height="100%" fill="#eee"/>' +
    `<text x="50%" y="50%" text-anchor="middle" dominant-baseline="central" fill="#666" ` +
    `font-family="sans-serif" font-size="${fontSize.toFixed(1)}">${text}</text></svg>`
  )
}
