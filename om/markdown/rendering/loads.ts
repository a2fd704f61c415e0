import { parseUrl } from '#common/markup/parse-url.ts'
import type { TextPictures } from './text-pictures.ts'
import { leaveWords, waitingAttribute } from './web-pictures.ts'

/*
 * Pictures from the web belong to the text. Nothing else loads by itself: the file's author would learn who
 * reads it. An address without a site would ask the app's own in the user's name.
 */

/**
 * Loads what shows the pictures within the markup itself (`data:` addresses and drawings), if it has any, as few texts
 * do. When that can't be loaded, the text is shown without them. `signal` says that the text has been left.
 */
export async function loadTextPictures(
  html: readonly string[],
  signal: AbortSignal,
): Promise<TextPictures | undefined> {
  if (!html.some(markup => /data:|<svg/i.test(markup))) return undefined
  try {
    const { TextPictures } = await import('./text-pictures.ts')
    return new TextPictures(signal)
  } catch (error) {
    console.warn('The pictures within the text are left out.', error)
    return undefined
  }
}

/** The pictures that stand for drawings in the markup: their addresses are our own. */
const drawn = new WeakSet<Element>()

/** Drawings in the markup become pictures, which can't reach beyond themselves. */
export function replaceDrawing(node: Node, pictures: TextPictures | undefined): void {
  if (!(node instanceof SVGSVGElement)) return
  const picture = pictures?.pictureOf(node)
  if (!picture) return
  drawn.add(picture)
  node.replaceWith(picture)
}

/** Sounds and films aren't played: what stands in them is for those who don't hear or see them. */
export function unwrapMedia(node: Node): void {
  if (node instanceof HTMLMediaElement) node.replaceWith(...node.childNodes)
}

/** Elements and attributes that load what they name. */
export const loadingTags = ['video', 'audio', 'source', 'track', 'image']
export const loadingAttributes = ['srcset', 'poster', 'background']

/** CSS that loads something, or that can hide that it does: in variables, the letters of `url` may be escaped. */
const loadingStyle = /\b(?:url|src|image|image-set|cross-fade|var|attr)\(|--/i

/** What is left of the element loads nothing but pictures. */
export function dropLoads(element: Element, pictures: TextPictures | undefined): void {
  const { localName } = element
  if (localName === 'img') boundPicture(element as HTMLImageElement, pictures)
  else element.removeAttribute('src')
  if (localName === 'a' || localName === 'area') boundLink(element)

  // As the browser understands it, which knows many ways to write the same.
  const isStyled = element.hasAttribute('style')
  if (isStyled && loadingStyle.test((element as HTMLElement).style.cssText)) {
    element.removeAttribute('style')
  }
}

function boundPicture(picture: HTMLImageElement, pictures: TextPictures | undefined): void {
  if (drawn.has(picture)) return
  const url = absoluteUrl(picture.getAttribute('src') ?? '')
  const address = url && addressOfPicture(url, picture, pictures)
  if (address === undefined) {
    leaveWords(picture)
    return
  }
  picture.toggleAttribute(waitingAttribute, !address.startsWith('data:'))
  picture.setAttribute('src', address)
  picture.referrerPolicy = 'no-referrer'
}

function addressOfPicture(
  { protocol, origin, href }: URL,
  picture: HTMLImageElement,
  pictures: TextPictures | undefined,
): string | undefined {
  if (protocol === 'data:') return pictures?.addressOf(href, picture)
  const isOutside = /^https?:$/.test(protocol) && origin !== location.origin
  // As parsed, not as written: browsers look for "http:a.png" on the page's own site.
  return isOutside ? href : undefined
}

/** Links within the text stay, too. */
function boundLink(link: Element): void {
  const address = link.getAttribute('href')
  if (address !== null && !address.startsWith('#') && !absoluteUrl(address)) {
    link.removeAttribute('href')
  }
}

function absoluteUrl(address: string): URL | undefined {
  const full = address.startsWith('//') ? `https:${address}` : address
  return parseUrl(full) ?? undefined
}
