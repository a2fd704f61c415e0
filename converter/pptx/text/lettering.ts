import { pxFromPt } from '#common/css-units.ts'
import { wordsIn } from '../../drawing/lettering/letters-of-text.ts'
import { untightened } from '../../fitting/fittable-text.ts'
import type { XmlElement } from '../../xml/xml-element.ts'
import { readText, type TextBodyJson, type TextSurroundings } from './read-text-body.ts'
import { setLines } from './set-lines.ts'
import type { TextSource } from './text-source.ts'

// All are in sizes of the font.

/** from the baseline to the top of capitals, as in Arial */
const capitalHeight = 0.72
/** from the baseline to the lower end of a "g", as in Arial */
const descent = 0.21
/** from one baseline to the next */
const lineDistance = 1.2
const hasDescent = /[gjpqy,;()βγζημξρςφχψдруфцщ]/
/** Letters beyond Latin, Greek and Cyrillic ones fill their lines. */
const hasLargeLetter = /[\u0590-\u1dff\u2e80-\uffff]/

/**
 * Lettering that its author's program stretches over its whole box: the letters themselves are as large as fits
 * there.
 */
export function readLettering(
  body: XmlElement,
  { width, height }: { readonly width: number; readonly height: number },
  source: TextSource,
  surroundings: TextSurroundings,
): TextBodyJson {
  const read = readText(body, source, { ...surroundings, width: undefined })
  const text = { ...read, ...setLines(read) }
  const words = wordsIn(text.paragraphs)
  if (!words) return text
  const lines = words.split('\n')
  const lastLine = capitalHeight + (hasDescent.test(lines.at(-1)!) ? descent : 0)
  const heightInSizes =
    lineDistance * (lines.length - 1) + (hasLargeLetter.test(words) ? lineDistance : lastLine)
  const largest = Math.max(...text.looks.map(look => pxFromPt(look.text.drawnSize)))
  const widest = Math.max(...text.lines.map(line => line.width))
  const letters = Math.min(height / (heightInSizes * largest), width / widest)
  return { ...text, ...setLines(read, { ...untightened, letters }) }
}
