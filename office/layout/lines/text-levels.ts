import type { ScriptRules } from '#common/text/characters/script-rules.ts'
import type { TextDirection } from '#common/text/characters/text-direction.ts'
import type { InlineResult } from '#common/text/lines/line-results.ts'
import { getEmbeddingLevels } from '#office/text/embedding-levels.ts'

/** Which way the pieces of a paragraph's joined text run. */
export interface TextLevels {
  /** the embedding level of each code unit: odd ones run from right to left */
  readonly levels: Uint8Array
  /** Offsets at which two texts meet that the browser would otherwise order as one. */
  readonly joints: ReadonlySet<number>
}

/** A character that has no direction and doesn't join numbers. */
export const neutralCharacter = '\ufffc'

const noJoints: ReadonlySet<number> = new Set()

/** For texts whose letters alone say which way they run. */
export const levelsByLetters = (
  text: string,
  direction: TextDirection,
  scripts: ScriptRules | undefined,
): TextLevels => ({ levels: getEmbeddingLevels(text, direction, scripts).levels, joints: noJoints })

/**
 * For paragraphs with texts or drawings of a direction of their own. Neighbours of one direction are put in order together,
 * whatever is around them. Tabs and breaks part them; drawings without a direction don't.
 */
export function levelsByDirection(
  inlines: readonly InlineResult[],
  direction: TextDirection,
  scripts: ScriptRules | undefined,
): TextLevels {
  const base = direction === 'rtl' ? 1 : 0
  const length = inlines.reduce((sum, { text }) => sum + text.length, 0)
  const levels = new Uint8Array(length).fill(base)
  const joints = new Set<number>()
  for (const { from, text, direction: own } of findOneWayTexts(inlines, direction)) {
    const found = getEmbeddingLevels(text, own, scripts).levels
    // Text that runs right starts at level 2 in a paragraph that runs left.
    const depth = base === 1 && own === 'ltr' ? 2 : 0
    for (const [at, level] of found.entries()) levels[from + at] = level + depth
    if (from > 0 && levels[from - 1]! > base && levels[from]! > base) joints.add(from)
  }
  return { levels, joints }
}

interface OneWayText {
  readonly from: number
  readonly text: string
  readonly direction: TextDirection
}

function findOneWayTexts(inlines: readonly InlineResult[], usual: TextDirection): OneWayText[] {
  const found: OneWayText[] = []
  let open: { from: number; texts: string[]; direction: TextDirection } | undefined
  /** drawings without a direction behind the last text, which belong to it if it goes on */
  let drawings = ''
  const close = () => {
    if (open) found.push({ ...open, text: open.texts.join('') })
    open = undefined
    drawings = ''
  }
  let at = 0
  for (const { item, text } of inlines) {
    if (item.type === 'text' || (item.type === 'object' && item.order)) {
      const { direction = usual, partsNumbers = false } = item.order ?? {}
      if (open?.direction !== direction) close()
      open ??= { from: at, texts: [], direction }
      open.texts.push(drawings, partsNumbers ? text.replace(/[-+/]/g, neutralCharacter) : text)
      drawings = ''
    } else if (item.type === 'object') drawings += neutralCharacter.repeat(text.length)
    else close()
    at += text.length
  }
  close()
  return found
}
