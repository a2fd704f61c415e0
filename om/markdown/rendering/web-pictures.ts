import { drawingUrl } from '#common/pictures/data-address.ts'
import { drawTooLarge } from '#common/pictures/draw-too-large.ts'
import { isTooLarge } from '#common/pictures/picture-budget.ts'

/** Marks pictures from the web until their size is known: browsers unpack what they have to paint. */
export const waitingAttribute = 'data-om-md-waiting'

/** Shows pictures from the web as they arrive, but for those with too many points. */
export function showLoadedPictures(content: HTMLElement): void {
  const show = ({ target }: Event): void => {
    if (!(target instanceof HTMLImageElement) || !target.hasAttribute(waitingAttribute)) return
    const size = { width: target.naturalWidth, height: target.naturalHeight, frameCount: 1 }
    if (isTooLarge(size)) {
      target.src = drawingUrl(drawTooLarge(size))
    }
    target.removeAttribute(waitingAttribute)
  }
  content.addEventListener('load', show, { capture: true })
  content.addEventListener('error', show, { capture: true })
}
