import { localSource, measureFirst, usualBoldSources, usualSources } from './stand-ins.ts'

/*
 * In the fonts of India and its neighbours letters are as large as their makers liked, in some half as large again as in
 * others. So the device's own letters of such a script are scaled to be as wide as in the font that is missing.
 */

interface Script {
  /** its code points, with the joiners and stops that stand among them */
  readonly range: string
  readonly sample: string
  /** of a letter in `sample`, in 1/1000 of the size of Noto Sans, to which `letterFonts` compares all others */
  readonly width: number
  /** names of fonts for programs, each with a bold one, that other devices than Noto's have */
  readonly others: readonly (readonly [normal: string, bold: string])[]
}

const nirmala = ['Nirmala UI', 'Nirmala UI Bold'] as const
const leelawadee = ['Leelawadee UI', 'Leelawadee UI Bold'] as const
const kohinoor = (name: string) => [`Kohinoor${name}-Regular`, `Kohinoor${name}-Semibold`] as const
const sangam = (name: string) => [`${name}SangamMN`, `${name}SangamMN-Bold`] as const

/** by the names that Noto has for them */
const scripts = {
  Bengali: {
    range: 'U+964-965, U+980-9FF',
    sample: 'আমাদেরদেশেরমানুষভালোকাজকরে১২৩',
    width: 556,
    others: [kohinoor('Bangla'), nirmala],
  },
  Devanagari: {
    range: 'U+900-97F, U+A8E0-A8FF',
    sample: 'हमारेदेशकेलोगअच्छाकामकरतेहैं१२३',
    width: 417,
    others: [kohinoor('Devanagari'), nirmala],
  },
  Gujarati: {
    range: 'U+964-965, U+A80-AFF',
    sample: 'આપણાદેશનાલોકોસારુંકામકરેછે',
    width: 430,
    others: [kohinoor('Gujarati'), nirmala],
  },
  Kannada: {
    range: 'U+964-965, U+C80-CFF',
    sample: 'ನಮ್ಮದೇಶದಜನರುಚೆನ್ನಾಗಿಕೆಲಸಮಾಡುತ್ತಾರೆ',
    width: 484,
    others: [sangam('Kannada'), nirmala],
  },
  Khmer: {
    range: 'U+1780-17FF, U+19E0-19FF',
    sample: 'ប្រជាជនរបស់យើងធ្វើការល្អ១២៣',
    width: 450,
    others: [sangam('Khmer'), leelawadee],
  },
  Malayalam: {
    range: 'U+964-965, U+D00-D7F',
    sample: 'നമ്മുടെനാട്ടിലെആളുകൾനന്നായിജോലിചെയ്യുന്നു',
    width: 584,
    others: [sangam('Malayalam'), nirmala],
  },
  Tamil: {
    range: 'U+964-965, U+B80-BFF',
    sample: 'நமதுநாட்டுமக்கள்நன்றாகவேலைசெய்கிறார்கள்',
    width: 649,
    others: [sangam('Tamil'), nirmala],
  },
  Telugu: {
    range: 'U+964-965, U+C00-C7F',
    sample: 'మనదేశప్రజలుబాగాపనిచేస్తారు',
    width: 447,
    others: [kohinoor('Telugu'), nirmala],
  },
  Thai: {
    range: 'U+E00-E7F',
    sample: 'ประชาชนของเราทำงานได้ดีมาก',
    width: 466,
    others: [['Thonburi', 'Thonburi-Bold'], leelawadee],
  },
} satisfies Record<string, Script>

export interface ScriptLetters {
  readonly script: keyof typeof scripts
  /** how wide its letters are in terms of those of Noto Sans */
  readonly width: number
  /** the same of Latin letters, in terms of Arial's */
  readonly latin: number
}

/**
 * By the names of their fonts: script, `width` and, where it isn't 1, `latin`. The Khmer ones are measured, and
 * `font-table.ts` has their Latin letters. Nobody publishes figures for the others: theirs are estimated by where the
 * lines of texts end.
 */
const letterFonts: readonly (readonly [
  names: RegExp,
  script: keyof typeof scripts,
  width: number,
  latin?: number,
])[] = [
  [/^shonar bangla/i, 'Bengali', 0.64, 0.7],
  [/^(?:vrinda|nikosh|solaimanlipi|siyam ?rupali|kalpurush)/i, 'Bengali', 0.82],
  [/^(?:kokila|aparajita|utsaah)/i, 'Devanagari', 0.7, 0.7],
  [/^mangal/i, 'Devanagari', 0.92],
  [/^shruti/i, 'Gujarati', 0.92],
  [/^tunga/i, 'Kannada', 0.85],
  [/^kartika/i, 'Malayalam', 0.85],
  [/^vijaya/i, 'Tamil', 0.66, 0.7],
  [/^latha/i, 'Tamil', 0.9],
  [/^(?:gautami|vani)/i, 'Telugu', 0.9],
  [/^(?:daunpenh|moolboran)/i, 'Khmer', 0.75, 0.75],
  [/^khmer os (?:fasthand|freehand|muol)/i, 'Khmer', 1.35],
  [/^khmer os bokor/i, 'Khmer', 0.94],
  [/^khmer os (?:battambang|content|siemreap)/i, 'Khmer', 1.08],
  [/^khmer os/i, 'Khmer', 1.2],
  [/^(?:angsana|browallia|cordia|dillenia|eucrosia|freesia|th ?sarabun)/i, 'Thai', 0.7, 0.66],
]

/** Undefined for fonts of other scripts. */
export function findScriptLetters(name: string): ScriptLetters | undefined {
  const found = letterFonts.find(([names]) => names.test(name))
  if (!found) return undefined
  const [, script, width, latin = 1] = found
  return { script, width, latin }
}

/**
 * Faces for this font, the most important one last, as browsers ask them: for the letters of its script, and for Latin
 * ones, which are `latinFaces` where there are any. None on devices without letters of the script.
 */
export function scriptLetterFaces(
  name: string,
  font: ScriptLetters,
  latinFaces: readonly FontFace[],
): FontFace[] {
  const { range, sample, width, others }: Script = scripts[font.script]
  const noto = `Noto Sans ${font.script}`
  const names = {
    normal: [noto, `${noto} Regular`, ...others.map(([normal]) => normal)],
    bold: [`${noto} Bold`, ...others.map(([, bold]) => bold)],
  }
  const latinLook = { sizeAdjust: `${100 * font.latin}%` }
  const faces = (['bold', 'normal'] as const).flatMap(weight => {
    // Most of these fonts have bold letters as wide as the others, or none.
    const standIn = measureFirst(names[weight], sample)
    // Browsers thicken and slant the normal letters, but only where no script has others.
    if (!standIn) return []
    const sizeAdjust = `${(100 * font.width * width) / standIn.width}%`
    const look = { weight, sizeAdjust, unicodeRange: range }
    const letters = new FontFace(name, localSource(standIn.source), look)
    const usual = weight === 'bold' ? usualBoldSources : usualSources
    const latin = latinFaces.length
      ? latinFaces.filter(face => face.weight === weight && face.style === 'normal')
      : [new FontFace(name, usual, { weight, ...latinLook })]
    return [...latin, letters]
  })
  return faces.length > 0 ? faces : [...latinFaces]
}
