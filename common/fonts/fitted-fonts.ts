import { isLoaded, pageFonts } from './device-fonts.ts'
import { cuts, facesOf, facesWithOtherLetters, type OtherLetterFinder } from './find-faces.ts'
import { toFontFace, toFontRule } from './fitted-face.ts'
import { genericFamilies } from './font-figures.ts'
import { boldCut } from './font-names.ts'
import { addFontRule, forgetFontRules } from './font-rules.ts'
import { findFont, meetFont } from './font-table.ts'
import { hasFont } from './has-font.ts'
import { isAnotherFont } from './is-another-font.ts'
import { addToPage, askForNewFrames, fittedFaces, removeFromPage } from './page-faces.ts'
import { quoteFontName } from './quote-font-name.ts'
import { findStandIn, usualSources } from './stand-ins.ts'

/*
 * Most documents are written in fonts that phones lack, and in others their lines and pages break elsewhere. So where
 * such a font is missing, another takes its name, scaled to be as wide, in lines that are as high.
 */

/** No document needs as many beside those that earlier ones have left. */
const mostFitted = 400
/** Closed documents leave their fonts, which the next ones mostly share. Where there are more by then, all go. */
const mostLeft = 200
/** Files may name ever new ones. Beyond this, all are looked for anew. */
const mostUnknown = 1000

/** The engines draw in it whatever names no font. */
const usualFont = 'Arial'

let ready: Promise<void> | undefined
let isReady = false
/** by names in lower case, the CSS families in which the device draws what a stand-in has no letters for */
const fitted = new Map<string, string>()
/** names in lower case of fonts that nothing is known of */
const unknown = new Set<string>()

/**
 * To be awaited before text is measured. Holds for the page or the worker that calls it: the first font that is looked
 * for by its full name takes some time, and all others are there at once.
 */
export function provideFittedFonts(): Promise<void> {
  ready ??= findFirst()
  return ready
}

async function findFirst(): Promise<void> {
  if (!pageFonts()) return
  await new FontFace('First', usualSources).load().catch(() => {})
  isReady = true
  fitFont(usualFont)
}

/** Looks for the fonts that mostly stand in for others, one a step: best before there is a file. */
export function* meetStandIns(): Generator<void, void> {
  if (!isReady) return
  for (const kind of ['sans', 'serif'] as const) {
    for (const at of cuts.keys()) {
      findStandIn(kind, at)
      yield
    }
  }
}

/** Whether `provideFittedFonts` has ended: until then, fonts seem to be missing that others will stand in for. */
export const areFontsFitted = (): boolean => isReady

/**
 * Whether text is drawn under this name as its author saw it: in the font itself, or in another that has its name from
 * here on. False for a font that nothing is known of, and for any further one once there are `mostFitted`. To be asked before
 * the first such text is measured.
 */
export function fitFont(name: string): boolean {
  if (!isReady) return false
  const key = name.toLowerCase()
  if (fitted.has(key)) {
    meetFont(name)
    return true
  }
  if (unknown.has(key) || fitted.size >= mostFitted) return false
  if (fitFaces(name)) {
    fitted.set(key, genericFamilies[findFont(name)?.kind ?? 'sans'])
    return true
  }
  if (unknown.size >= mostUnknown) unknown.clear()
  unknown.add(key)
  return false
}

/** In lower case, of all fonts that texts were drawn or measured in so far, but for those that nothing is known of. */
export const fittedNames = (): Iterable<string> => fitted.keys()

/** To be called when there are figures of more fonts: what was unknown is looked for anew. */
export function forgetUnknown(): void {
  unknown.clear()
}

/** To be called between two files, while no text is shown or read. */
export function leaveRoomForFonts(): void {
  if (fitted.size <= mostLeft) return
  removeFromPage(fittedFaces)
  fitted.clear()
  forgetFontRules()
  facesForOtherScripts.clear()
  fitFont(usualFont)
  askForNewFrames()
}

/** To follow a fitted font's name in a style: other scripts would be drawn in the browser's usual font, with serifs. */
export function familyAfter(name: string): string | undefined {
  return fitted.get(name.toLowerCase())
}

/**
 * From here on, text in the font `name`, which no other font is called, is drawn in these faces. Characters that they lack
 * look as in the font `like`. Gives a function that removes the faces.
 */
export function addFaces(name: string, faces: readonly FontFace[], like: string): () => void {
  const key = name.toLowerCase()
  addToPage(faces)
  // Styles name `like` behind `name`: where text is pasted, no program knows the latter.
  fitted.set(key, `${quoteFontName(like)},${genericFamilies[findFont(like)?.kind ?? 'sans']}`)
  return () => {
    removeFromPage(faces)
    fitted.delete(key)
    askForNewFrames()
  }
}

function fitFaces(name: string): boolean {
  const figures = findFont(name)
  if (!figures) return false
  const isThere = hasFont(name)
  if (isThere && !isAnotherFont(name, figures)) return true
  const isStrong = (figures.cut & boldCut) > 0
  const found = figures.other
    ? facesWithOtherLetters(name, figures, otherLetters?.findOtherLetters)
    : [
        // Browsers ask the first ones last: some stand-ins have such letters themselves.
        ...((isStrong && otherLetters?.findStrongLetters(figures)) || []),
        ...facesOf(name, figures),
      ]
  const faces: FontFace[] = []
  let rules = ''
  for (const one of found) {
    const face = toFontFace(name, figures, one)
    if (!isLoaded(face)) continue
    faces.push(face)
    rules += toFontRule(name, figures, one)
  }
  addToPage(faces)
  if (figures.other || isStrong) facesForOtherScripts.set(name, faces)
  if (rules) addFontRule(name, rules)
  return isThere || faces.length > 0
}

/** By the names of fonts that are drawn in other faces as well once there are letters of other scripts */
const facesForOtherScripts = new Map<string, readonly FontFace[]>()

/** Undefined until there is a text with other letters than Latin ones. */
let otherLetters: OtherLetterFinder | undefined

/** From here on, letters of other scripts are fitted as well. */
export function useOtherLetters(finder: OtherLetterFinder): void {
  if (otherLetters) return
  otherLetters = finder
  const known = [...facesForOtherScripts]
  for (const [name, faces] of known) {
    removeFromPage(faces)
    fitFaces(name)
  }
  if (known.length > 0) askForNewFrames()
}
