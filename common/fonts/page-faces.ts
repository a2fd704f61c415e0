import { pageFonts } from './device-fonts.ts'

const faces: FontFace[] = []

/** All that this page or worker was given here. A document within the page has to be given them, too. */
export const fittedFaces: readonly FontFace[] = faces

export function addToPage(added: readonly FontFace[]): void {
  for (const face of added) pageFonts()?.add(face)
  faces.push(...added)
}

export function removeFromPage(removed: readonly FontFace[]): void {
  for (const face of removed) pageFonts()?.delete(face)
  const gone = new Set(removed)
  faces.splice(0, faces.length, ...faces.filter(face => !gone.has(face)))
}

/**
 * To be called when fonts that texts may have been measured in are gone. The frames in which text is measured have the page's
 * fonts; their owners listen for this event, and make new ones.
 */
export function askForNewFrames(): void {
  pageFonts()?.dispatchEvent(new Event('loadingdone'))
}
