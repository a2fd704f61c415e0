import type { FileFontFace } from '#common/fonts/file-fonts.ts'
import { fittedNames, provideFittedFonts } from '#common/fonts/fitted-fonts.ts'
import { metRows } from '#common/fonts/font-table.ts'
import { letterRowsFor } from '#common/fonts/letters-of-fonts.ts'
import { attemptTop, startWarnings } from './attempt.ts'
import type { OfficePackage } from './container/office-package.ts'
import { ReadingBudget } from './container/reading-budget.ts'
import type { StreamFile } from './container/stream-file.ts'
import { forgetUnpacked } from './container/unpack-ahead.ts'
import { bringsFonts, forgetFonts } from './fonts/brings-fonts.ts'
import { FileImages } from './images/file-images.ts'
import { openOfficeFile, readOpenTop } from './open-office-file.ts'
import { readerFor } from './package-readers.ts'
import type { OfficePayload, Reading, Watcher } from './reading.ts'

/** Reads a file of any office format, which needs no password any more. `reportWork` is called now and then. */
export async function* readOfficeFile(
  content: Uint8Array | StreamFile,
  extension: string,
  reportWork: () => void,
  watcher?: Watcher,
): Reading {
  forgetFonts()
  startWarnings()
  const top = watcher && (await attemptTop(() => readOpenTop(content, extension, reportWork)))
  if (top) {
    tellFonts(top.payload)
    yield top
  }
  const file = await openOfficeFile(content, new ReadingBudget(reportWork), extension)
  const { kind, load } = readerFor(file)
  const [read] = await Promise.all([load(), provideFittedFonts()])
  const images = new FileImages(file, top?.images)
  const fonts = bringsFonts(file) ? await loadFonts(file) : undefined
  const steps = read(file, images, top ? undefined : watcher)
  let hasGivenFonts = false
  let hasGivenPictures = false
  for (;;) {
    const { done, value: payload } = await steps.next()
    if (payload) tellFonts(payload)
    // The fonts come with the first part, and once more with the whole: the page may have missed the first.
    if (payload && fonts && (done || !hasGivenFonts)) {
      Object.assign(payload, { fonts })
      hasGivenFonts = true
    }
    if (done) {
      if (content instanceof Uint8Array) forgetUnpacked(content)
      return { payload, kind, images }
    }
    // The first slides bring their pictures along: the worker is busy with the next slides when the page would ask for them.
    const isFirstOfDeck = payload && kind === 'pptx' && !hasGivenPictures
    if (isFirstOfDeck) {
      hasGivenPictures = true
      yield { payload, kind, images, pictures: await images.readReady() }
      // The page asks for the others as soon as it has drawn the slide.
      await images.readAhead()
    } else {
      yield payload && { payload, kind, images }
    }
  }
}

/** The page knows only usual fonts by itself. */
function tellFonts(payload: OfficePayload): void {
  const fontRows = metRows()
  if (fontRows.length > 0) Object.assign(payload, { fontRows: [...fontRows] })
  Object.assign(payload, { letterRows: letterRowsFor(fittedNames()) })
}

async function loadFonts(file: OfficePackage): Promise<readonly FileFontFace[] | undefined> {
  const { loadFontsOf } = await import('./fonts/fonts-of-file.ts')
  return loadFontsOf(file)
}
