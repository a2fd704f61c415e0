import type { WatermarkJson } from '../../document-json.ts'
import type { DocxSource } from '../docx-source.ts'
import type { DecorationParts } from './decoration-parts.ts'
import { referencesIn } from './decoration-references.ts'
import { hasCoverPage } from './page-setup.ts'
import type { Sections } from './sections.ts'
import { readWatermark } from './watermark.ts'

/** That of the section which most pages are like, or else the first one. A cover may be without. */
export function findWatermark(
  sections: Sections,
  parts: DecorationParts,
  source: DocxSource,
): WatermarkJson | undefined {
  const headers = referencesIn(sections, 'header')
  const main = headers[sections.all.indexOf(sections.main!)]
  const ids = [main, ...headers].flatMap(references => [...(references?.values() ?? [])])
  const watermark = firstIn(ids, parts, source)
  if (!watermark) return undefined
  const first = headers[0]?.get(hasCoverPage(sections.all[0]) ? 'cover' : 'normal')
  if (first !== undefined && firstIn([first], parts, source)) return watermark
  return { ...watermark, config: { ...watermark.config, skipsFirst: true } }
}

/** That of the first of these headers which has one. */
function firstIn(
  ids: Iterable<string>,
  parts: DecorationParts,
  { package: file, images }: DocxSource,
): WatermarkJson | undefined {
  for (const id of new Set(ids)) {
    const found = parts.find(id)
    const watermark =
      found && readWatermark(found.xml, file.relationshipsOf(found.part), file, images)
    if (watermark) return watermark
  }
  return undefined
}
