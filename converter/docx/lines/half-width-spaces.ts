import { ptFromPx, pxFromPt } from '#common/css-units.ts'
import { findFont } from '#common/fonts/font-table.ts'
import type { MarkJson, NodeJson } from '../../document-json.ts'
import { isEastAsian } from '../../fonts/font-lines.ts'
import { LetterWidths } from '../../fonts/letter-widths.ts'
import { markedSize } from '../../fonts/size-mark.ts'
import type { BaseFont } from '../text/run-font.ts'
import type { RunFormats } from '../text/run-formats.ts'

/** Rows of spaces line words up, so their width counts. That of a space or two between words hardly shows. */
const rowOfSpaces = / {3,}/g

/** stands for pictures, tabs and the like in the joined text */
const object = '\ufffc'

/** Makes the spaces of rows half as wide as East Asian signs, whatever runs a row consists of. */
export function halveSpaces(nodes: NodeJson[], base: BaseFont, runs: RunFormats): NodeJson[] {
  const whole = nodes.map(({ text = object }) => text).join('')
  const rows = Array.from(whole.matchAll(rowOfSpaces), ({ index: from, 0: { length } }) => ({
    from,
    to: from + length,
  }))
  if (rows.length === 0) return nodes
  const result: NodeJson[] = []
  let next = 0
  let start = 0
  for (const node of nodes) {
    const { text = object, marks = [] } = node
    const end = start + text.length
    for (let at = start; at < end; ) {
      const row = rows[next]
      const isInRow = row !== undefined && row.from <= at
      const to = Math.min(end, (isInRow ? row.to : row?.from) ?? end)
      const piece = node.text === undefined ? node : { ...node, text: whole.slice(at, to) }
      result.push(
        isInRow ? { ...piece, marks: runs.marks.spaced(marks, missing(marks, base)) } : piece,
      )
      if (to === row?.to) next++
      at = to
    }
    start = end
  }
  return result
}

/** pt that a space is narrower than half an East Asian sign */
function missing(marks: readonly MarkJson[], base: BaseFont): number {
  const find = (name: string) => marks.find(({ _ }) => _ === name)
  const size = markedSize(marks) ?? base.size
  const { value, eastAsia } = find('font_family') ?? base.family
  const letters = new LetterWidths(String(value), pxFromPt(size), find('strong') !== undefined)
  return (size * widthOfSigns(String(eastAsia ?? value))) / 2 - ptFromPx(letters.of(0x20))
}

/** in terms of the font's size. Most are as wide as high; Korean ones are a little narrower. */
function widthOfSigns(font: string): number {
  const figures = findFont(font)
  return isEastAsian(figures) ? figures.other.width / 1000 : 1
}
