import { ptFromPx } from '#common/css-units.ts'
import { isDefined } from '#common/is-defined.ts'
import { pxFromTwips } from '../../drawing/units.ts'
import type { XmlElement } from '../../xml/xml-element.ts'
import { isOff, readPx, wholeNumber } from '../property-values.ts'

export interface LineSpacing {
  /** a multiple of the font's own height, or pt */
  readonly value: number
  readonly rule: 'multiple' | 'exact' | 'atLeast'
}

/** Above and below a paragraph, and between its lines. Lengths are px. */
export interface SpaceAround {
  readonly before?: number
  readonly after?: number
  /** Word processors choose these spaces, as browsers do, whatever length is said beside. `SpaceRules` knows them. */
  readonly autoBefore?: boolean
  readonly autoAfter?: boolean
  readonly line?: LineSpacing
  /** The spaces above and below as lines of the page. Each holds where it isn't 0. */
  readonly linesBefore?: number
  readonly linesAfter?: number
}

/** Beside a paragraph's lines. Lengths are px. */
export interface Indents {
  readonly start?: number
  readonly end?: number
  /** of the first line, from `start`; negative hangs out */
  readonly firstLine?: number
  /** The indents as shares of the text's size. Each holds where the length is 0 or missing. */
  readonly startShare?: number
  readonly endShare?: number
  readonly firstLineShare?: number
}

/** Of lines or letters, in hundredths: no page has room for more. */
const mostHundredths = 10_000

const fromHundredths = (count: number): number => Math.min(Math.max(count, 0), mostHundredths) / 100

/** px of a line where the page has no grid of them */
export const usualLine = 16

export function readSpacing({ attributes }: XmlElement): SpaceAround {
  const space = (side: string): readonly [length?: number, lines?: number] => {
    const length = readPx(attributes[`w:${side}`])
    const hundredths = wholeNumber(attributes[`w:${side}Lines`])
    // Programs that write both have worked out the length.
    if (length || !hundredths) return length === undefined ? [] : [Math.max(0, length), 0]
    const lines = fromHundredths(hundredths)
    return [lines * usualLine, lines]
  }
  const [before, linesBefore] = space('before')
  const [after, linesAfter] = space('after')
  const automatic = (side: string): boolean | undefined => {
    const value = attributes[`w:${side}Autospacing`]
    return value === undefined ? undefined : !isOff(value)
  }
  return {
    before,
    after,
    linesBefore,
    linesAfter,
    autoBefore: automatic('before'),
    autoAfter: automatic('after'),
    line: readLine(attributes['w:line'], attributes['w:lineRule']),
  }
}

/** Word processors take no wider spacing. */
const mostLines = 132

function readLine(text: string | undefined, rule: string | undefined): LineSpacing | undefined {
  const px = readPx(text)
  if (!px) return undefined
  if (rule !== 'exact' && rule !== 'atLeast' && px > 0) {
    // Scripts may count lines ("1.5"). Otherwise, a length of 240 twips stands for one.
    const lines = /^\d\.\d+$/.test(text!) ? Number(text) : px / pxFromTwips(240)
    return { value: Math.min(lines, mostLines), rule: 'multiple' }
  }
  // Negative lengths are heights, whatever the rule, and exact unless it says "atLeast".
  return { value: ptFromPx(Math.abs(px)), rule: rule === 'atLeast' ? 'atLeast' : 'exact' }
}

/** The longest one, in twips, which stands where the length is said in letters alone. */
const lengthInLetters = '31680'

export function readIndent({ attributes }: XmlElement): Indents {
  const read = (length: string | undefined) =>
    length === lengthInLetters ? undefined : readPx(length)
  const hanging = read(attributes['w:hanging'])
  const start = read(attributes['w:start'] ?? attributes['w:left'])
  const end = read(attributes['w:end'] ?? attributes['w:right'])
  const firstLine = hanging === undefined ? read(attributes['w:firstLine']) : -hanging
  const share = (length: number | undefined, ...names: readonly string[]) => {
    const count = names.map(name => wholeNumber(attributes[`w:${name}Chars`])).find(isDefined)
    // Programs that write both have worked out the length.
    return length ? 0 : count === undefined ? undefined : fromHundredths(count)
  }
  const hangingShare = share(firstLine, 'hanging')
  return {
    start,
    end,
    firstLine,
    startShare: share(start, 'start', 'left'),
    endShare: share(end, 'end', 'right'),
    firstLineShare: hangingShare ? -hangingShare : share(firstLine, 'firstLine'),
  }
}
