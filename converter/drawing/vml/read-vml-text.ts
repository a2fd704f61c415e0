import { firstFamily } from '../../fonts/first-family.ts'
import { isBoldWeight } from '../../is-bold-weight.ts'
import { childElement, type XmlElement } from '../../xml/xml-element.ts'
import { parseHex, toHsl } from '../color/paint-color.ts'
import { longestLettering } from '../drawing-limits.ts'
import type { Box, FigureText, Fill, Line } from '../figure.ts'
import { fittingSize } from '../fitting-size.ts'
import { isRound, type LetterForm, letterForm, shareOfRing } from '../lettering/letter-forms.ts'
import { paintOf } from '../read-fill.ts'
import { directionOf } from '../text-flow.ts'
import { turnedInsets } from '../text-turn.ts'
import { shapeNumber } from './read-vml-outline.ts'
import { readVmlShadows } from './read-vml-shadows.ts'
import { readVmlFlag, readVmlLength } from './read-vml-values.ts'
import { letterPresetOfNumber } from './shape-numbers.ts'
import { readStyle, type VmlStyle } from './style.ts'

/** left, top, right and bottom */
const usualInsets = ['0.1in', '0.05in', '0.1in', '0.05in']

export function readVmlText(shape: XmlElement, style: VmlStyle): FigureText | undefined {
  const box = childElement(shape, 'v:textbox')
  const content = childElement(box, 'w:txbxContent')
  if (!box || !content) return undefined
  const insets = (box.attributes.inset ?? '').split(',')
  const inset = (at: number) => readVmlLength(insets[at]?.trim() || usualInsets[at])
  const anchor = style.get('v-text-anchor') ?? 'top'
  const direction = directionOf(content, verticalFlow(readStyle(box)))
  const sides = { left: inset(0), top: inset(1), right: inset(2), bottom: inset(3) }
  return {
    content,
    anchor: anchor.startsWith('bottom') ? 'b' : anchor.startsWith('middle') ? 'ctr' : 't',
    insets: turnedInsets(sides, direction.turn ?? 0),
    // Old shapes turn without their text, unless that runs up or down.
    isUpright: !direction.turn,
    ...direction,
  }
}

/** The direction of a text, by its name in newer drawings. */
function verticalFlow(style: VmlStyle): string | undefined {
  const flow = style.get('layout-flow')
  if (flow === 'vertical-ideographic') return 'eaVert'
  if (flow !== 'vertical') return undefined
  return style.get('mso-layout-flow-alt') === 'bottom-to-top' ? 'vert270' : 'vert'
}

/** From this luminance on, letters can't be told from the paper. */
const paleFrom = 0.9

const isPale = (color: string) => toHsl(parseHex(color))[2] >= paleFrom

const formOf = (shape: XmlElement): LetterForm | undefined =>
  letterForm(letterPresetOfNumber.get(shapeNumber(shape)) ?? '')

/** Letters that fill a shape, with its fill and line; undefined for other shapes. */
export function readWordArt(
  shape: XmlElement,
  box: Box,
  fill: Fill,
  line: Line | undefined,
): FigureText | undefined {
  const path = childElement(shape, 'v:textpath')
  const words = path?.attributes.string?.slice(0, longestLettering)
  if (!path || !words?.trim() || !readVmlFlag(path.attributes.on, true)) return undefined
  const style = readStyle(path)
  const font = firstFamily(style.get('font-family')) || undefined
  const isBold = isBoldWeight(style.get('font-weight'))
  const inside = paintOf(fill)?.color
  const size = fittingSize(words, box, { name: font, isBold })
  const form = formOf(shape)
  return {
    content: {
      words,
      size,
      ...(form && { form }),
      ...(isRound(form) && { ownSize: shareOfRing * Math.min(box.width, box.height) }),
      ...(font && { font }),
      isBold,
      isItalic: /^(?:italic|oblique)/.test(style.get('font-style') ?? ''),
      fill,
      ...(line && { line }),
      shadows: readVmlShadows(shape, box, inside ?? '#ffffff'),
    },
    anchor: 'ctr',
    insets: { left: 0, top: 0, right: 0, bottom: 0 },
    // Copied letters have this colour. One that can't be seen on paper gives way to that of their line.
    color: !inside || isPale(inside) ? line?.color : inside,
  }
}
