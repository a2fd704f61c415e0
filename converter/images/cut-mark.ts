import { round } from '../round.ts'
import type { Cut } from './fit-picture.ts'

export interface PicturePlace {
  readonly left: number
  readonly top: number
  readonly width: number
  readonly height: number
}

/** Draws a picture of which only a part is seen, and notes which: `cutPictures` finds it again. */
export function writeCutPicture(name: string, place: PicturePlace, cut: Cut): string {
  const { left, top, right, bottom } = cut
  return `<image data-cut="${[left, top, right, bottom].join(' ')}" ${writePlace(place)} href="${name}" preserveAspectRatio="none"/>`
}

const cutPicture =
  /<image data-cut="([^"]*)" x="([^"]*)" y="([^"]*)" width="([^"]*)" height="([^"]*)" href="([^"]*)"/g

/** Has a drawing show only those parts that are seen, where `read` gives the address of one. */
export async function cutPictures(
  svg: string,
  read: (name: string, cut: Cut) => Promise<string | undefined>,
): Promise<string> {
  const pieces: string[] = []
  let end = 0
  for (const { 0: whole, 1: sides, 6: name, index, ...place } of svg.matchAll(cutPicture)) {
    const [cutLeft, cutTop, cutRight, cutBottom] = sides!.split(' ').map(Number)
    const cut = { left: cutLeft!, top: cutTop!, right: cutRight!, bottom: cutBottom! }
    const address = await read(name!, cut)
    if (address === undefined) continue
    const [left, top, width, height] = [place[2], place[3], place[4], place[5]].map(Number)
    const part = writePlace({
      left: left! + width! * cut.left,
      top: top! + height! * cut.top,
      width: width! * (1 - cut.left - cut.right),
      height: height! * (1 - cut.top - cut.bottom),
    })
    pieces.push(svg.slice(end, index), `<image ${part} href="${address}"`)
    end = index + whole.length
  }
  return pieces.join('') + svg.slice(end)
}

function writePlace({ left, top, width, height }: PicturePlace): string {
  return `x="${round(left)}" y="${round(top)}" width="${round(width)}" height="${round(height)}"`
}
