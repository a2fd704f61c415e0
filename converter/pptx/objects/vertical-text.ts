import type { DrawnImages } from '../../container/office-package.ts'
import type { Box } from '../../drawing/figure.ts'
import { drawParagraphs } from '../../drawing/picture/draw-paragraphs.ts'
import { round } from '../../round.ts'
import type { Columns, TextBlock } from './text-block.ts'

/**
 * Columns, as East Asian texts have them, or of letters that stand on each other. The engine writes lines
 * only: the text becomes a picture, which the browser sets.
 */
export function drawVerticalText(
  { attrs, paragraphs }: TextBlock,
  { letters, from }: Columns,
  box: Box,
  images: DrawnImages,
): string {
  const { left, top, right, bottom } = attrs.padding as Record<string, number>
  const width = Math.max(1, round(box.width))
  const height = Math.max(1, round(box.height))
  const anchor = ['flex-start', 'center', 'flex-end'][Number(attrs.vertical_align) + 1]
  const [direction, mode] =
    from === 'left' ? ['row', 'vertical-lr'] : ['row-reverse', 'vertical-rl']
  const frame = `box-sizing:border-box;width:${width}px;height:${height}px;padding:${top}px ${right}px ${bottom}px ${left}px;display:flex;flex-direction:${direction};justify-content:${anchor}`
  const text = `writing-mode:${mode};text-orientation:${letters};height:100%`
  const lines = drawParagraphs(paragraphs)
  return images.nameOfDrawing(
    `<svg xmlns="http://www.w3.org/2000/svg" width="${width}" height="${height}" viewBox="0 0 ${width} ${height}"><foreignObject width="${width}" height="${height}"><div xmlns="http://www.w3.org/1999/xhtml" style="${frame}"><div style="${text}">${lines}</div></div></foreignObject></svg>`,
  )
}
