/*
 * Measures how long a deck of 100 equal slides takes to convert, beside what parsing the XML of
 * those slides takes alone. The deck is made once, outside both measurements, so its making counts
 * in neither.
 */
import { bench } from 'vitest'
import { FileImages } from '../images/file-images.ts'
import { parseXml } from '../xml/parse-xml.ts'
import { convertPptx } from './convert-pptx.ts'
import { makeDeck, place, shape } from './testing/convert-deck.ts'

/**
 * Sizes go 16, 17, 18 points and every second line is bold, so neighbouring paragraphs never share
 * a look.
 */
const line = (at: number) =>
  `<a:p><a:pPr marL="342900" indent="-342900"><a:buChar char="•"/></a:pPr><a:r>
  <a:rPr sz="${1600 + 100 * (at % 3)}" b="${at % 2}"/><a:t>A point with some more words to read</a:t></a:r></a:p>`
const list = shape(
  place(10, 80, 400, 400),
  Array.from({ length: 12 }, (_, at) => line(at)).join(''),
)
const boxes = Array.from({ length: 12 }, (_, at) => shape(place(500, 40 * at, 90, 30), `Box ${at}`))
const slide = `<p:sld><p:cSld><p:spTree>${list}${boxes.join('')}</p:spTree></p:cSld></p:sld>`
const slides = Array.from({ length: 100 }, () => slide)
const file = makeDeck({ slides })

bench('100 slides become a presentation', () => {
  convertPptx(file, new FileImages(file))
})

bench('their XML is parsed, for comparison', () => {
  for (const text of slides) parseXml(text)
})
