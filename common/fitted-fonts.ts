import { hasFont } from './has-font.ts'
import { cssFont, measuringContext } from './measuring-context.ts'

/*
 * Most documents are written in fonts that phones lack, and in a wider one their lines and pages break
 * elsewhere. So where such a font is missing, another takes its name, scaled to be as wide.
 */

interface Cut {
  readonly weight: 'normal' | 'bold'
  readonly style: 'normal' | 'italic'
}

const cuts: readonly Cut[] = [
  { weight: 'normal', style: 'normal' },
  { weight: 'bold', style: 'normal' },
  { weight: 'normal', style: 'italic' },
  { weight: 'bold', style: 'italic' },
]

/** Full names of fonts that devices have, each as its maker writes it, in the order of `cuts`. */
const sans = [
  ['Arial', 'ArialMT', 'Liberation Sans', 'Roboto', 'Roboto-Regular'],
  ['Arial Bold', 'Arial-BoldMT', 'Liberation Sans Bold', 'Roboto Bold', 'Roboto-Bold'],
  ['Arial Italic', 'Arial-ItalicMT', 'Liberation Sans Italic', 'Roboto Italic', 'Roboto-Italic'],
  [
    'Arial Bold Italic',
    'Arial-BoldItalicMT',
    'Liberation Sans Bold Italic',
    'Roboto Bold Italic',
    'Roboto-BoldItalic',
  ],
]
const serif = [
  ['Times New Roman', 'TimesNewRomanPSMT', 'Liberation Serif', 'Noto Serif', 'NotoSerif'],
  ['Times New Roman Bold', 'TimesNewRomanPS-BoldMT', 'Liberation Serif Bold', 'Noto Serif Bold'],
  [
    'Times New Roman Italic',
    'TimesNewRomanPS-ItalicMT',
    'Liberation Serif Italic',
    'Noto Serif Italic',
  ],
  [
    'Times New Roman Bold Italic',
    'TimesNewRomanPS-BoldItalicMT',
    'Liberation Serif Bold Italic',
    'Noto Serif Bold Italic',
  ],
]

const sample = 'the quick brown fox jumps over the lazy dog, The Quick Brown Fox 0123456789'

/** px. No text has it: workers keep to the font that they first found for a name and size. */
const trialSize = 997

export interface FontFit {
  readonly name: string
  readonly standIns: readonly (readonly string[])[]
  /** how wide `sample` is in each cut, in 1/1000 of the font size for a letter */
  readonly widths: readonly number[]
}

const fits: readonly FontFit[] = [
  { name: 'Calibri', standIns: sans, widths: [429, 438, 426, 436] },
  { name: 'Cambria', standIns: serif, widths: [427, 467, 417, 461] },
]

let provided: Promise<void> | undefined

/** To be awaited before text is measured. Holds for the page or the worker that calls it. */
export function provideFittedFonts(): Promise<void> {
  provided ??= Promise.all(fits.map(fitFont)).then(() => {})
  return provided
}

export async function fitFont({ name, standIns, widths }: FontFit): Promise<void> {
  const fonts = pageFonts()
  const context = measuringContext()
  if (!fonts || !context || hasFont(name, trialSize)) return
  const fitCut = async (cut: Cut, at: number): Promise<void> => {
    const sources = standIns[at]!.map(standIn => `local("${standIn}")`).join()
    const unfitted = await new FontFace(name, sources, cut).load()
    fonts.add(unfitted)
    context.font = `${cut.style} ${cut.weight} ${cssFont(trialSize, name)}`
    const width = (1000 * context.measureText(sample).width) / (trialSize * sample.length)
    fonts.delete(unfitted)
    const fitted = { ...cut, sizeAdjust: `${(100 * widths[at]!) / width}%` }
    fonts.add(await new FontFace(name, sources, fitted).load())
  }
  // A device without any of them draws the text as it does other missing fonts.
  await Promise.allSettled(cuts.map(fitCut))
}

function pageFonts(): FontFaceSet | undefined {
  if (typeof FontFace === 'undefined') return undefined
  // Workers have their own.
  return (globalThis as { fonts?: FontFaceSet }).fonts ?? globalThis.document?.fonts
}
