import type { ScriptRules } from '#common/text/characters/script-rules.ts'
import type { TextDirection } from '#common/text/characters/text-direction.ts'
import { getEmbeddingLevels, runsLeftToRight } from '#office/text/embedding-levels.ts'
import type { CellFont } from './cell-fonts.ts'
import type { RichCellText, TextRun } from './rich-cell-text.ts'

/** A part of a text on one embedding level and in one font. */
export interface BidiRun {
  readonly text: string
  readonly font?: CellFont | null
  readonly level: number
}

/** In the order in which they are read. */
export function cutByLevel(
  value: string | RichCellText,
  direction: TextDirection,
  scripts: ScriptRules | undefined,
): BidiRun[] {
  const isPlain = typeof value === 'string'
  const text = isPlain ? value : value.getText()
  const parts: readonly TextRun[] = isPlain ? [{ tx: value }] : value.v
  if (runsLeftToRight(text, direction)) {
    return parts.map(({ tx, s }) => ({ text: tx, font: s, level: 0 }))
  }

  const { levels } = getEmbeddingLevels(text, direction, scripts)
  const runs: BidiRun[] = []
  let partStart = 0
  for (const { tx, s } of parts) {
    let from = 0
    while (from < tx.length) {
      const level = levels[partStart + from]!
      let to = from + 1
      while (to < tx.length && levels[partStart + to] === level) to++
      runs.push({ text: tx.slice(from, to), font: s, level })
      from = to
    }
    partStart += tx.length
  }
  return runs
}
