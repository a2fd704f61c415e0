/*
 * Turns the streams of an old deck into a package built around its presentation part. The stored
 * file is read first, then the document in it, whose slides get the part names that the links, the
 * slide parts and the slide list share. One `deck` object carries the package, media, parents and
 * budget to the masters and to each slide. Slides are handed over as callbacks, while the
 * presentation itself is added directly at the end.
 */
import { Media } from '../art/media.ts'
import { BuiltPackage } from '../container/built-package.ts'
import { presentationPart } from '../container/main-part.ts'
import type { OfficePackage } from '../container/office-package.ts'
import type { ReadingBudget } from '../container/reading-budget.ts'
import type { StreamFile } from '../container/stream-file.ts'
import { makeElement } from '../xml/make-element.ts'
import { DeckDocument } from './deck-document.ts'
import { DeckFile } from './deck-file.ts'
import { emuOf } from './deck-lengths.ts'
import { DeckLinks } from './deck-links.ts'
import type { DeckSource } from './page-source.ts'
import { MasterPages } from './pages/master-pages.ts'
import { writeSlide } from './pages/slide-pages.ts'
import { deckFolder } from './saved-parts.ts'
import { ParentShapes } from './shapes/parent-shapes.ts'

/** A slide takes as long as so many elements, however empty it is. */
const elementsOfSlide = 10

/** Brings a PowerPoint file of 1997 to 2003 into the parts of a modern one. Throws for other files. */
export function openPpt(streams: StreamFile, budget: ReadingBudget): OfficePackage {
  const stored = new DeckFile(deckFolder(streams))
  const document = new DeckDocument(stored)
  const file = new BuiltPackage(presentationPart, budget)
  const slides = document.slides.map((entry, index) => ({
    entry,
    part: `ppt/slides/slide${index + 1}.xml`,
  }))
  // Charged before any slide is set up, by count alone: 300 slides cost 3000 elements.
  budget.addElements(slides.length * elementsOfSlide)
  // Keyed by the id a slide has in the document, not by its position.
  const slideParts = new Map(slides.map(({ entry, part }) => [entry.id, part]))
  const deck: DeckSource = {
    stored,
    document,
    file,
    media: new Media(file),
    links: new DeckLinks(file, document.records, slideParts),
    parents: new ParentShapes(),
    budget,
  }
  // Needs the finished `deck`, as the constructor reads the masters at once and adds their shapes
  // to `deck.parents`.
  const masters = new MasterPages(deck)
  const list = slides.map(({ entry, part }) => {
    file.addLater(part, () => writeSlide(entry, part, deck, masters))
    const id = file.relate(presentationPart, { type: 'slide', target: part, external: false })
    return makeElement('p:sldId', { 'r:id': id })
  })
  file.add(
    presentationPart,
    makeElement('p:presentation', { firstSlideNum: document.firstNumber }, [
      makeElement('p:sldIdLst', {}, list),
      makeElement('p:sldSz', { cx: emuOf(document.width), cy: emuOf(document.height) }),
      // Texts that say nothing of their indents have none.
      makeElement('p:defaultTextStyle'),
    ]),
  )
  return file
}
