import { type BlendMode, cutByStencil } from './blending.ts'
import type { SvgDrawing } from './svg-drawing.ts'

/** A picture where it is shown. */
export interface PlacedPicture {
  readonly element: string
  /** the same for all that cover the same area */
  readonly area: string
  /** reference to the area that may be painted on */
  readonly clip: string | undefined
}

interface Stencil extends PlacedPicture {
  readonly blending: BlendMode
  /** the number of its element in the drawing */
  readonly number: number
}

/** Pictures that are mixed with what is below them. */
export class MixedPictures {
  readonly #drawing: SvgDrawing
  /** The last picture, if it may only cut out the next one in its place. */
  #stencil: Stencil | undefined

  constructor(drawing: SvgDrawing) {
    this.#drawing = drawing
  }

  add(picture: PlacedPicture, blending: BlendMode | undefined): void {
    const { element, area, clip } = picture
    const stencil = this.#stencil
    this.#stencil = undefined
    const isSamePlace = stencil?.area === area && stencil.clip === clip
    const cut = isSamePlace && cutByStencil(stencil.blending, blending)
    if (cut && this.#drawing.takeBack(stencil.number)) {
      const mask = this.#drawing.defineMask(stencil.element, cut === 'black')
      this.#drawing.add(`<g mask="${mask}">${element}</g>`, clip)
    } else if (blending) {
      const mixed = `<g style="mix-blend-mode:${blending}">${element}</g>`
      this.#stencil = { ...picture, blending, number: this.#drawing.add(mixed, clip) }
    } else this.#drawing.add(element, clip)
  }
}
