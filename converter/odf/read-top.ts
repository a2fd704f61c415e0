/*
 * Converts the start of a document by its kind, loading the converters only when they are needed.
 * Sheets give just a payload; texts are opened as a shortened package, converted, and returned
 * with their pictures and the image store.
 */
import type { OfficeKind } from '#common/files/office-endings.ts'
import { provideFittedFonts } from '#common/fonts/fitted-fonts.ts'
import type { OfficePackage } from '../container/office-package.ts'
import { FileImages } from '../images/file-images.ts'
import { loadScriptsFor } from '../measuring/measured-scripts.ts'
import type { ReadPart } from '../reading.ts'

/** Reads the top of a long text or spreadsheet, to be shown before the rest. Undefined where there is none. */
export async function readTop(
  file: OfficePackage,
  kind: OfficeKind,
): Promise<ReadPart | undefined> {
  if (kind === 'xlsx') {
    const sheets = await import('./sheets/read-top.ts')
    await provideFittedFonts()
    const payload = sheets.readTop(file)
    return payload && { payload, kind }
  }
  if (kind !== 'docx') return undefined
  const { openTop } = await import('./text/open-top.ts')
  const start = openTop(file)
  if (!start) return undefined
  const { convertText } = await import('../docx/convert-docx.ts')
  const root = start.readXml(start.mainPart)
  // convertText is called without waiting, so fonts and scripts are loaded before it; the same
  // root serves both steps.
  await Promise.all([provideFittedFonts(), loadScriptsFor(root)])
  const images = new FileImages(start)
  const top = convertText(start, images, root)
  // The pictures are read after the conversion, which was handed the same images.
  return { payload: { ...top, pictures: await images.readFirst() }, kind, images }
}
