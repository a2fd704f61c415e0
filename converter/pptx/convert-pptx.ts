import { knowsRareFonts } from '#common/fonts/font-table.ts'
import { runToEnd } from '#common/waiting/run-in-slices.ts'
import type { OfficePackage } from '../container/office-package.ts'
import type { DocumentPayload } from '../document-json.ts'
import type { DrawnImages } from '../images/image-names.ts'
import type { Watcher } from '../reading.ts'
import { SlideReader } from './slide-reader.ts'
import { SlidesAhead } from './slides-ahead.ts'

/** Turns a PowerPoint file into the presentation that the engine shows. Throws when it has no slide to show. */
export function convertPptx(file: OfficePackage, images: DrawnImages): DocumentPayload {
  return runToEnd(convertBySlide(file, images))
}

/**
 * Like `convertPptx`, in steps. Of a long deck a watcher gets the first slide as soon as it is read, and from then on those
 * that come into view. They are read before the others.
 */
export function* convertBySlide(
  file: OfficePackage,
  images: DrawnImages,
  watcher?: Watcher,
): Generator<DocumentPayload | undefined, DocumentPayload> {
  const reader = new SlideReader(file, images)
  const ahead = watcher && new SlidesAhead(reader, watcher)
  for (const index of reader.parts.keys()) {
    if (ahead) yield* ahead.showAfter(index)
    reader.read(index)
    const knewAllFonts = knowsRareFonts()
    yield undefined
    // Rare fonts may have been loaded meanwhile, for a name that was unknown.
    if (knowsRareFonts() !== knewAllFonts) reader.readAgain(index)
  }
  if (!reader.isReadable) throw new Error('The presentation has no slides that can be read.')
  const slides = reader.parts.map((_, index) => reader.read(index))
  return reader.toPayload({ masters: [...reader.masters], slides })
}
