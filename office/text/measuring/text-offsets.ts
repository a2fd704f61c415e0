import { usualFont } from '#common/text/engine-measures.ts'
import { setInlineStyle } from '#office/model/dom/css-values.ts'
import { KnownFonts } from './known-fonts.ts'
import { createMetricsFrame, setFont } from './measurement-frame.ts'
import { createRulerImage, createRulerText } from './ruler-elements.ts'

/** A family with a size in points, or a whole CSS font value. */
export type PointFont = string | { readonly family?: string; readonly size?: number | undefined }

/** Against the baseline, in px: negative above it. */
export interface TextOffsets {
  readonly top: number
  readonly bottom: number
}

interface FontOffsets {
  textOffsets?: TextOffsets
  superBaselineOffset?: number
  subBaselineOffset?: number
}

export interface MeasurementContainer {
  readonly iframe: HTMLIFrameElement
  readonly container: HTMLElement
  readonly rulerElement: HTMLElement
  /** its bottom edge lies on the baseline */
  readonly rulerImage: HTMLImageElement
  readonly targetElement: HTMLElement
}

const measures = new KnownFonts<MeasurementContainer, FontOffsets>(createContainer)

export function getMeasurementContainer(): MeasurementContainer {
  return measures.ensureFrame()
}

function createContainer(): MeasurementContainer {
  const { iframe, inner } = createMetricsFrame()
  const container = inner.createElement('div')
  setInlineStyle(container, {
    margin: '0',
    padding: '0',
    lineHeight: '1',
    wordWrap: 'normal',
    whiteSpace: 'nowrap',
  })
  const rulerElement = inner.createElement('span')
  const rulerImage = createRulerImage(inner)
  rulerImage.style.verticalAlign = 'baseline'
  rulerElement.append(rulerImage)
  const targetElement = createRulerText(inner)
  container.append(rulerElement, targetElement)
  inner.body.append(container)
  return { iframe, container, rulerElement, rulerImage, targetElement }
}

/** Top and bottom of a font's text, in whole px. Lines are laid out by `measureFontMetrics`, which has fractions. */
export function getTextOffsets(pointFont: PointFont = {}): TextOffsets {
  const font = toFont(pointFont)
  const known = getOffsets(font)
  if (!known.textOffsets) {
    const { textTop, textBottom, baseline } = measure(font, '')
    known.textOffsets = { top: textTop - baseline, bottom: textBottom - baseline }
  }
  return known.textOffsets
}

/** How far the baseline of superscripts or subscripts lies from the usual one: negative is upwards. */
export function getScriptBaselineOffset(pointFont: PointFont, kind: 'super' | 'sub'): number {
  const font = toFont(pointFont)
  const known = getOffsets(font)
  const key = kind === 'super' ? 'superBaselineOffset' : 'subBaselineOffset'
  if (known[key] === undefined) {
    // Only the ruler is raised or lowered. The text beside it stays, and tells where the usual baseline is.
    const { textTop, baseline } = measure(font, kind)
    known[key] = baseline - (textTop - getTextOffsets(font).top)
  }
  return known[key]
}

function toFont(pointFont: PointFont): string {
  if (typeof pointFont === 'string') return pointFont
  const { family = usualFont.family, size } = pointFont
  return `${size || usualFont.size}pt ${family}`
}

function getOffsets(font: string): FontOffsets {
  return measures.get(font, () => ({}))
}

function measure(font: string, verticalAlign: '' | 'super' | 'sub') {
  const { container, rulerElement, rulerImage, targetElement } = getMeasurementContainer()
  setFont(container, font)
  rulerElement.style.verticalAlign = verticalAlign
  const textTop = targetElement.offsetTop
  return {
    textTop,
    textBottom: textTop + targetElement.offsetHeight,
    // The image is 1px high.
    baseline: rulerImage.offsetTop + 1,
  }
}
