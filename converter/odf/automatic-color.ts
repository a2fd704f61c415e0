import { brightnessOf } from '../drawing/color/brightness.ts'

/** How light a ground is, of 255, on which black letters can't be read. */
const darkest = 62

/** Letters without a colour of their own are white on dark grounds, and black on others. */
export function automaticColor(ground = 'ffffff'): 'ffffff' | '000000' {
  return Math.round(brightnessOf(`#${ground}`) * 255) <= darkest ? 'ffffff' : '000000'
}
