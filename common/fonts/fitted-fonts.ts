import { clamp } from 'es-toolkit'
import { cssFont } from '../measuring-context.ts'
import { digitWidth } from './digit-widths.ts'
import {
  type FontFigures,
  findFont,
  fontKey,
  genericFamilies,
  relatedFonts,
  successorOf,
} from './font-table.ts'
import { hasFont } from './has-font.ts'
import { quoteFontName } from './quote-font-name.ts'
import { scriptFontFaces } from './script-fonts.ts'
import { findScriptLetters, scriptLetterFaces } from './script-letters.ts'
import { spaceWidth } from './space-widths.ts'
import {
  findRelative,
  findStandIn,
  isLoaded,
  localSource,
  measureSample,
  pageFonts,
  type StandIn,
  shareOfDigits,
  shareOfSpaces,
  trialSize,
  usualSources,
} from './stand-ins.ts'

/*
 * Most documents are written in fonts that phones lack, and in others their lines and pages break elsewhere. So where
 * such a font is missing, another takes its name, scaled to be as wide, in lines that are as high.
 */

const cuts = [
  { weight: 'normal', style: 'normal' },
  { weight: 'bold', style: 'normal' },
  { weight: 'normal', style: 'italic' },
  { weight: 'bold', style: 'italic' },
] as const

/** A font that is this much wider or narrower than the one it is called is another one. */
const tolerance = 0.02

/** A page shows many documents, one after the other. */
const mostFitted = 400
const mostUnknown = 1000

let ready: Promise<void> | undefined
let isReady = false
/** by names in lower case, the CSS families in which the device draws what a stand-in has no letters for */
const fitted = new Map<string, string>()
/** the same of fonts that nothing is known of */
const unknown = new Set<string>()
/** of all fonts that are fitted: a document within the page has to be given them */
export const fittedFaces: FontFace[] = []
/** the same as style sheets, by names in lower case: pictures know nothing of the fonts around them */
export const fittedRules = new Map<string, string>()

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
  // The engines' own.
  fitFont('Arial')
}

/** Looks for the fonts that mostly stand in for others: best before there is a file. */
export function meetStandIns(): void {
  if (!isReady) return
  for (const kind of ['sans', 'serif'] as const) for (const at of cuts.keys()) findStandIn(kind, at)
}

/** Whether that has been awaited: until then, fonts seem to be missing that others will stand in for. */
export const areFontsFitted = (): boolean => isReady

/**
 * Whether text is drawn under this name as its author saw it: in the font itself, or in another that has its name from
 * here on. False for a font that nothing is known of. To be asked before the first such text is measured.
 */
export function fitFont(name: string): boolean {
  if (!isReady) return false
  const key = name.toLowerCase()
  if (fitted.has(key)) return true
  if (unknown.has(key) || fitted.size >= mostFitted) return false
  if (findFaces(name)) {
    fitted.set(key, genericFamilies[findFont(name)?.kind ?? 'sans'])
    return true
  }
  if (unknown.size >= mostUnknown) unknown.clear()
  unknown.add(key)
  return false
}

/** More fonts are known by now. */
export function forgetUnknown(): void {
  unknown.clear()
}

/** To follow a fitted font's name in a style: other scripts would be drawn in the browser's usual font, with serifs. */
export function familyAfter(name: string): string | undefined {
  return fitted.get(name.toLowerCase())
}

/**
 * Has text under a name that nobody else has drawn in these faces, and what they lack as text in `like` would be. Gives
 * what takes them back.
 */
export function addFaces(name: string, faces: readonly FontFace[], like: string): () => void {
  const key = name.toLowerCase()
  for (const face of faces) pageFonts()?.add(face)
  fittedFaces.push(...faces)
  // What is copied keeps the font's own name, which programs know.
  fitted.set(key, `${quoteFontName(like)},${genericFamilies[findFont(like)?.kind ?? 'sans']}`)
  return () => {
    for (const face of faces) pageFonts()?.delete(face)
    fittedFaces.splice(0, fittedFaces.length, ...fittedFaces.filter(face => !faces.includes(face)))
    fitted.delete(key)
    // Documents within the page, which measure text, have them too: whoever made these makes new ones.
    pageFonts()?.dispatchEvent(new Event('loadingdone'))
  }
}

function findFaces(name: string): boolean {
  const figures = findFont(name)
  const letters = findScriptLetters(name)
  const scriptFaces = figures || letters ? undefined : scriptFontFaces(name)
  if (!figures && !letters && !scriptFaces) return false
  const isThere = hasFont(name, trialSize)
  if (isThere && !(figures && isOther(name, figures))) return true
  const usualFaces = figures ? fitFaces(name, figures) : findScriptFaces(scriptFaces)
  const faces = letters ? scriptLetterFaces(name, letters, usualFaces) : usualFaces
  for (const face of faces) pageFonts()?.add(face)
  fittedFaces.push(...faces)
  return isThere || faces.length > 0
}

/** None where the device lacks the letters themselves. */
const findScriptFaces = (faces: FontFace[] = []): FontFace[] =>
  faces.length > 0 && isLoaded(faces.at(-1)!) ? faces.filter(isLoaded) : []

/** Devices have their own fonts answer to names of usual ones, which may be much wider. */
function isOther(name: string, { widths }: FontFigures): boolean {
  const width = measureSample(cssFont(trialSize, name))
  if (Math.abs(width / widths[0]! - 1) < tolerance) return false
  const successor = successorOf(name)
  if (successor && measureSample(cssFont(trialSize, successor)) === width) return true
  return ['sans-serif', 'serif', 'monospace'].some(
    own => measureSample(`${trialSize}px ${own}`) === width,
  )
}

/** of a font's size, in 1/1000; in a line of a dozen spaces nobody sees less */
const leastError = 15

function fitFaces(name: string, font: FontFigures): FontFace[] {
  const { kind } = font
  // No other font has them in these places.
  if (kind === 'signs') return []
  let rules = ''
  const related = relatedFonts(name)
  // That of a condensed cut is unknown.
  const family = related.length > 0 ? fontKey(name) : ''
  // Looking for a font takes time. One that lacks its normal cut isn't there.
  const hasRelative = findRelative(related, 0) !== undefined
  const faces = cuts.flatMap((cut, at) => {
    const nearest = at | font.cut
    const standIn = (hasRelative && findRelative(related, nearest)) || findStandIn(kind, nearest)
    if (!standIn) return []
    const source = localSource(standIn.source)
    return scalesOf(family, at, font, standIn).flatMap(({ scale, range }) => {
      const share = (length: number) => `${length / 10 / scale}%`
      const look = {
        ...cut,
        sizeAdjust: `${100 * scale}%`,
        ascentOverride: share(font.ascent),
        descentOverride: share(font.descent),
        lineGapOverride: share(font.gap),
        ...(range && { unicodeRange: range }),
      }
      const face = new FontFace(name, source, look)
      if (!isLoaded(face)) return []
      const rest = range ? `;unicode-range:${range}` : ''
      rules += `@font-face{font-family:${quoteFontName(name)};src:${source};font-weight:${look.weight};font-style:${look.style};size-adjust:${look.sizeAdjust};ascent-override:${look.ascentOverride};descent-override:${look.descentOverride};line-gap-override:${look.lineGapOverride}${rest}}`
      return [face]
    })
  })
  if (rules) fittedRules.set(name.toLowerCase(), rules)
  return faces
}

/** Digits that are more out of proportion stand out among the letters, most of all where they are taller than capitals. */
const mostTaller = 1.04
const mostLower = 1.1
const spaces = 'U+20, U+A0'
/** With #, $, %, ¢, £, ¥ and €, as `$3,750` and 62% look uneven in two sizes. */
const digits = 'U+23-25, U+30-39, U+A2-A5, U+20AC'
const allButSpaces = 'U+0-1F, U+21-9F, U+A1-10FFFF'
const allButDigits = 'U+0-22, U+26-2F, U+3A-A1, U+A6-20AB, U+20AD-10FFFF'
const allButBoth = 'U+0-1F, U+21-22, U+26-2F, U+3A-9F, U+A1, U+A6-20AB, U+20AD-10FFFF'

/**
 * How large a stand-in is drawn. People line words up with spaces, and cells are as wide as their numbers: where these
 * would be wider or narrower than in the font itself, they have a size of their own, and letters make up for it.
 */
function scalesOf(
  family: string,
  cut: number,
  { widths }: FontFigures,
  standIn: StandIn,
): readonly { readonly scale: number; readonly range?: string }[] {
  const scale = widths[cut]! / standIn.width
  const differs = (own: number | undefined, drawn: number): own is number =>
    own !== undefined && Math.abs(own - scale * drawn) >= leastError
  const space = spaceWidth(family, cut)
  const digit = digitWidth(family, cut)
  const hasSpaces = differs(space, standIn.space)
  const hasDigits = differs(digit, standIn.digit)
  if (!hasSpaces && !hasDigits) return [{ scale }]
  let letters = widths[cut]!
  let lettersOfStandIn = standIn.width
  const scales: { scale: number; range: string }[] = []
  if (hasSpaces) {
    scales.push({ scale: space / standIn.space, range: spaces })
    letters -= shareOfSpaces * space
    lettersOfStandIn -= shareOfSpaces * standIn.space
  }
  if (hasDigits) {
    const wanted = digit / standIn.digit
    const drawn = clamp(wanted, scale / mostLower, scale * mostTaller)
    scales.push({ scale: drawn, range: digits })
    letters -= shareOfDigits * drawn * standIn.digit
    lettersOfStandIn -= shareOfDigits * standIn.digit
  }
  const rest = hasSpaces && hasDigits ? allButBoth : hasSpaces ? allButSpaces : allButDigits
  // Chromium counts some spaces twice if it asks the face for them before the others, and it begins with the last one.
  return [...scales, { scale: letters / lettersOfStandIn, range: rest }]
}
