import type { Properties } from '../properties.ts'
import type { ScriptRun } from './script-looks.ts'

const lines = ['style:text-underline', 'style:text-line-through'] as const

/** by the look of the words */
const looksOfGaps = new WeakMap<Properties, Properties>()

/** Parts the words of a text from the spaces between them where only the words are underlined or struck out. */
export function partLinedWords(run: ScriptRun): ScriptRun[] {
  const gap = looksOfGaps.get(run.look) ?? withoutLines(run.look)
  looksOfGaps.set(run.look, gap)
  if (gap === run.look) return [run]
  return run.text
    .split(/(\s+)/)
    .map((text, at) => ({ text, look: at % 2 === 1 ? gap : run.look }))
    .filter(({ text }) => text !== '')
}

function withoutLines(look: Properties): Properties {
  const skipping = lines.filter(line => look.get(`${line}-mode`) === 'skip-white-space')
  if (skipping.length === 0) return look
  return new Map([...look, ...skipping.map(line => [`${line}-style`, 'none'] as const)])
}
