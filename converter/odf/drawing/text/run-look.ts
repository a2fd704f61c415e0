import { castShadow } from '../../../art/shadow-element.ts'
import { makeColor, solidFill } from '../../../drawing/color/solid-fill.ts'
import { emuFromPt, unitsFromShare } from '../../../drawing/units.ts'
import { isBoldWeight } from '../../../is-bold-weight.ts'
import { makeElement } from '../../../xml/make-element.ts'
import type { XmlElement } from '../../../xml/xml-element.ts'
import { automaticColor } from '../../automatic-color.ts'
import { fontOf, type LettersSuffix } from '../../font-of.ts'
import { hundredthsOfPt, readColor, readPt, readShare, usualFontSize } from '../../lengths.ts'
import type { OdfStyles } from '../../odf-styles.ts'
import type { Properties } from '../../properties.ts'
import { isSlanted } from '../../slanted.ts'
import { isStruck } from '../../struck.ts'
import { indianFonts } from '../../text/script-looks.ts'
import { readTextPosition } from '../../text-position.ts'

const pointsPerInch = 72
/** 1/100 mm */
const unitsPerInch = 2540
/** of the printer for which programs lay out drawings */
const dotsPerInch = 600

/**
 * The size in which programs measure the letters of drawings: they keep it in 1/100 mm, and round it to whole dots of a
 * printer. A line that just fits does so only in this size.
 */
function drawnSize(points: number): number {
  const inches = Math.round((points / pointsPerInch) * unitsPerInch) / unitsPerInch
  return (Math.round(inches * dotsPerInch) / dotsPerInch) * pointsPerInch
}

/** Writes how a stretch of text looks, such as `a:rPr`. `ground` is the colour behind it, white where it is left out. */
export function makeRunLook(
  name: string,
  properties: Properties,
  styles: OdfStyles,
  ground?: string,
): XmlElement {
  const get = (property: string) => properties.get(property)
  const [size, spacing] = [readPt(get('fo:font-size')), readPt(get('fo:letter-spacing'))]
  const weight = get('fo:font-weight')
  const capitals =
    get('fo:text-transform') === 'uppercase'
      ? 'all'
      : get('fo:font-variant') === 'small-caps'
        ? 'small'
        : 'none'
  const highlight = readColor(get('text:background-color'))
  const underline = readColor(get('style:text-underline-color'))
  // Drawings don't choose the size of raised letters.
  const { raise } = readTextPosition(get('style:text-position'))
  return makeElement(
    name,
    {
      sz: size && hundredthsOfPt(drawnSize(size)),
      spc: spacing === undefined ? undefined : hundredthsOfPt(spacing),
      b: isBoldWeight(weight) ? 1 : 0,
      i: isSlanted(properties) ? 1 : 0,
      u: readUnderline(properties),
      strike: isStruck(properties) ? 'sngStrike' : 'noStrike',
      cap: capitals,
      // A value of ours: open office programs draw letters as their fonts have them.
      kern: 'joined',
      lang: get('fo:language'),
      baseline: raise ? unitsFromShare(raise) : undefined,
    },
    [
      solidFill(readColor(get('fo:color')) ?? automaticColor(ground), readOpacity(properties)),
      makeShadow(properties),
      highlight ? makeElement('a:highlight', {}, [makeColor(highlight)]) : undefined,
      underline ? makeElement('a:uFill', {}, [solidFill(underline)]) : undefined,
      makeFont('a:latin', '', properties, styles),
      makeFont('a:ea', '-asian', properties, styles),
      makeFont('a:cs', '-complex', properties, styles),
    ],
  )
}

/** Some versions write 0 % for letters that are fully opaque. */
const readOpacity = (properties: Properties) => readShare(properties.get('loext:opacity')) || 1

/** Files say only that there is a shadow; it falls further from larger letters. */
function makeShadow(properties: Properties): XmlElement | undefined {
  if ((properties.get('fo:text-shadow') ?? 'none') === 'none') return undefined
  const distance = emuFromPt((readPt(properties.get('fo:font-size')) ?? usualFontSize) / 20)
  const color = readColor(properties.get('fo:color')) === 'ffffff' ? '000000' : 'b2b2b2'
  return castShadow({ right: distance, down: distance, blur: 0, color, opacity: 1 })
}

function makeFont(
  element: string,
  suffix: LettersSuffix,
  properties: Properties,
  styles: OdfStyles,
): XmlElement | undefined {
  const typeface = fontOf(suffix, properties, styles)
  // Nobody chose such a font: Hebrew and the like are drawn in that of the other words.
  if (suffix === '-complex' && indianFonts.test(typeface ?? '')) return undefined
  return typeface ? makeElement(element, { typeface }) : undefined
}

const underlines: ReadonlyMap<string, string> = new Map([
  ['none', 'none'],
  ['wave', 'wavy'],
  ['dotted', 'dotted'],
  ['dash', 'dash'],
  ['long-dash', 'dashLong'],
  ['dot-dash', 'dotDash'],
  ['dot-dot-dash', 'dotDotDash'],
])

function readUnderline(properties: Properties): string {
  const style = underlines.get(properties.get('style:text-underline-style') ?? 'none') ?? 'sng'
  const isDouble = properties.get('style:text-underline-type') === 'double'
  return style === 'sng' && isDouble ? 'dbl' : style
}
