import type { SheetView } from '../view/sheet-view.ts'
import { createOverlay, DrawingView } from './drawing-view.ts'

interface ImageCopy {
  readonly overlay: HTMLElement
  readonly image: HTMLImageElement
}

/** A picture. It has a copy in each pane that it can reach into, so that frozen lines cut it well. */
export class ImageView extends DrawingView {
  /** By the pane that each lies in. */
  readonly #copies = new Map<HTMLElement, ImageCopy>()
  #source: string | undefined
  #isAsked = false

  constructor(id: string, view: SheetView) {
    super(id, view)
    this.updatePanes()
  }

  get overlays(): readonly HTMLElement[] {
    return Array.from(this.#copies.values(), ({ overlay }) => overlay)
  }

  /** It is laid out as at zoom 1 and then scaled, so that texts in drawings grow with those of the cells. */
  protected override placeOverlays(): void {
    super.placeOverlays()
    const zoom = this.view.viewport.getZoomLevel()
    for (const { image } of this.#copies.values()) {
      const { style } = image
      style.width = zoom === 1 ? '' : `${100 / zoom}%`
      style.height = style.width
      style.transform = zoom === 1 ? '' : `scale(${zoom})`
    }
  }

  getDrawableDom(): HTMLImageElement {
    return this.#listImages()[0]!
  }

  /** Follows lines that are frozen or freed. Answers whether it has new elements, which cover all other drawings. */
  updatePanes(): boolean {
    const { panes, viewport } = this.view
    const { freezeWidth, freezeHeight } = this.view.getFreezeSize()
    const hasRows = freezeHeight > viewport.getTopOffset()
    const hasCols = freezeWidth > viewport.getLeftOffset()
    const added = [
      this.#updateCopy(panes.scrollableBottomRight, true),
      this.#updateCopy(panes.scrollableTopRight, hasRows),
      this.#updateCopy(panes.scrollableBottomLeft, hasCols),
      this.#updateCopy(panes.scrollableTopLeft, hasRows && hasCols),
    ]
    return added.includes(true)
  }

  #updateCopy(pane: HTMLElement, isNeeded: boolean): boolean {
    const copy = this.#copies.get(pane)
    if (isNeeded === (copy !== undefined)) return false
    if (copy) {
      copy.overlay.remove()
      this.#copies.delete(pane)
      return false
    }
    const overlay = createOverlay()
    const image = this.#createImage()
    overlay.append(image)
    pane.append(overlay)
    this.#copies.set(pane, { overlay, image })
    this.placeOverlays()
    return true
  }

  #listImages(): HTMLImageElement[] {
    return Array.from(this.#copies.values(), ({ image }) => image)
  }

  #createImage(): HTMLImageElement {
    const image = document.createElement('img')
    image.className = 'orli-sh-image-container'
    image.alt = ''
    image.draggable = false
    if (this.#source) image.src = this.#source
    return image
  }

  /** Whether its picture has been asked for. */
  get isAsked(): boolean {
    return this.#isAsked
  }

  /** Asks for the picture, and waits until the browser has read it. */
  async fillURL(getURL: () => Promise<string | undefined>): Promise<void> {
    this.#isAsked = true
    try {
      const url = await getURL()
      if (isPictureURL(url)) this.#source = url
    } catch (error) {
      console.warn(`The picture "${this.id}" can't be shown.`, error)
    }
    if (!this.#source) return
    const images = this.#listImages()
    const isRead = new Promise<unknown>(done => {
      images[0]!.onload = done
      images[0]!.onerror = done
    })
    for (const image of images) image.src = this.#source
    await isRead
  }
}

/** An empty address, or "#" of a host without pictures, would load the page itself. */
export function isPictureURL(url: string | undefined): url is string {
  return Boolean(url) && url !== '#'
}
