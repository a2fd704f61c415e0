import { ptFromPx } from '#common/css-units.ts'
import type { Size } from '#common/size.ts'
import { lineBreaks } from '#common/text/code-points.ts'
import { letterFlag, option } from '../../art/option-numbers.ts'
import type { Shape } from '../../art/shape.ts'
import type { ShapeOptions } from '../../art/shape-options.ts'
import { readStoredColor } from '../../art/stored-color.ts'
import { solidFill } from '../../drawing/color/solid-fill.ts'
import { fittingSize } from '../../drawing/fitting-size.ts'
import { isRound, letterForm, shareOfRing } from '../../drawing/lettering/letter-forms.ts'
import { pxFromEmu } from '../../drawing/units.ts'
import { letterPresetOfNumber } from '../../drawing/vml/shape-numbers.ts'
import { makeElement } from '../../xml/make-element.ts'
import type { XmlElement } from '../../xml/xml-element.ts'
import { characterElement } from '../text/character-element.ts'

/** What the letters of a shape are painted with, instead of the shape. */
export interface LetterPaint {
  readonly fill: XmlElement
  readonly line: XmlElement
  readonly shadow: XmlElement | undefined
}

/** Letters that the file bends and stretches to fill a shape. */
export function letterElement(
  words: string,
  { options, preset }: Shape,
  size: Size,
  { fill, line, shadow }: LetterPaint,
  colors: readonly string[],
): XmlElement {
  const typeface = options.text(option.letterFont)
  const box = { width: pxFromEmu(size.width), height: pxFromEmu(size.height) }
  const isBold = options.flag(option.letterFlags, letterFlag.bold) ?? false
  const form = letterPresetOfNumber.get(preset) ?? 'textPlain'
  const look = characterElement(
    'a:rPr',
    {
      size: isRound(letterForm(form))
        ? Math.round(ptFromPx(shareOfRing * Math.min(box.width, box.height)))
        : fittingSize(words, box, { name: typeface, isBold }),
      bold: isBold,
      italic: options.flag(option.letterFlags, letterFlag.italic) ?? false,
    },
    { fonts: [], colors: [] },
    [
      line,
      fill.name === 'a:blipFill' ? solidFill(colorBesidePicture(options, colors)) : fill,
      shadow,
      typeface ? makeElement('a:latin', { typeface }) : undefined,
    ],
  )
  const frame = makeElement(
    'a:bodyPr',
    { lIns: 0, tIns: 0, rIns: 0, bIns: 0, anchor: 'ctr', wrap: 'none' },
    [makeElement('a:prstTxWarp', { prst: form })],
  )
  const paragraphs = words
    .split(lineBreaks)
    .map(text =>
      makeElement('a:p', {}, [
        makeElement('a:pPr', { algn: 'ctr' }),
        makeElement('a:r', {}, [look, makeElement('a:t', {}, [text])]),
      ]),
    )
  return makeElement('p:txBody', {}, [frame, ...paragraphs])
}

/** The place of the text's colour in the scheme of a page. */
const schemeText = 1

/** Letters can't be filled with a picture here. Beside it, files have a colour for programs that can't show it. */
function colorBesidePicture(options: ShapeOptions, colors: readonly string[]): string {
  const stored = options.number(option.fillColor)
  const color = stored === undefined ? undefined : readStoredColor(stored, options, colors)
  return color ?? colors[schemeText] ?? '000000'
}
