import { drawnFont } from '#common/fonts/drawn-font.ts'
import { childElement, elements, ownText, type XmlElement } from '../../xml/xml-element.ts'
import { resolveFont } from '../chart/read-chart-text.ts'
import type { ColorSource } from '../color/read-color.ts'
import { readFlag } from '../read-values.ts'

/** A paragraph of a diagram with what it takes to measure it. */
export interface WrittenParagraph {
  readonly written: XmlElement
  readonly runs: readonly WrittenRun[]
}

export interface WrittenRun {
  readonly text: string
  readonly font: string
  readonly isBold: boolean
  /** pt that its author chose; all others are as large as they fit */
  readonly size: number | undefined
}

/** None for a paragraph without any text. */
export function readRuns(paragraph: XmlElement, source: ColorSource): WrittenRun[] {
  return elements(paragraph)
    .filter(({ name }) => name === 'a:r' || name === 'a:fld')
    .map(run => {
      const look = childElement(run, 'a:rPr')
      const text = childElement(run, 'a:t')
      const face = childElement(look, 'a:latin')?.attributes.typeface ?? '+mn-lt'
      return {
        text: text ? ownText(text) : '',
        font: drawnFont(resolveFont(face, source) || 'Arial'),
        isBold: readFlag(look?.attributes.b),
        size: sizeIn(look),
      }
    })
}

/** pt that the properties of a run (`a:rPr`) name */
export function sizeIn(look: XmlElement | undefined): number | undefined {
  const hundredths = Number(look?.attributes.sz)
  return hundredths > 0 ? hundredths / 100 : undefined
}
