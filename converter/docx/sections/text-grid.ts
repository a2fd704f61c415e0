import { clamp } from 'es-toolkit'
import { pxFromTwips } from '../../drawing/units.ts'
import { round } from '../../round.ts'
import { childElement, type XmlElement } from '../../xml/xml-element.ts'
import { readTwips, wholeNumber } from '../property-values.ts'

/** What the text of a section in East Asia is written on. */
export interface TextGrid {
  /** px between its lines */
  readonly lines?: number
  /** pt that East Asian letters stand further apart, where each has a place of its own */
  readonly letters?: number
}

/** pt; no letters stand further apart, or lie on each other */
const mostBetweenLetters = 20
const leastBetweenLetters = -3

/** 1/20 pt. Lines that stand closer are no grid that somebody wrote on. */
const leastPitch = 100

export function readTextGrid(section: XmlElement | undefined): TextGrid {
  const grid = childElement(section, 'w:docGrid')?.attributes
  const type = grid?.['w:type'] ?? ''
  return {
    lines: /^(?:lines|linesAndChars|snapToChars)$/.test(type)
      ? readPitch(grid?.['w:linePitch'])
      : undefined,
    letters: /^(?:linesAndChars|snapToChars)$/.test(type)
      ? readCharSpace(grid?.['w:charSpace'])
      : undefined,
  }
}

function readPitch(text: string | undefined): number | undefined {
  const pitch = readTwips(text)
  return pitch && pitch > leastPitch ? pxFromTwips(pitch) : undefined
}

/** pt. Files count in 4096ths of it, and some programs write a negative number as an unsigned one of 32 bits. */
function readCharSpace(text: string | undefined): number {
  const parts = wholeNumber(text) ?? 0
  const points = round((parts > 2 ** 31 ? parts - 2 ** 32 : parts) / 4096)
  return clamp(points, leastBetweenLetters, mostBetweenLetters)
}
