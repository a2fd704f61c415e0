import { dataUrl } from '#common/pictures/data-address.ts'
import { drawTooLarge } from '#common/pictures/draw-too-large.ts'
import { type PictureBudget, pointCount } from '#common/pictures/picture-budget.ts'
import type { PictureSize } from '#common/pictures/picture-size.ts'
import { isLarge } from '#common/pictures/surplus-points.ts'
import type { Size } from '#common/size.ts'
import type { BrowserImage } from './browser-image.ts'
import type { Cut } from './cut.ts'
import { PictureParts } from './picture-parts.ts'
import { RepeatedPictures } from './repeated-pictures.ts'

/** What is known of a picture as it stands in the file. */
export interface PictureHead {
  readonly size: PictureSize
  readonly byteCount: number
}

/** Where the pictures come from, by their names. */
interface PictureSource {
  /** a data URL */
  urlOf(name: string): Promise<string | undefined>
  /** Undefined before the picture was read. */
  headOf(name: string): PictureHead | undefined
  readStored(name: string): Promise<BrowserImage | undefined>
}

/** Points of a drawing's picture for each px that it is shown on: sharp at four times the size */
const sharpness = 4 ** 2

/**
 * What drawings get of the pictures that they show. Each brings its pictures along: of large ones, and of those that many
 * drawings repeat, that is no more than is seen.
 */
export class PicturesInDrawings {
  readonly #pictures: PictureSource
  readonly #budget: PictureBudget
  readonly #parts = new PictureParts()
  readonly #repeated = new RepeatedPictures()

  constructor(pictures: PictureSource, budget: PictureBudget) {
    this.#pictures = pictures
    this.#budget = budget
  }

  /**
   * What a drawing shows of a picture. Undefined where it may as well have the whole one. Answers count
   * against what drawings may repeat of pictures (`RepeatedPictures`).
   */
  async urlOfPart(name: string, cut: Cut, place: Size): Promise<string | undefined> {
    const whole = await this.#pictures.urlOf(name)
    const head = this.#pictures.headOf(name)
    if (!whole || !head) return undefined
    const { size, byteCount } = head
    const points = pointCount(size)
    const share = (1 - cut.left - cut.right) * (1 - cut.top - cut.bottom)
    const isCut = share < 1
    // Each drawing has the browser unpack its pictures anew.
    const key = `${name} ${Object.values(cut).join(' ')}`
    if (isCut && !this.#budget.spend(key, points, byteCount)) return noteFor(size)
    const isCutOfLarge = isCut && isLarge(size, byteCount)
    if (!isCutOfLarge && this.#repeated.takeWhole(name, whole.length)) return undefined

    const mostPoints = sharpness * share * place.width * place.height
    const isMuchLess = Math.min(mostPoints, share * points) < points / 2
    const fitting = { cut, byteCount, ...(!isCutOfLarge && { mostPoints }) }
    const part =
      isCutOfLarge || isMuchLess
        ? await this.#parts.partOf(name, fitting, () => this.#pictures.readStored(name))
        : undefined
    const url = part && dataUrl(part.bytes, part.type)
    return this.#repeated.take(name, (url ?? whole).length) ? url : noteFor(size)
  }
}

/** The address of a note that stands in for a picture that is too large. */
function noteFor(size: PictureSize): string {
  return dataUrl(new TextEncoder().encode(drawTooLarge(size)), 'image/svg+xml')
}
