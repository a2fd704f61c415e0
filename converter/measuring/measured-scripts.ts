import { isUsualLatinText } from '#common/text/characters/latin-pairs.ts'
import { ScriptLoader } from '#common/text/characters/load-scripts.ts'
import { loadPatiently } from '#common/waiting/load-patiently.ts'
import { isElement, type XmlElement } from '../xml/xml-element.ts'

/** The rules that the texts of this worker's file take, as the page has them. */
export const measuredScripts = new ScriptLoader()

/** Scripts for which no rules have to be loaded */
const simpleScripts = new Set(['Latn', 'Cyrl', 'Grek'])

/** Languages that are written in them everywhere. To ask the browser for others takes some ms. */
const simpleLanguages =
  /^(?:bg|ca|cs|da|de|el|en|es|et|fi|fr|hr|hu|id|it|lt|lv|nb|nl|no|pl|pt|ro|ru|sk|sl|sv|tr|uk|vi)(?:-(?:[A-Z]{2}|\d{3}))?$/

/** whether a text was measured without the rules that it takes */
let isMissing = false

/** To be called with each text that is measured: one that takes rules which aren't loaded is remembered. */
export function noteScripts(text: string): void {
  if (!measuredScripts.rules && !isMissing) isMissing = !isUsualLatinText(text)
}

/** People mostly open texts in their own language: loads what that takes, best before there is a file. */
export async function loadOwnScripts(): Promise<void> {
  if (simpleLanguages.test(navigator.language)) return
  const script = ownScript()
  if (script && !simpleScripts.has(script)) await load()
}

function ownScript(): string | undefined {
  try {
    return new Intl.Locale(navigator.language).maximize().script
  } catch {
    // Some systems have none, or one that is named "C".
    return undefined
  }
}

/** To be awaited before the text of an XML tree is measured. */
export async function loadScriptsFor(tree: XmlElement | undefined): Promise<void> {
  if (!measuredScripts.rules && tree && hasOtherScripts(tree)) await load()
}

/**
 * The share of a text's runs that are in other scripts. Where it is no higher, rules change hardly a line of the little that is
 * measured, and people would wait for them.
 */
const fewRuns = 0.05

/** Like `loadScriptsFor`, for a text of which only boxes and the like are measured. */
export async function loadScriptsForBoxes(tree: XmlElement | undefined): Promise<void> {
  if (measuredScripts.rules || !tree) return
  const runs = countRuns(tree)
  if (runs.others > fewRuns * runs.all) await load()
}

/** Like `loadScriptsFor`, for what comes next in a file, after texts that would have needed more than there was. */
export async function loadMissingScripts(): Promise<void> {
  if (isMissing) await load()
}

/** Without them lines end at spaces only, and in the middle of words that are too long. */
async function load(): Promise<void> {
  try {
    await loadPatiently(() => measuredScripts.load())
  } catch (error) {
    console.warn('The rules of scripts are missing.', error)
  }
  isMissing = false
}

function countRuns({ children }: XmlElement, counted = { all: 0, others: 0 }) {
  for (const child of children) {
    if (isElement(child)) {
      // Properties (w:rPr, w:tcPr) are most of a file, and hold no text.
      if (!child.name.endsWith('Pr')) countRuns(child, counted)
      continue
    }
    counted.all += 1
    if (!isUsualLatinText(child)) counted.others += 1
  }
  return counted
}

function hasOtherScripts({ children }: XmlElement): boolean {
  return children.some(child =>
    isElement(child) ? hasOtherScripts(child) : !isUsualLatinText(child),
  )
}
