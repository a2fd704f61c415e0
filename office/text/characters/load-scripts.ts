import { isUsualLatinText } from './latin-pairs.ts'
import { getScriptRules } from './script-rules.ts'

/** Loads what laying out text takes beyond Latin letters that run from left to right. */
export async function loadScripts(): Promise<void> {
  if (!getScriptRules()) await import('./all-scripts.ts')
}

/** Loads it if the text has any other letters. */
export async function loadScriptsFor(text: string): Promise<void> {
  if (!isUsualLatinText(text)) await loadScripts()
}
