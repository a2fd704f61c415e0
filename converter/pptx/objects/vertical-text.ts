import type { DrawnImages } from '../../container/office-package.ts'
import type { Box } from '../../drawing/figure.ts'
import { drawParagraphs } from '../../drawing/picture/draw-paragraphs.ts'
import { round } from '../../round.ts'
import type { TextBlock } from './text-block.ts'

/**
 * Columns of upright letters from right to left, as East Asian texts have them. The engine writes lines
 * only: the text becomes a picture, which the browser sets.
 */
export function drawVerticalText(
  { attrs, paragraphs, orientation }: TextBlock,
  box: Box,
  images: DrawnImages,
): string {
  const { left, top, right, bottom } = attrs.padding as Record<string, number>
  const width = Math.max(1, round(box.width))
  const height = Math.max(1, round(box.height))
  const anchor = ['flex-start', 'center', 'flex-end'][Number(attrs.vertical_align) + 1]
  const frame = `box-sizing:border-box;width:${width}px;height:${height}px;padding:${top}px ${right}px ${bottom}px ${left}px;display:flex;flex-direction:row-reverse;justify-content:${anchor}`
  const text = `writing-mode:vertical-rl;text-orientation:${orientation};height:100%`
  const lines = drawParagraphs(paragraphs)
  return images.nameOfDrawing(
    `<svg xmlns="http://www.w3.org/2000/svg" width="${width}" height="${height}" viewBox="0 0 ${width} ${height}"><foreignObject width="${width}" height="${height}"><div xmlns="http://www.w3.org/1999/xhtml" style="${frame}"><div style="${text}">${lines}</div></div></foreignObject></svg>`,
  )
}
