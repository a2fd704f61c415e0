import { writeFont } from '#common/fonts/write-font.ts'

/** A TrueType font of one letter, "a": a box that is `width` wide, in 1/1000 of the font's size. */
export function tinyFont(width: number): Uint8Array {
  const corners = [
    { x: 0, y: 0 },
    { x: 0, y: 500 },
    { x: width, y: 500 },
    { x: width, y: 0 },
  ]
  return writeFont('a'.charCodeAt(0), [{ width, outlines: [corners] }])
}
