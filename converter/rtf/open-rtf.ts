import { BuiltDocument } from '../container/built-document.ts'
import type { OfficePackage } from '../container/office-package.ts'
import type { ReadingBudget } from '../container/reading-budget.ts'
import { programPart } from '../orders-by-runs.ts'
import { makeSettings } from '../text-settings.ts'
import { makeElement } from '../xml/make-element.ts'
import { BuiltParts } from './built-parts.ts'
import { mendBrackets } from './lost-brackets.ts'
import { RtfReader } from './rtf-reader.ts'
import { scanRtf } from './scan-rtf.ts'

/** Mending one place may bring another to light. In a hostile file that would go on for minutes. */
const mostMends = 2

/** Brings an RTF file into the parts of a modern Word file. */
export function openRtf(bytes: Uint8Array, budget: ReadingBudget, mends = 0): OfficePackage {
  const file = new BuiltDocument(budget)
  const parts = new BuiltParts(file)
  const reader = new RtfReader(parts, budget)
  const end = scanRtf(bytes, reader, budget)
  const mended = mends < mostMends ? mendBrackets(bytes, end) : undefined
  if (mended) return openRtf(mended, budget, mends + 1)
  const blocks = reader.finish()
  file.addText(blocks, reader.drawings.pageColor)
  parts.finish()
  const usual = makeElement('w:rPrDefault', {}, [reader.usualFont])
  const styles = makeElement('w:styles', {}, [makeElement('w:docDefaults', {}, [usual])])
  file.addBeside('styles', styles)
  const lists = [...reader.lists.makeDefinitions(reader.fonts), ...reader.numbers.makeNumbers()]
  file.addBeside('numbering', makeElement('w:numbering', {}, lists))
  file.addBeside('settings', makeSettings(reader.settings))
  // Has each run laid out in its own direction: see `ordersByRuns`.
  if (reader.isOfWord) file.add(programPart, makeElement('Properties'))
  return file
}
