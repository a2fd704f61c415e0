import { provideFittedFonts } from '#common/fonts/fitted-fonts.ts'
import { attemptTop } from './attempt.ts'
import { ReadingBudget } from './container/reading-budget.ts'
import type { StreamFile } from './container/stream-file.ts'
import { forgetUnpacked } from './container/unpack-ahead.ts'
import { FileImages } from './images/file-images.ts'
import { openOfficeFile, readOpenTop } from './open-office-file.ts'
import { readerFor } from './package-readers.ts'
import type { Reading, Watcher } from './reading.ts'

/** Reads a file of any office format, which needs no password any more. `reportWork` is called now and then. */
export async function* readOfficeFile(
  content: Uint8Array | StreamFile,
  extension: string,
  reportWork: () => void,
  watcher?: Watcher,
): Reading {
  const top = watcher && (await attemptTop(() => readOpenTop(content, extension)))
  if (top) yield top
  const file = await openOfficeFile(content, new ReadingBudget(reportWork), extension)
  const { kind, load } = readerFor(file)
  const [read] = await Promise.all([load(), provideFittedFonts()])
  const images = new FileImages(file, top?.images)
  const steps = read(file, images, top ? undefined : watcher)
  for (;;) {
    const { done, value: payload } = await steps.next()
    if (done) {
      if (content instanceof Uint8Array) forgetUnpacked(content)
      return { payload, kind, images }
    }
    yield payload && { payload, kind, images }
  }
}
