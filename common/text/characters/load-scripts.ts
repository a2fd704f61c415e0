import { loadOtherLetters } from '#common/fonts/load-other-letters.ts'
import { yieldToEventLoop } from '#common/waiting/event-loop.ts'
import { isUsualLatinText } from './latin-pairs.ts'
import type { NeededScripts, ScriptRules } from './script-rules.ts'

/** Characters that are looked through at once. Many megabytes would stop the page for too long. */
const pieceLength = 500_000

/** Loads the rules, and the measures of letters, with the first text of a file that has other than usual Latin letters. */
export class ScriptLoader implements NeededScripts {
  #rules: ScriptRules | undefined

  get rules(): ScriptRules | undefined {
    return this.#rules
  }

  async load(): Promise<void> {
    const [{ allScripts }] = await Promise.all([import('./all-scripts.ts'), loadOtherLetters()])
    this.#rules ??= allScripts
  }

  /** To be awaited before the text is laid out. */
  async loadFor(text: string): Promise<void> {
    for (let at = 0; at < text.length && !this.#rules; at += pieceLength) {
      if (at > 0) await yieldToEventLoop()
      if (!isUsualLatinText(text.slice(at, at + pieceLength))) await this.load()
    }
  }
}
