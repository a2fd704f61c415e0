import { lineBreaks } from '#common/text/code-points.ts'
import { longestLettering } from '../drawing/drawing-limits.ts'
import { makeElement } from '../xml/make-element.ts'
import type { XmlElement } from '../xml/xml-element.ts'
import { option } from './option-numbers.ts'
import type { Shape } from './shape.ts'
import type { ShapeOptions } from './shape-options.ts'

/** points */
const usualLetterSize = 12

export function wordsOf(options: ShapeOptions): string | undefined {
  const words = options.text(option.letters)?.slice(0, longestLettering)
  return words?.trim() ? words : undefined
}

export function plainLetters({ options }: Shape): XmlElement[] | undefined {
  const words = wordsOf(options)
  const points = options.fraction(option.letterSize) || usualLetterSize
  return words ? writeLetters(words, options, points) : undefined
}

function writeLetters(words: string, options: ShapeOptions, points: number): XmlElement[] {
  const font = options.text(option.letterFont)
  const look = makeElement('w:rPr', {}, [
    font ? makeElement('w:rFonts', { 'w:ascii': font, 'w:hAnsi': font }) : undefined,
    makeElement('w:sz', { 'w:val': Math.round(points * 2) }),
  ])
  return words
    .split(lineBreaks)
    .map(line =>
      makeElement('w:p', {}, [
        makeElement('w:pPr', {}, [
          makeElement('w:jc', { 'w:val': 'center' }),
          makeElement('w:spacing', { 'w:before': 0, 'w:after': 0 }),
        ]),
        makeElement('w:r', {}, [look, makeElement('w:t', { 'xml:space': 'preserve' }, [line])]),
      ]),
    )
}
