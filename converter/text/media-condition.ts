import { readCssLength } from './css-length.ts'

/** 1/20 pt of the window that pages are mostly made for, 1280 px */
const windowWidth = 19_200

/** Whether the rules in a block of a style sheet hold on a usual screen, by what stands before its brace. */
export function holdsOnScreen(start: string): boolean {
  const [, media] = /@media\b(.*)$/is.exec(start) ?? []
  return media === undefined || isForScreen(media)
}

/** The same for the `media` of a whole style sheet */
export const isForScreen = (media: string): boolean =>
  media.toLowerCase().replace(/\s+/g, ' ').split(',').some(isMet)

const isMet = (condition: string): boolean => condition.trim().split(' and ').every(isPartMet)

/** What isn't known, such as a dark screen, isn't there. */
function isPartMet(part: string): boolean {
  if (/^(?:(?:only )?(?:all|screen)|not print)?$/.test(part)) return true
  const [, end, length] = /^\( ?(min|max)-width ?:([^)]*)\)$/.exec(part) ?? []
  const width = readCssLength(length)
  if (width === undefined) return false
  return end === 'min' ? width <= windowWidth : width >= windowWidth
}
