import { isEqual } from 'es-toolkit'

interface Section {
  readonly block: number
  readonly end?: number
}

/**
 * The index of the first section that is new, is gone, or says something else than before; infinity if there is none. Which
 * blocks a section has doesn't matter.
 */
export function findChangedSection(
  before: readonly Section[],
  sections: readonly Section[],
): number {
  if (before === sections) return Number.POSITIVE_INFINITY
  const count = Math.max(before.length, sections.length)
  for (let index = 0; index < count; index++) {
    const [old, section] = [before[index], sections[index]]
    if (!old || !section) return index
    if (!isEqual({ ...old, block: 0, end: 0 }, { ...section, block: 0, end: 0 })) return index
  }
  return Number.POSITIVE_INFINITY
}
