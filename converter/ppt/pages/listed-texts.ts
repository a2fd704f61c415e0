import { findRecord, readRecords } from '../../art/records.ts'
import type { ArtBox, Shape } from '../../art/shape.ts'
import { BinaryView } from '../../container/binary-view.ts'
import type { XmlElement } from '../../xml/xml-element.ts'
import { emuOf } from '../deck-lengths.ts'
import type { PageSource } from '../page-source.ts'
import { deckRecord } from '../record-types.ts'
import { boxOf } from '../shapes/shape-box.ts'
import { readRole } from '../shapes/shape-role.ts'
import { hasWords, isTitle } from '../text/stored-text.ts'
import { shapeElements } from './page-elements.ts'
import { bareText } from './stored-page.ts'

/** Where most masters have their frames, in parts of the slide */
const usualBoxes = {
  title: { left: 0.05, top: 0.04, width: 0.9, height: 0.16 },
  body: { left: 0.05, top: 0.23, width: 0.9, height: 0.66 },
} as const

/**
 * What the document lists of a slide's texts beside those of `shapes`, as others are lost: in the frames of its master.
 * Texts for the same frame stand beside each other.
 */
export function listedTexts(
  shapes: readonly Shape[],
  master: readonly Shape[],
  source: PageSource,
): XmlElement[] {
  source.deck.budget.addElements(master.length)
  const shown = new Set(shapes.flatMap(listNumbers))
  return (['title', 'body'] as const).flatMap(name => {
    const numbers = [...source.texts].flatMap(([number, text]) =>
      !shown.has(number) && hasWords(text) && isTitle(text) === (name === 'title') ? number : [],
    )
    const frame = master.find(shape => readRole(shape).placeholder === name) ?? bareText
    const texts = numbers.map((number, left) => ({
      ...frame,
      box: { left, top: 0, width: 1, height: 1 },
      text: referenceTo(number),
    }))
    const space = { left: 0, top: 0, width: texts.length, height: 1 }
    const box = boxOf(frame, undefined) ?? usualBox(name, source)
    return shapeElements(texts, source, { space, box })
  })
}

/** The numbers of the listed texts that a shape and its members show */
function listNumbers({ text, members }: Shape): number[] {
  const reference = text && findRecord(readRecords(text), deckRecord.outlineText)?.content
  const inner = members.flatMap(listNumbers)
  return reference && reference.length >= 4 ? [reference.u32(0), ...inner] : inner
}

/** What a shape has as its text that shows a listed one */
function referenceTo(number: number): BinaryView {
  const record = new DataView(new ArrayBuffer(12))
  record.setUint16(2, deckRecord.outlineText, true)
  record.setUint32(4, 4, true)
  record.setUint32(8, number, true)
  return new BinaryView(new Uint8Array(record.buffer))
}

function usualBox(name: keyof typeof usualBoxes, { deck }: PageSource): ArtBox {
  const { left, top, width, height } = usualBoxes[name]
  const [across, down] = [emuOf(deck.document.width), emuOf(deck.document.height)]
  return { left: left * across, top: top * down, width: width * across, height: height * down }
}
