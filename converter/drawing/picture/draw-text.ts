import { singleLineHeight, usualFont } from '#common/text/engine-measures.ts'
import { round } from '../../round.ts'
import { flexSides, modeOfColumns } from './draw-columns.ts'
import { drawLongLines, drawParagraphs } from './draw-paragraphs.ts'
import type { DrawnArea } from './drawn-area.ts'
import type { PlacedText } from './place-text.ts'
import { isWideWord, tearsWords } from './text-reach.ts'

/**
 * The words of a figure, over its shape. Their place is told in shares of the picture, of which `area` is all:
 * however that is stretched, they stay with their shape and keep the form of their letters.
 */
export function drawText(text: PlacedText, area: DrawnArea): string {
  const { center, size, turn } = text
  // Lines can be turned by a style, but columns only as a whole.
  const isStraight = turn % 90 === 0 && !(text.columns && turn)
  const isLying = isStraight && turn % 180 === 90
  const [width, height] = isLying ? [size.height, size.width] : [size.width, size.height]
  const [centerX, centerY] = [center.x - area.left, center.y - area.top]
  const shareOf = (whole: number) => (px: number) => `${round((100 * px) / whole)}%`
  const across = shareOf(area.right - area.left)
  const down = shareOf(area.bottom - area.top)

  // The room of straight text grows with the picture. For oblique text, no share of its width or height would do that.
  const [wide, high] = isStraight ? [across, down] : [round, round]
  const page = drawPage(text, isLying)
  const overflow = text.isCut ? '' : ' overflow="visible"'
  const room = (left: string, top: string) =>
    `<foreignObject x="${left}" y="${top}" width="${wide(width)}" height="${high(height)}"${overflow}>${page}</foreignObject>`
  // The style of the lines has seen to a quarter turn: what is left of a straight text's turn is a half, or none.
  if (isStraight && turn < 180) return room(across(centerX - width / 2), down(centerY - height / 2))
  const spin = `rotate(${isStraight ? 180 : round(turn)})`
  const turned = room(`${wide(-width / 2)}`, `${high(-height / 2)}`)
  return `<svg x="${across(centerX)}" y="${down(centerY)}" overflow="visible"><g transform="${spin}">${turned}</g></svg>`
}

/** Columns of letters that lie on their side look like turned text, but end at the lower side of their room. */
const turnedLines = 'writing-mode:vertical-rl;text-orientation:sideways;'

function drawPage(text: PlacedText, isLying: boolean): string {
  const { anchor, color = '#000000', columns, padding, paragraphs, wraps, isInMiddle } = text
  const { left, top, right, bottom } = padding
  const sides = isLying ? [left, top, right, bottom] : [top, right, bottom, left]
  const space = sides.map(side => `${round(side)}px`).join(' ')
  const mode = isLying ? turnedLines : columns ? modeOfColumns(columns) : ''
  const isTorn = tearsWords(text)
  const style = `${mode}${mode && 'width:100%;'}box-sizing:border-box;height:100%;padding:${space};display:flex;flex-direction:column;justify-content:${flexSides[anchor]};${isTorn ? 'overflow-wrap:break-word;' : ''}font:${usualFont.size}pt/${singleLineHeight} sans-serif;color:${color}`
  // Browsers begin a word that is wider than its room at the left side of that, however it is aligned.
  const isWhole = !wraps || (!isTorn && isWideWord(text))
  const lines = isWhole ? drawLongLines(paragraphs) : drawParagraphs(paragraphs)
  const words = isInMiddle
    ? `<div style="align-self:center;max-inline-size:100%">${lines}</div>`
    : lines
  return `<div xmlns="http://www.w3.org/1999/xhtml" style="${style}">${words}</div>`
}
