import { makeElement } from '../../../xml/make-element.ts'
import { childElement, childrenNamed, ownText, type XmlElement } from '../../../xml/xml-element.ts'
import type { Place } from '../place.ts'

/** How wide letters are and how high lines, in sizes of the text, on the average. */
const letterWidth = 0.43
const lineHeight = 1.2
const emuPerPoint = 12_700
const usualSize = 18
const smallest = 0.3
const step = 0.05
/** A text that hardly fits isn't worth a guess. */
const tolerance = 1.06

/**
 * Some frames shrink their text until it fits, but files don't tell by how much, and nothing measures texts
 * here: this one is made about as small as it has to be. `body` is `p:txBody`.
 */
export function shrinkText(body: XmlElement, { width, height }: Place): XmlElement {
  const room = childElement(body, 'a:bodyPr')
  if (!room) return body
  const inset = (name: string) => Number(room.attributes[name] ?? 0)
  const lineWidth = (width - inset('lIns') - inset('rIns')) / emuPerPoint
  const space = ((height - inset('tIns') - inset('bIns')) / emuPerPoint) * tolerance
  if (lineWidth <= 0 || space <= 0) return body
  const paragraphs = childrenNamed(body, 'a:p').map(readExtent)
  const heightAt = (scale: number) =>
    paragraphs.reduce((sum, paragraph) => sum + paragraphHeight(paragraph, lineWidth, scale), 0)
  let scale = 1
  while (scale > smallest && heightAt(scale) > space) scale -= step
  if (scale === 1) return body
  const fit = makeElement('a:normAutofit', { fontScale: Math.round(scale * 100_000) })
  const children = body.children.map(child =>
    child === room ? { ...room, children: [...room.children, fit] } : child,
  )
  return { ...body, children }
}

interface Extent {
  /** pt of all letters in one line */
  readonly length: number
  /** pt, of the largest text */
  readonly size: number
  /** pt from the sides, above and below */
  readonly indent: number
  readonly spacing: number
  /** of a line, in usual lines */
  readonly line: number
}

function readExtent(paragraph: XmlElement): Extent {
  const look = childElement(paragraph, 'a:pPr')
  const runs = childrenNamed(paragraph, 'a:r')
  const sizeOf = (run: XmlElement | undefined) =>
    Number(run?.attributes.sz ?? usualSize * 100) / 100
  let [length, size] = [0, 0]
  for (const run of runs) {
    const own = sizeOf(childElement(run, 'a:rPr'))
    const text = childElement(run, 'a:t')
    length += (text ? ownText(text).length : 0) * own * letterWidth
    size = Math.max(size, own)
  }
  const points = (name: string) => {
    const value = childElement(childElement(look, name), 'a:spcPts')?.attributes.val
    return Number(value ?? 0) / 100
  }
  const line = childElement(childElement(look, 'a:lnSpc'), 'a:spcPct')?.attributes.val
  return {
    length,
    line: Number(line ?? 100_000) / 100_000,
    size: size || sizeOf(childElement(paragraph, 'a:endParaRPr')),
    indent: Number(look?.attributes.marL ?? 0) / emuPerPoint,
    spacing: points('a:spcBef') + points('a:spcAft'),
  }
}

function paragraphHeight(
  { length, size, indent, spacing, line }: Extent,
  width: number,
  scale: number,
): number {
  const lines = Math.max(1, Math.ceil((length * scale) / Math.max(width - indent, size)))
  return lines * size * lineHeight * line * scale + spacing
}
