import { round } from '../../round.ts'
import { gainOfContrast } from '../color/contrast.ts'
import { type PaintColor, parseHex } from '../color/paint-color.ts'
import type { Recoloring } from '../read-picture-look.ts'

const toGrey = '<feColorMatrix type="saturate" values="0"/>'

export function drawRecoloring(recoloring: Recoloring): string {
  switch (recoloring.kind) {
    case 'clear':
      // The picture comes without that colour: see `nameWithoutColors`.
      return ''
    case 'grey':
      return toGrey
    case 'twoTone': {
      // So steep that each of the 256 greys becomes black or white.
      const slope = 255
      return (
        toGrey +
        transfer(
          () =>
            `type="linear" slope="${slope}" intercept="${round(-slope * recoloring.threshold)}"`,
        )
      )
    }
    case 'duotone': {
      const parts = (color: PaintColor) => parseHex(color.color)
      const [dark, light] = [parts(recoloring.dark), parts(recoloring.light)]
      return (
        toGrey +
        transfer(at => `type="table" tableValues="${round(dark[at]!)} ${round(light[at]!)}"`)
      )
    }
    case 'light': {
      const { brightness, contrast } = recoloring
      const slope = gainOfContrast(contrast)
      // Half of the brightness is added before the contrast changes, half of it after.
      const intercept = 0.5 - slope / 2 + (brightness / 2) * (slope + 1)
      return transfer(() => `type="linear" slope="${round(slope)}" intercept="${round(intercept)}"`)
    }
  }
}

/** One function for each of red, green and blue. */
const transfer = (attributes: (at: number) => string) =>
  `<feComponentTransfer>${['R', 'G', 'B'].map((part, at) => `<feFunc${part} ${attributes(at)}/>`).join('')}</feComponentTransfer>`
