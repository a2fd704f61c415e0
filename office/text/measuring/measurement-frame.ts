import { toCssFont } from '#common/fonts/css-font.ts'
import { fittedFaces } from '#common/fonts/page-faces.ts'
import { setInlineStyle } from '#office/model/dom/css-values.ts'
import { type DocumentContent, resetDocument } from '#office/model/dom/documents.ts'
import { extractCSSFontFaceRulesText, loadFontFaces } from '#office/model/dom/font-faces.ts'

export interface HTMLIFrameOptions extends DocumentContent {
  /** "hidden" stands off-screen; "metrics" as well, and draws text as the page does */
  readonly preset?: 'hidden' | 'metrics'
  /** the page's body when absent */
  readonly parentNode?: Node
  /** true for "metrics" when absent */
  readonly inheritFontFaces?: boolean
}

/** px, each way: more than any text that is measured takes up */
export const frameSize = 5566

const offScreen = {
  position: 'absolute',
  left: `${-frameSize}px`,
  top: `${-frameSize}px`,
  width: `${frameSize}px`,
  height: `${frameSize}px`,
  opacity: '0',
  border: '0',
  overflow: 'hidden',
  pointerEvents: 'none',
  zIndex: '0',
}

const textSizeAdjust = [
  '-moz-text-size-adjust',
  '-webkit-text-size-adjust',
  'text-size-adjust',
] as const

/** Appends a frame with a document of its own; written, not blank, so that it isn't in quirks mode. */
export function createHTMLIFrame(options: HTMLIFrameOptions = {}): HTMLIFrameElement {
  const { preset, parentNode = document.body, inheritFontFaces = preset === 'metrics' } = options
  const frame = document.createElement('iframe')
  if (preset) setInlineStyle(frame, offScreen)
  // Nobody sees it, so neither the Tab key nor a screen reader may get into it.
  frame.inert = preset !== undefined
  parentNode.appendChild(frame)

  const inner = frame.contentDocument
  if (!inner) return frame
  resetDocument(inner, options)
  if (inheritFontFaces && parentNode.ownerDocument) addFontFaces(inner, parentNode.ownerDocument)
  if (preset === 'metrics') {
    for (const property of textSizeAdjust) inner.body.style.setProperty(property, 'none')
    if (inner.fonts) void loadFontFaces(inner.fonts)
  }
  return frame
}

/** Gives a frame the fonts of the page's style sheets. Settles once they are loaded there. */
export async function inheritFonts(inner: Document): Promise<void> {
  addFontFaces(inner, document)
  await loadFontFaces(inner.fonts)
}

function addFontFaces(inner: Document, page: Document): void {
  // As text through the DOM: markup in a style element knows no entities, so nothing escapes there.
  const style = inner.createElement('style')
  style.textContent = extractCSSFontFaceRulesText(page.styleSheets)
  inner.head.append(style)
  inheritFittedFonts(inner)
}

/** Gives a frame the fonts that came to the page since it was last asked. */
export function inheritFittedFonts(inner: Document): void {
  for (const face of fittedFaces) inner.fonts?.add(face)
}

/** A "metrics" frame with its document, in the page's language: others may draw in other fonts. */
export function createMetricsFrame(): { iframe: HTMLIFrameElement; inner: Document } {
  const iframe = createHTMLIFrame({ preset: 'metrics', lang: document.documentElement.lang })
  const inner = iframe.contentDocument
  if (!inner) throw new Error('Content document of measurement iframe is not available.')
  return { iframe, inner }
}

/**
 * What isn't a font changes nothing in a style, and the font before it would be measured again: such a
 * text is measured in the usual font instead.
 */
export function setFont(element: ElementCSSInlineStyle, font: string): void {
  element.style.font = toCssFont()
  element.style.font = font
}
