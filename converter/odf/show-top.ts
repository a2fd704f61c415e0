/*
 * Makes the beginning of a spreadsheet or a text ready ahead of the rest and hands it to
 * `showTop`. The modules for a kind are imported once that kind is known, and the fonts are
 * awaited before the top is made. Where a step yields nothing, `showTop` isn't called and the
 * result is undefined; otherwise the images made for a text are returned for further use.
 */
import { provideFittedFonts } from '#common/fonts/fitted-fonts.ts'
import type { OfficeKind } from '#common/office-endings.ts'
import { attempt } from '../attempt.ts'
import type { OfficePackage } from '../container/office-package.ts'
import { FileImages } from '../images/file-images.ts'
import type { ShownTop, ShowTop } from '../open-office-file.ts'

/** Takes a long text or spreadsheet. Undefined where there is nothing to show ahead. */
export async function showOdfTop(
  file: OfficePackage,
  kind: OfficeKind,
  showTop: ShowTop,
): Promise<ShownTop | undefined> {
  if (kind === 'xlsx') {
    const { readTop } = await import('./sheets/read-top.ts')
    await provideFittedFonts()
    const top = attempt('The top', () => readTop(file))
    if (top) showTop(top, kind)
    return top && {}
  }
  if (kind !== 'docx') return undefined
  const { openTop } = await import('./text/open-top.ts')
  const start = attempt('The top', () => openTop(file))
  if (!start) return undefined
  const { convertDocx } = await import('../docx/convert-docx.ts')
  await provideFittedFonts()
  const images = new FileImages(start)
  const top = attempt('The top', () => convertDocx(start, images))
  if (top) showTop({ ...top, pictures: await images.readFirst() }, kind)
  return top && { images }
}
