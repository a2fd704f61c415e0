import type { NodeJson } from '../../document-json.ts'
import { markedSize } from '../../fonts/size-mark.ts'
import { round } from '../../round.ts'
import type { RunFormats } from './run-formats.ts'

/** em */
const gap = 0.25

const eastAsian = String.raw`[\u3005-\u3007\u3040-\u30ff\u3400-\u4dbf\u4e00-\u9fff\uf900-\ufaff]`
/** Wide letters and Roman numbers of a single sign are set like East Asian ones. */
const other = String.raw`(?![\u2160-\u2188\uff00-\uffef])[\p{Script=Latin}\p{Script=Greek}\p{Script=Cyrillic}\d]`
const border = new RegExp(`(?<=${eastAsian})(?=${other})|(?<=${other})(?=${eastAsian})`, 'u')
const hasEastAsian = new RegExp(eastAsian, 'u')

/**
 * Keeps words and numbers of other scripts a little apart from the East Asian text around them. The letter before each
 * gap has it as its own spacing, so the text stays what it is. `usualSize` (pt) is that of text without a mark.
 */
export function withGaps(nodes: NodeJson[], usualSize: number, runs: RunFormats): NodeJson[] {
  if (!nodes.some(({ text }) => text !== undefined && hasEastAsian.test(text))) return nodes
  return nodes.flatMap((node, index) => {
    const { text, marks = [] } = node
    // A page writes its own number there, of any length.
    if (!text || marks.some(({ _ }) => _ === 'page_field')) return node
    const pieces = text.split(border)
    const endsInGap = border.test(text.slice(-1) + (nodes[index + 1]?.text?.charAt(0) ?? ''))
    if (pieces.length === 1 && !endsInGap) return node
    const size = markedSize(marks) ?? usualSize
    const spacing = Number(marks.find(({ _ }) => _ === 'letter_spacing')?.value ?? 0)
    const others = marks.filter(({ _ }) => _ !== 'letter_spacing')
    const apart = runs.with(others, [{ _: 'letter_spacing', value: round(spacing + gap * size) }])
    return pieces.flatMap((piece, at) => {
      if (at === pieces.length - 1 && !endsInGap) return { ...node, text: piece }
      const last = { ...node, text: piece.slice(-1), marks: apart }
      return piece.length === 1 ? last : [{ ...node, text: piece.slice(0, -1) }, last]
    })
  })
}
