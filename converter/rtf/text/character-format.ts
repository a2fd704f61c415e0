import { type Border, changeBorder } from './border.ts'
import type { Ground } from './ground.ts'

/** How characters look. What is absent is as the document has it everywhere. */
export interface CharacterFormat extends Readonly<Ground> {
  readonly font?: number
  /** half points */
  readonly size?: number
  readonly isBold?: boolean
  readonly isItalic?: boolean
  readonly isStruck?: boolean
  readonly isHidden?: boolean
  readonly isDeleted?: boolean
  readonly hasCapitals?: boolean
  readonly hasSmallCapitals?: boolean
  readonly isOutlined?: boolean
  readonly hasShadow?: boolean
  readonly isEmbossed?: boolean
  readonly isEngraved?: boolean
  readonly isRightToLeft?: boolean
  /** as modern files name it */
  readonly underline?: string
  readonly emphasis?: string
  readonly position?: 'superscript' | 'subscript'
  /** half points above the line, or below it */
  readonly raise?: number
  /** percent of their usual width */
  readonly stretch?: number
  /** 1/20 pt between the characters */
  readonly spacing?: number
  /** half points: from this size on, letters stand closer in pairs; 0 for none that do */
  readonly kerning?: number
  /** by their numbers in the colour table */
  readonly color?: number
  readonly underlineColor?: number
  readonly frame?: Border
  /** The next words for borders describe the frame. */
  readonly namesFrame?: boolean
  /** by its number */
  readonly language?: number
  /** The next text is East Asian, and looks as `asian` says. */
  readonly isAsian?: boolean
  readonly asian?: LettersFormat
  /** what text has in place of the fields above where `isRightToLeft` holds */
  readonly rightToLeft?: LettersFormat
}

type LettersFormat = Pick<CharacterFormat, 'font' | 'size' | 'isBold' | 'isItalic'>

/** What a word changes. `value` is the number behind it, if there is one. */
type Change = (value?: number) => CharacterFormat

type Flag = Extract<keyof CharacterFormat, `is${string}` | `has${string}`>

const flag = (name: Flag): Change => {
  return value => ({ [name]: value !== 0 })
}
/** half points by which words stand above or below their line where the number is left out */
const usualRaise = 6
const line = (style: string): Change => {
  return value => ({ underline: value === 0 ? 'none' : style })
}

const changes: ReadonlyMap<string, Change> = new Map<string, Change>([
  ['f', font => ({ font })],
  ['fs', size => ({ size })],
  ['b', flag('isBold')],
  ['i', flag('isItalic')],
  ['strike', flag('isStruck')],
  ['striked', flag('isStruck')],
  ['v', flag('isHidden')],
  ['deleted', flag('isDeleted')],
  ['caps', flag('hasCapitals')],
  ['scaps', flag('hasSmallCapitals')],
  ['outl', flag('isOutlined')],
  ['shad', flag('hasShadow')],
  ['embo', flag('isEmbossed')],
  ['impr', flag('isEngraved')],
  ['accnone', () => ({ emphasis: undefined })],
  ['accdot', () => ({ emphasis: 'dot' })],
  ['acccomma', () => ({ emphasis: 'comma' })],
  ['acccircle', () => ({ emphasis: 'circle' })],
  ['accunderdot', () => ({ emphasis: 'underDot' })],
  ['rtlch', () => ({ isRightToLeft: true, isAsian: false })],
  ['ltrch', () => ({ isRightToLeft: false, isAsian: false })],
  ['loch', () => ({ isAsian: false })],
  ['hich', () => ({ isAsian: false })],
  ['dbch', () => ({ isAsian: true })],
  ['ul', line('single')],
  ['ulw', line('words')],
  ['uld', line('dotted')],
  ['uldash', line('dash')],
  ['uldb', line('double')],
  ['ulth', line('thick')],
  ['ulwave', line('wave')],
  ['uldashd', line('dotDash')],
  ['uldashdd', line('dotDotDash')],
  ['ulldash', line('dashLong')],
  ['ulthd', line('dottedHeavy')],
  ['ulthdash', line('dashedHeavy')],
  ['ulhwave', line('wavyHeavy')],
  ['ululdbwave', line('wavyDouble')],
  ['ulc', underlineColor => ({ underlineColor })],
  ['ulnone', () => ({ underline: 'none' })],
  ['super', value => (value === 0 ? { position: undefined } : { position: 'superscript' })],
  ['sub', value => (value === 0 ? { position: undefined } : { position: 'subscript' })],
  ['nosupersub', () => ({ position: undefined })],
  ['up', (raise = usualRaise) => ({ raise })],
  ['dn', (lowering = usualRaise) => ({ raise: -lowering })],
  ['charscalex', stretch => ({ stretch })],
  ['expndtw', spacing => ({ spacing })],
  ['kerning', kerning => ({ kerning })],
  ['cf', color => ({ color })],
  ['cb', background => ({ background })],
  ['chcbpat', background => ({ background })],
  ['chcfpat', pointColor => ({ pointColor })],
  ['chshdng', points => ({ points })],
  ['highlight', background => ({ background })],
  ['chbrdr', () => ({ frame: {}, namesFrame: true })],
  ['lang', language => ({ language })],
])

/**
 * Words that describe East Asian text behind `dbch`, and right-to-left text behind `rtlch`. Older files describe
 * right-to-left text in the plain words, and other text in these.
 */
const letterChanges: ReadonlyMap<string, (value?: number) => LettersFormat> = new Map([
  ['af', font => ({ font })],
  ['afs', size => ({ size })],
  ['ab', flag('isBold')],
  ['ai', flag('isItalic')],
])

const plainLetterWords: ReadonlySet<string> = new Set(['f', 'fs', 'b', 'i'])

/** Undefined where the word says nothing of characters. */
export function changeCharacters(
  format: CharacterFormat,
  word: string,
  value: number | undefined,
): CharacterFormat | undefined {
  if (word === 'plain') return {}
  const frame = format.namesFrame && changeBorder(format.frame ?? {}, word, value)
  if (frame) return { ...format, frame }
  const letters = letterChanges.get(word)?.(value)
  if (letters && format.isAsian) return { ...format, asian: { ...format.asian, ...letters } }
  if (letters && format.isRightToLeft) {
    return { ...format, rightToLeft: { ...format.rightToLeft, ...letters } }
  }
  const change = changes.get(word)?.(value)
  // As in older files: see `letterChanges`.
  if (change && format.isRightToLeft && format.rightToLeft && plainLetterWords.has(word)) {
    return { ...format, ...change, rightToLeft: { ...format.rightToLeft, ...change } }
  }
  return change && { ...format, ...change }
}

/** From here on, words for borders describe something else. */
export const endFrame = (format: CharacterFormat): CharacterFormat =>
  format.namesFrame ? { ...format, namesFrame: false } : format
