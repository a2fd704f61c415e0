import type { EmbeddingLevels } from 'bidi-js'
import { BoundedCache } from '#common/bounded-cache.ts'
import type { ScriptRules } from '#common/text/characters/script-rules.ts'
import type { TextDirection } from '#common/text/characters/text-direction.ts'

/** Cells are laid out again each time they are drawn, so the levels of texts up to this length are kept. */
const longestKept = 1000
/** texts in each direction: more than a few views of a sheet show */
const mostKept = 2000
const knownLevels: Readonly<Record<TextDirection, BoundedCache<string, EmbeddingLevels>>> = {
  ltr: new BoundedCache(mostKept),
  rtl: new BoundedCache(mostKept),
}

/** The bidirectional embedding level of each code unit: odd ones run from right to left. */
export function getEmbeddingLevels(
  text: string,
  direction: TextDirection,
  scripts: ScriptRules | undefined,
): EmbeddingLevels {
  if (!scripts) return paragraphLevels(text, direction)
  const known = knownLevels[direction]
  let levels = known.get(text)
  if (!levels) {
    levels = scripts.getEmbeddingLevels(text, direction)
    if (text.length <= longestKept) known.set(text, levels)
  }
  return levels
}

function paragraphLevels({ length }: string, direction: TextDirection): EmbeddingLevels {
  const level = direction === 'rtl' ? 1 : 0
  return { levels: new Uint8Array(length).fill(level), paragraphs: [] }
}

/** Right-to-left letters (those beyond the BMP by their first halves), marks and embeddings. */
const mayTurn =
  /[\u0590-\u08ff\u200f\u202a-\u202e\u2066-\u2069\ufb1d-\ufdff\ufe70-\ufeff\ud802\ud803\ud83a\ud83b]/

/** Whether every level is 0, without asking for them. */
export function runsLeftToRight(text: string, direction: TextDirection): boolean {
  return direction === 'ltr' && !mayTurn.test(text)
}
