import type { FileFontFace } from '#common/fonts/file-fonts.ts'
import { fittedNames, provideFittedFonts } from '#common/fonts/fitted-fonts.ts'
import { metRows } from '#common/fonts/font-table.ts'
import { letterRowsFor } from '#common/fonts/letters-of-fonts.ts'
import { attemptTop, startWarnings } from './attempt.ts'
import type { OfficePackage } from './container/office-package.ts'
import { ReadingBudget } from './container/reading-budget.ts'
import type { StreamFile } from './container/stream-file.ts'
import { forgetUnpacked } from './container/unpack-ahead.ts'
import { bringsFonts } from './fonts/brings-fonts.ts'
import { forgetFonts } from './fonts/forget-fonts.ts'
import { FileImages } from './images/file-images.ts'
import { openOfficeFile } from './open-office-file.ts'
import { readerFor } from './package-readers.ts'
import { readOpenTop } from './read-open-top.ts'
import type { OfficePayload, PayloadSteps, Reading, Watcher } from './reading.ts'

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
  const steps = withFonts(read(file, images, top ? undefined : watcher), fonts)
  let isFirst = true
  for (;;) {
    const { done, value: payload } = await steps.next()
    if (done) {
      if (content instanceof Uint8Array) forgetUnpacked(content)
      return { payload, kind, images }
    }
    if (payload && isFirst && kind === 'pptx') {
      // The first slides bring their pictures along: the worker is busy with the next slides when the page would ask for them.
      yield { payload, kind, images, pictures: await images.readReady() }
      // The page asks for the others as soon as it has drawn the slide.
      await images.readAhead()
    } else {
      yield payload && { payload, kind, images }
    }
    if (payload) isFirst = false
  }
}

/** Adds to what is read all that the page has to know of its fonts. `own` are those that the file brings along. */
async function* withFonts(
  steps: PayloadSteps,
  own: readonly FileFontFace[] | undefined,
): AsyncGenerator<OfficePayload | undefined, OfficePayload> {
  let isFirst = true
  for (;;) {
    const { done, value: payload } = await steps.next()
    if (payload) {
      tellFonts(payload)
      // The whole has them once more: the page may have missed the first part.
      if (own && (done || isFirst)) Object.assign(payload, { fonts: own })
      isFirst = false
    }
    if (done) return payload
    yield payload
  }
}

/** The page knows only usual fonts by itself. */
function tellFonts(payload: OfficePayload): void {
  const fontRows = metRows()
  if (fontRows.length > 0) Object.assign(payload, { fontRows })
  Object.assign(payload, { letterRows: letterRowsFor(fittedNames()) })
}

async function loadFonts(file: OfficePackage): Promise<readonly FileFontFace[] | undefined> {
  const { loadFontsOf } = await import('./fonts/fonts-of-file.ts')
  return loadFontsOf(file)
}
