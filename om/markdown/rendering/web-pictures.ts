import { drawingUrl } from '#common/pictures/data-address.ts'
import { drawTooLarge } from '#common/pictures/draw-too-large.ts'
import { isTooLarge } from '#common/pictures/picture-budget.ts'
import { withoutAddressEscapes } from '#common/without-address-escapes.ts'

/** Marks pictures from the web until their size is known: browsers unpack what they have to paint. */
export const waitingAttribute = 'data-om-md-waiting'

/** Has the picture's words stand in its place, or else its name. */
export function leaveWords(picture: HTMLImageElement): void {
  const [path] = (picture.getAttribute('src') ?? '').split(/[?#]/, 1)
  const name = path!.slice(path!.lastIndexOf('/') + 1)
  if (!picture.alt && !path!.startsWith('data:')) picture.alt = withoutAddressEscapes(name)
  // Some browsers show no words where an address leads nowhere.
  picture.removeAttribute('src')
}

/** Shows pictures from the web as they arrive, but for those with too many points. */
export function showLoadedPictures(content: HTMLElement): void {
  const show = ({ target, type }: Event): void => {
    if (!(target instanceof HTMLImageElement) || !target.hasAttribute(waitingAttribute)) return
    target.removeAttribute(waitingAttribute)
    if (type === 'error') {
      leaveWords(target)
      return
    }
    const size = { width: target.naturalWidth, height: target.naturalHeight, frameCount: 1 }
    if (isTooLarge(size)) {
      target.src = drawingUrl(drawTooLarge(size))
    }
  }
  content.addEventListener('load', show, { capture: true })
  content.addEventListener('error', show, { capture: true })
}
