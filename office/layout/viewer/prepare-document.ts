import { isUsualLatinText } from '#common/text/characters/latin-pairs.ts'
import { ScriptLoader } from '#common/text/characters/load-scripts.ts'
import { loadPatiently } from '#common/waiting/load-patiently.ts'
import { runsLeftToRight } from '#office/text/embedding-levels.ts'
import { prepareFontMetrics } from '#office/text/measuring/font-metrics.ts'
import { logger } from '#office/view/core/logger.ts'
import { probeMinimumFontSize } from '../lines/minimum-font-size.ts'
import { type CurrentState, type EngineParts, isCurrent, type StoredState } from './doc-engine.ts'
import { hasRareShape } from './has-rare-shape.ts'

/** Does what the first text takes whatever it says. Best called while the file is still read. */
export function prepareMeasuring(): void {
  prepareFontMetrics()
  probeMinimumFontSize({ fontSize: 1 })
}

/** For the texts of one document. */
export const createScripts = () => new ScriptLoader()

/** Many texts in Latin letters name a font for others, such as "ＭＳ 明朝". */
const fontMarks = /"_":"font_family"[^}]*/g

/** Paragraphs and texts that say which way they run */
const otherDirections = /"text_direction"|"direction":"rtl"/

/** Loads what only texts in other scripts than Latin, or from right to left, take. `json` is that of the document. */
export async function prepareText(scripts: ScriptLoader, json: string): Promise<void> {
  await Promise.all([prepareLetters(scripts, json), prepareOrder(json)])
}

async function prepareOrder(json: string): Promise<void> {
  if (runsLeftToRight(json, 'ltr') && !otherDirections.test(json)) return
  await tryToLoad('order of lines', () => import('../lines/line-order.ts'))
}

async function prepareLetters(scripts: ScriptLoader, json: string): Promise<void> {
  if (scripts.rules || isUsualLatinText(json)) return
  const texts = json.replace(fontMarks, '')
  await tryToLoad('rules of scripts', () => scripts.loadFor(texts))
}

/**
 * Loads what the engine needs for this document alone: what upgrades it to the current version, and the
 * outlines of rarer shapes. Throws for a document that can't be upgraded.
 */
export async function prepareDocument(
  { schema, loadMigrator }: EngineParts,
  { doc, comments }: StoredState,
): Promise<CurrentState> {
  if (isCurrent(schema, doc)) {
    if (hasRareShape(doc)) await loadAllShapes()
    return { doc, comments }
  }
  const [migrator] = await Promise.all([loadMigrator(), loadAllShapes()])
  const migrated = migrator.migrate(doc, comments)
  return { doc: migrated.getJsonDoc(), comments: migrated.getJsonCommentStore() }
}

/** Without them, boxes stand for the shapes. */
const loadAllShapes = () =>
  tryToLoad('outlines of rarer shapes', () => import('#office/drawing/presets/all-presets.ts'))

/** A document is shown less well without some parts, but it is shown. */
async function tryToLoad(name: string, load: () => Promise<unknown>): Promise<void> {
  try {
    await loadPatiently(load)
  } catch (error) {
    logger.error(`Failed to load the ${name}.`, error)
  }
}
