import { yieldToEventLoop } from '#common/event-loop.ts'
import { isUsualLatinText } from './latin-pairs.ts'
import { getScriptRules } from './script-rules.ts'

/** Loads what laying out text takes beyond Latin letters that run from left to right. */
export async function loadScripts(): Promise<void> {
  if (!getScriptRules()) await import('./all-scripts.ts')
}

/** Characters that are looked through at once. Many megabytes would stop the page for too long. */
const pieceLength = 500_000

/** Loads it if the text has any other letters. */
export async function loadScriptsFor(text: string): Promise<void> {
  for (let at = 0; at < text.length && !getScriptRules(); at += pieceLength) {
    if (at > 0) await yieldToEventLoop()
    if (!isUsualLatinText(text.slice(at, at + pieceLength))) await loadScripts()
  }
}
