import type { SheetView } from '../view/sheet-view.ts'
import { createOverlay, DrawingView } from './drawing-view.ts'
import type { Rect } from './place-drawing.ts'

/** A picture. It has a copy in each pane that it can reach into, so that frozen lines cut it well. */
export class ImageView extends DrawingView {
  readonly #copies: readonly HTMLElement[]
  readonly #images: readonly HTMLImageElement[]

  constructor(id: string, view: SheetView, url: Promise<string | undefined>) {
    super(id, view)
    const { panes } = view
    const { freezeWidth, freezeHeight } = view.getFreezeSize()
    const { viewport } = view
    const hasFrozenRows = freezeHeight > viewport.getTopOffset()
    const hasFrozenCols = freezeWidth > viewport.getLeftOffset()
    const parents = [
      panes.scrollableBottomRight,
      ...(hasFrozenRows ? [panes.scrollableTopRight] : []),
      ...(hasFrozenCols ? [panes.scrollableBottomLeft] : []),
      ...(hasFrozenRows && hasFrozenCols ? [panes.scrollableTopLeft] : []),
    ]
    this.#copies = parents.map(parent => {
      const overlay = createOverlay()
      parent.append(overlay)
      return overlay
    })
    this.#images = this.#copies.map(overlay => {
      const image = document.createElement('img')
      image.className = 'orli-sh-image-container'
      image.alt = ''
      image.draggable = false
      overlay.append(image)
      return image
    })
    // Without an address the image stays empty: an empty one would load the page itself.
    url.then(
      address => {
        if (address) for (const image of this.#images) image.src = address
      },
      error => console.warn(`The picture "${id}" can't be shown.`, error),
    )
  }

  protected override resize(rect: Rect): void {
    for (const copy of this.#copies) this.place(copy, rect)
  }

  override destroy(): void {
    for (const copy of this.#copies) copy.remove()
  }
}
