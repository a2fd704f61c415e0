/** A named part of a presentation, as its settings keep it. */
export interface SlideSection {
  readonly id: string
  /** the slide that it starts with; an empty section has none */
  readonly slideId?: string | null
  readonly title?: string
}

export interface SectionEntry extends SlideSection {
  readonly slideId: string | null
  /** the index of its first slide; of an empty section the one that it stands before */
  readonly indexStarted: number
  /** how many slides it has */
  readonly contentLength: number
}

/**
 * Where the sections lie. What is stored may not fit the slides: a section that names a missing slide, or one at which
 * another section starts, is empty, and some section always starts at the first slide.
 */
export function arrangeSections(
  slideIds: readonly string[],
  records: readonly SlideSection[],
): SectionEntry[] {
  const starts = findStarts(slideIds, records)
  const startIndexes = new Set(starts.values())
  const entries: SectionEntry[] = []
  const addEmpty = (from: number, to: number, indexStarted: number) => {
    for (const [i, record] of records.slice(from, to).entries()) {
      if (startIndexes.has(from + i)) continue
      entries.push({ ...record, slideId: null, indexStarted, contentLength: 0 })
    }
  }

  const firstSlides = slideIds.flatMap((id, index) => (starts.has(id) ? [index] : []))
  // The records before this index have their entries.
  let placed = 0
  for (const [i, indexStarted] of firstSlides.entries()) {
    const slideId = slideIds[indexStarted]!
    const recordIndex = starts.get(slideId)!
    addEmpty(placed, recordIndex, indexStarted)
    placed = Math.max(placed, recordIndex)
    const end = firstSlides[i + 1] ?? slideIds.length
    const contentLength = end - indexStarted
    entries.push({ ...records[recordIndex]!, slideId, indexStarted, contentLength })
  }
  addEmpty(placed, records.length, slideIds.length)
  return entries
}

/** The index of the section that starts at each slide. */
function findStarts(
  slideIds: readonly string[],
  records: readonly SlideSection[],
): ReadonlyMap<string, number> {
  const starts = new Map<string, number>()
  const [firstSlide] = slideIds
  if (firstSlide === undefined || records.length === 0) return starts

  const known = new Set(slideIds)
  const isFirstTaken = records.some(({ slideId }) => slideId === firstSlide)
  for (const [index, record] of records.entries()) {
    const slideId = index === 0 && !isFirstTaken ? firstSlide : record.slideId
    if (slideId && known.has(slideId) && !starts.has(slideId)) starts.set(slideId, index)
  }
  return starts
}
