import { pxFromPt } from '#common/css-units.ts'
import { fitFont } from '#common/fonts/fitted-fonts.ts'
import { quoteFontName } from '#common/fonts/quote-font-name.ts'
import { startOfText } from '#common/text/code-points.ts'
import { renderDomSpec } from '#office/model/rendering/render-dom-spec.ts'
import type { Watermark, WatermarkConfig } from '#office/schema/containers/document-settings.ts'
import type { PageSize } from '#office/schema/node-state.ts'
import { getTextOffsets } from '#office/text/measuring/text-offsets.ts'
import { WatermarkCreator } from './watermark-creator.ts'

export interface TextWatermarkOptions {
  readonly textSizeComputer: (text: string, font: string) => PageSize
}

/** pt; a text that is to fit is measured in it. It makes 144 px, so that `computeFontSyle` has nothing to round. */
const trialSize = 108

/** Every page measures and holds the text anew, and a file may have a million letters there. */
const mostLetters = 1000

export class TextWatermarkCreator extends WatermarkCreator {
  readonly #measure: TextWatermarkOptions['textSizeComputer']

  constructor({ textSizeComputer }: TextWatermarkOptions) {
    super()
    this.#measure = textSizeComputer
  }

  override create({ config }: Watermark, content: PageSize): SVGElement | undefined {
    const { angle, fontFamily, color, opacity } = config
    const text = startOfText(config.content, mostLetters)
    const fontSize = text && (config.fontSize || this.#computeFontSize(text, config, content))
    if (!fontSize) return undefined
    const font = this.computeFontSyle(fontFamily, fontSize)
    const size = this.#measure(text, font)
    if (!size.width || !size.height) return undefined
    const attrs = {
      x: 0,
      y: -getTextOffsets(font).top,
      fill: color,
      opacity,
      'text-rendering': 'geometricPrecision',
      inline_style: { font, 'white-space': 'pre' },
    }
    const transform = this.computeTransformMatrixString(content, size, angle)
    return renderDomSpec([
      'svg',
      { width: '100%', height: '100%' },
      ['g', { transform }, ['text', attrs, text]],
    ]) as SVGElement
  }

  #computeFontSize(text: string, { fontFamily, angle }: WatermarkConfig, page: PageSize): number {
    const size = this.#measure(text, this.computeFontSyle(fontFamily, trialSize))
    return trialSize * this.computeScale(page, size, angle)
  }

  /** The size is in pt, that of the CSS font in whole px. Apps know the method by this spelling. */
  computeFontSyle(family: string, size: number): string {
    fitFont(family)
    const px = Math.max(1, Math.floor(pxFromPt(size)))
    return `400 ${px}px ${quoteFontName(family.replaceAll('"', ''))}`
  }
}
