import { brightnessOf } from '../drawing/color/brightness.ts'

/** Of 255: up to this brightness of the ground, open office programs write in white. */
const lightestDark = 62

/** Letters without a colour of their own are white on dark grounds, and black on others. */
export function automaticColor(ground = 'ffffff'): 'ffffff' | '000000' {
  return Math.round(brightnessOf(`#${ground}`) * 255) <= lightestDark ? 'ffffff' : '000000'
}
