import { isUsualLatinText } from './latin-pairs.ts'
import { getScriptRules } from './script-rules.ts'

/** Loads what laying out a text takes beyond Latin letters, if it has any others. */
export async function loadScriptsFor(text: string): Promise<void> {
  if (!getScriptRules() && !isUsualLatinText(text)) await import('./all-scripts.ts')
}
