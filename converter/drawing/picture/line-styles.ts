import { pxFromPt } from '#common/css-units.ts'
import { singleLineHeight, usualFont } from '#common/text/engine-measures.ts'
import type { LineBox } from '#common/text/lines/line-box.ts'
import type { NodeJson } from '../../document-json.ts'
import { markedSize } from '../../fonts/size-mark.ts'
import { lineBoxOf } from '../../node-attrs.ts'
import { round } from '../../round.ts'
import { markStyle } from './mark-styles.ts'

/**
 * Lines as the engine draws them: of a height of their own, or in terms of 1.2 times the font's size. CSS to
 * put behind other styles: each begins with a semicolon.
 */
export function lineStyles(attrs: NodeJson['attrs'], content: readonly NodeJson[]): string {
  const box = lineBoxOf({ attrs })
  if (box?.size) {
    const font = keepLow(content) || `;font-size:${box.size}pt`
    return `${font};line-height:${box.isLeast ? `${box.height}px` : shareOfLetters(box, box.size)}`
  }
  if (box) return `;line-height:${box.height}px`
  if (attrs?.lineHeight === undefined) return keepLow(content)
  const { marks = [] } = content.find(({ type }) => type === 'text') ?? {}
  const size = markedSize(marks)
  const font = size === undefined ? '' : `;font-size:${size}pt`
  // Letters smaller than the engine's usual ones make no line lower.
  const least = size === undefined ? 1 : Math.max(1, usualFont.size / size)
  return `${font};line-height:${round(singleLineHeight * Number(attrs.lineHeight) * least)}`
}

/** Styles for letters in lines with a least height, which only larger letters make higher. */
export function ownLineStyles(attrs: NodeJson['attrs']): string {
  const box = lineBoxOf({ attrs })
  return box?.size && box.isLeast ? `line-height:${shareOfLetters(box, box.size)};` : ''
}

const shareOfLetters = ({ height }: LineBox, size: number) => round(height / pxFromPt(size))

/**
 * Browsers make no line lower than one in the paragraph's own font. So the paragraph gets the font of its smallest letters,
 * and each line is as high as its own letters ask for.
 */
function keepLow(content: readonly NodeJson[]): string {
  const sized = content.flatMap(({ marks = [] }) => {
    const size = markedSize(marks)
    return size === undefined ? [] : { size, marks }
  })
  if (sized.length === 0) return ''
  const { size, marks } = sized.reduce((least, one) => (one.size < least.size ? one : least))
  const family = marks.find(({ _ }) => _ === 'font_family')
  return `;${family ? markStyle(family) : ''}font-size:${size}pt`
}
