import { splitSections } from '#common/number-format/split-sections.ts'

const plainNumbers = 'General'

/** The number format with nothing in its section for zero. Other numbers, dates and texts look as before. */
export function hideZero(code: string): string {
  const sections = readSections(code)
  const hasText = sections.length === 4 || sections.at(-1)!.includes('@')
  const text = hasText ? sections.pop() : '@'
  const [positive = plainNumbers, negative = addMinus(positive)] = sections
  return `${positive};${negative};;${text}`
}

/** Plain numbers for a code that can't be read, and for one whose conditions share numbers out in a way of their own. */
function readSections(code: string): string[] {
  try {
    return splitSections(/^$|\[[<=>]/.test(code) ? plainNumbers : code)
  } catch {
    return [plainNumbers]
  }
}

/** The minus stands behind colours and languages in brackets. */
function addMinus(section: string): string {
  return section.replace(/^(?:\[[^\]]*\])*/, '$&-')
}
