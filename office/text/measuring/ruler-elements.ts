import { setInlineStyle } from '#office/model/dom/css-values.ts'

const pixel = 'data:image/gif;base64,R0lGODlhAQABAAAAACH5BAEKAAEALAAAAAABAAEAAAICTAEAOw=='

export interface RulerElements {
  readonly container: HTMLSpanElement
  /** 1 x 1 px; its bottom edge lies on the baseline */
  readonly image: HTMLImageElement
  /** holds a zero-width space: its box is the font's content box */
  readonly text: HTMLSpanElement
}

export function createRulerImage(document: Document): HTMLImageElement {
  const image = document.createElement('img')
  image.src = pixel
  // Sized by hand, so that it measures right before it has been decoded.
  setInlineStyle(image, { width: '1px', height: '1px', margin: '0', padding: '0' })
  return image
}

export function createRulerText(document: Document): HTMLSpanElement {
  const text = document.createElement('span')
  text.textContent = '\u200b'
  return text
}

/** Marks the baseline and the content box of a font wherever it is put. */
export function createRulerElements(document: Document): RulerElements {
  const container = document.createElement('span')
  container.style.verticalAlign = 'baseline'
  const image = createRulerImage(document)
  const text = createRulerText(document)
  container.append(image, text)
  return { container, image, text }
}
