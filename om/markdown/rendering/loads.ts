/*
 * Pictures from the web belong to the text. Nothing else loads by itself: the file's author would learn who
 * reads it. An address without a site would ask the app's own in the user's name.
 */

let svgWeight: typeof import('#common/svg-weight.ts') | undefined

/**
 * To be awaited before the markup is made elements: few texts have drawings, and others needn't weigh them.
 * Without the scales a text is shown without its drawings, and the next one asks for them again.
 */
export async function prepareDrawings(html: readonly string[]): Promise<void> {
  if (svgWeight || !html.some(markup => /image\/svg/i.test(markup))) return
  try {
    svgWeight = await import('#common/svg-weight.ts')
  } catch (error) {
    console.warn('The drawings of the text are left out.', error)
  }
}

/** Elements and attributes that load what they name. */
export const loadingTags = ['video', 'audio', 'source', 'track', 'image']
export const loadingAttributes = ['srcset', 'poster', 'background']

/** CSS that loads, or that can hide it: letters may be escaped in variables. */
const loadingStyle = /\b(?:url|src|image|image-set|cross-fade|var|attr)\(|--/i

/** The same in the attributes of SVG elements, but for parts of the same picture. */
const loadingValue = /\\|\b(?:url|src|image|image-set|cross-fade|var|attr)\((?!\s*["']?#)/i

/** What is left of the element loads nothing but pictures. */
export function dropLoads(element: Element): void {
  const { localName } = element
  if (localName === 'img') boundPicture(element as HTMLImageElement)
  else element.removeAttribute('src')
  if (localName === 'a' || localName === 'area') boundLink(element)

  // As the browser understands it, which knows many ways to write the same.
  const isStyled = element.hasAttribute('style')
  if (isStyled && loadingStyle.test((element as HTMLElement).style.cssText)) {
    element.removeAttribute('style')
  }

  if (!(element instanceof SVGElement) || localName === 'a') return
  for (const { name, value } of [...element.attributes]) {
    const isOutside = name.endsWith('href') && !value.startsWith('#')
    if (isOutside || loadingValue.test(value)) element.removeAttribute(name)
  }
}

function boundPicture(picture: HTMLImageElement): void {
  const url = absoluteUrl(picture.getAttribute('src') ?? '')
  if (!url || !isPicture(url)) {
    picture.removeAttribute('src')
    return
  }
  // In full: "http:a.png" has no site of its own, either.
  picture.setAttribute('src', url.href)
  picture.referrerPolicy = 'no-referrer'
}

function isPicture({ protocol, origin, pathname }: URL): boolean {
  if (protocol === 'http:' || protocol === 'https:') return origin !== location.origin
  if (protocol !== 'data:' || !/^image\//i.test(pathname)) return false
  if (!/^image\/svg/i.test(pathname)) return true
  const text = textOfData(pathname)
  return text !== undefined && svgWeight?.isLightSvg(text) === true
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
  return URL.canParse(full) ? new URL(full) : undefined
}

/** Of a `data:` address without its protocol. Undefined where it isn't as it should be. */
function textOfData(data: string): string | undefined {
  const start = data.indexOf(',') + 1
  try {
    const text = decodeURIComponent(data.slice(start))
    return /;\s*base64\s*,$/i.test(data.slice(0, start)) ? atob(text) : text
  } catch {
    return undefined
  }
}
