import { round } from '../round.ts'
import { type Cut, uncut } from './cut.ts'

export interface PicturePlace {
  readonly left: number
  readonly top: number
  readonly width: number
  readonly height: number
}

/** Draws a picture, and notes which part of it is seen: `cutPictures` finds it again. */
export function writeCutPicture(name: string, place: PicturePlace, cut = uncut): string {
  const { left, top, right, bottom } = cut
  return `<image data-cut="${[left, top, right, bottom].join(' ')}" ${writePlace(place)} href="${name}" preserveAspectRatio="none"/>`
}

/** as `writeCutPicture` writes it */
const cutPicture =
  /<image data-cut="(?<sides>[^"]*)" x="(?<x>[^"]*)" y="(?<y>[^"]*)" width="(?<width>[^"]*)" height="(?<height>[^"]*)" href="(?<name>[^"]*)"/g

/**
 * Puts the part that is seen in place of each picture in a drawing. `read` gives the address of that part, or undefined for a
 * picture that stays whole.
 */
export async function cutPictures(
  svg: string,
  read: (name: string, cut: Cut, place: PicturePlace) => Promise<string | undefined>,
): Promise<string> {
  // Asked for together, as several may be parts of the same picture.
  const pictures = await Promise.all(
    Array.from(svg.matchAll(cutPicture), async ({ 0: whole, index, groups }) => {
      const { sides = '', name = '', x, y, width, height } = groups!
      const [left = 0, top = 0, right = 0, bottom = 0] = sides.split(' ').map(Number)
      const cut = { left, top, right, bottom }
      const place = {
        left: Number(x),
        top: Number(y),
        width: Number(width),
        height: Number(height),
      }
      const address = await read(name, cut, place)
      return { index, end: index + whole.length, place: cutPlace(place, cut), address }
    }),
  )
  const pieces: string[] = []
  let last = 0
  for (const { index, end, place, address } of pictures) {
    if (address === undefined) continue
    pieces.push(svg.slice(last, index), `<image ${writePlace(place)} href="${address}"`)
    last = end
  }
  return pieces.join('') + svg.slice(last)
}

function cutPlace({ left, top, width, height }: PicturePlace, cut: Cut): PicturePlace {
  return {
    left: left + width * cut.left,
    top: top + height * cut.top,
    width: width * (1 - cut.left - cut.right),
    height: height * (1 - cut.top - cut.bottom),
  }
}

function writePlace({ left, top, width, height }: PicturePlace): string {
  return `x="${round(left)}" y="${round(top)}" width="${round(width)}" height="${round(height)}"`
}
