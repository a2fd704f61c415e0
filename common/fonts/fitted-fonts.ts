import { cssFont } from '../measuring-context.ts'
import { isLoaded, measureSample, pageFonts, type StandIn, trialSize } from './device-fonts.ts'
import { type FittedFace, toFontFace, toFontRule } from './fitted-face.ts'
import { type FontFigures, genericFamilies, hasHalfWidths } from './font-figures.ts'
import { boldCut } from './font-names.ts'
import { findFont, relatedFonts, successorOf } from './font-table.ts'
import { hasFont } from './has-font.ts'
import { scalesOf } from './letter-scales.ts'
import { quoteFontName } from './quote-font-name.ts'
import { findRelative, findStandIn, usualSources } from './stand-ins.ts'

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
/** names in lower case of fonts that nothing is known of */
const unknown = new Set<string>()
/** of all fonts that are fitted: a document within the page has to be given them */
export const fittedFaces: FontFace[] = []
/** rules of style sheets for fitted fonts, by names in lower case: pictures know nothing of the fonts around them */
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
  // The engines draw in it whatever names no font.
  fitFont('Arial')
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
    removeFaces(faces)
    fitted.delete(key)
    askForNewFrames()
  }
}

function removeFaces(faces: readonly FontFace[]): void {
  for (const face of faces) pageFonts()?.delete(face)
  fittedFaces.splice(0, fittedFaces.length, ...fittedFaces.filter(face => !faces.includes(face)))
}

/** Documents within the page, which measure text, have the same fonts: whoever made these makes new ones. */
function askForNewFrames(): void {
  pageFonts()?.dispatchEvent(new Event('loadingdone'))
}

function findFaces(name: string): boolean {
  const figures = findFont(name)
  if (!figures) return false
  const isThere = hasFont(name, trialSize)
  if (isThere && !isOther(name, figures)) return true
  const found = figures.other ? facesWithOtherLetters(name, figures) : facesOf(name, figures)
  const faces = found
    .map(face => ({ face: toFontFace(name, figures, face), rule: toFontRule(name, figures, face) }))
    .filter(({ face }) => isLoaded(face))
  for (const { face } of faces) pageFonts()?.add(face)
  fittedFaces.push(...faces.map(({ face }) => face))
  if (figures.other)
    fontsOfOthers.set(
      name,
      faces.map(({ face }) => face),
    )
  if (faces.length > 0) {
    fittedRules.set(name.toLowerCase(), faces.map(({ rule }) => rule).join(''))
  }
  return isThere || faces.length > 0
}

/** The faces of fonts that are made for other letters than Latin ones, by their names */
const fontsOfOthers = new Map<string, readonly FontFace[]>()

type FindLetters = typeof import('./other-letters.ts').findOtherLetters

/** Undefined until there is a text with other letters than Latin ones. */
let findOtherLetters: FindLetters | undefined

/** From here on, letters of other scripts are fitted as well. */
export function useOtherLetters(find: FindLetters): void {
  if (findOtherLetters) return
  findOtherLetters = find
  const known = [...fontsOfOthers]
  for (const [name, faces] of known) {
    removeFaces(faces)
    findFaces(name)
  }
  if (known.length > 0) askForNewFrames()
}

/** Browsers thicken and slant the normal letters, but only where no script has others. */
function facesWithOtherLetters(name: string, font: FontFigures): readonly FittedFace[] {
  const find = (weight: 'normal' | 'bold') => findOtherLetters?.(name, font, weight)
  const hasOwnLatin = isOwnLatinNearer(font, find('normal')?.latin)
  return (['bold', 'normal'] as const).flatMap(weight => {
    const isBold = weight === 'bold' || (font.cut & boldCut) > 0
    const strong = isBold ? find('bold') : undefined
    const lacksBold = isBold && findOtherLetters && !strong
    if (lacksBold && weight === 'bold') return []
    const letters = strong ?? find('normal')
    const cut = isBold && !lacksBold ? boldCut : 0
    const latin = latinFaces(font, cut, hasOwnLatin ? letters?.latin : undefined)
    const marked = letters?.marked ? [letters.marked] : []
    const faces = [...marked, ...latin, ...(letters?.faces ?? [])]
    return faces.map(face => ({ ...face, weight, style: 'normal' }))
  })
}

/** East Asian fonts have quotes and dashes as wide as a sign. */
const latinPoints = 'U+2010-2027'

/** The usual font for its Latin letters */
function findLatin(font: FontFigures, cut: number): StandIn | undefined {
  const kind = hasHalfWidths(font) ? 'mono' : font.kind
  return kind === 'signs' ? undefined : findStandIn(kind, cut)
}

/**
 * Whether Latin letters of the font that has its other ones are more like its own than those of usual fonts. Normal ones
 * decide for bold ones, too: words of both weights stand side by side.
 */
function isOwnLatinNearer(font: FontFigures, own: StandIn | undefined): boolean {
  const usual = findLatin(font, 0)
  if (!own || !usual || hasHalfWidths(font)) return false
  const unlike = ({ width }: StandIn) => Math.abs(Math.log(font.widths[0]! / width))
  return unlike(own) < unlike(usual)
}

/** `own` are those of the font that has its other letters, where they are to be taken. */
function latinFaces(
  font: FontFigures,
  cut: number,
  own: StandIn | undefined,
): readonly Omit<FittedFace, 'weight' | 'style'>[] {
  const usual = findLatin(font, cut)
  if (!usual) return []
  const facesIn = (standIn: StandIn) =>
    scalesOf(font, cut, standIn).map(scale => ({ ...scale, source: standIn.source }))
  if (!own) return facesIn(usual)
  const scale = font.widths[cut]! / usual.width
  const points = { source: usual.source, scale, range: latinPoints }
  return [...facesIn(own), points]
}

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

function facesOf(name: string, font: FontFigures): readonly FittedFace[] {
  const { kind } = font
  // No other font has the same signs in the same places.
  if (kind === 'signs') return []
  const related = relatedFonts(name)
  // Looking for a font takes time. One that lacks its normal cut isn't there.
  const hasRelative = findRelative(related, 0) !== undefined
  const found = cuts.map((_, at) => {
    const nearest = at | font.cut
    return (hasRelative && findRelative(related, nearest)) || findStandIn(kind, nearest)
  })
  const [normal] = found
  const mostBold = normal ? (mostLarger * font.widths[0]!) / normal.width : Number.POSITIVE_INFINITY
  return cuts.flatMap((cut, at) => {
    const standIn = found[at]
    if (!standIn) return []
    const widths = font.widths.map(width => Math.min(width, mostBold * standIn.width))
    const scales = scalesOf({ ...font, widths }, at, standIn)
    return scales.map(scale => ({ ...cut, ...scale, source: standIn.source }))
  })
}

/**
 * Times as large as normal letters, which others of the font are drawn at the most. Bold ones of Georgia and Verdana are much
 * wider than those of their stand-ins: as wide, they would look a size larger than the words beside them.
 */
const mostLarger = 1.05
