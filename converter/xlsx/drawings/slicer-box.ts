/*
 * Builds one rectangle with a single line of text as an `xdr:sp` element, the piece that slicers
 * are drawn from. `makeBox` takes a place in px and writes it in EMU. It fills the shape and draws
 * its line only where a paint is given, and it cuts the text to what the width could show. Nothing
 * is kept between calls.
 */
import { startOfText } from '#common/text/code-points.ts'
import { noFill } from '../../drawing/color/no-paint.ts'
import type { Box } from '../../drawing/figure.ts'
import { emuFromPx } from '../../drawing/units.ts'
import { makeElement } from '../../xml/make-element.ts'
import type { XmlElement } from '../../xml/xml-element.ts'

/** px, to tell how many letters of a text can be seen at most */
const narrowLetter = 3

/**
 * Text neither wraps nor runs over the sides, so a long entry can't cover the boxes beside or
 * below it.
 */
const inOneLine = { wrap: 'none', horzOverflow: 'clip', vertOverflow: 'clip' }
/** px between the sides of a box and its text */
const inset = 6
/** 1/100 pt */
const letterSize = 1100

interface Paint {
  /** a colour of the theme */
  readonly color: string
  /** 1/100000 of the colour; the rest is white */
  readonly tint?: number
}

export const plainPaint: Paint = { color: 'bg1' }
export const chosenPaint: Paint = { color: 'accent1', tint: 40_000 }
const linePaint: Paint = { color: 'tx1', tint: 30_000 }
const letterPaint: Paint = { color: 'tx1' }

type Place = Pick<Box, 'left' | 'top' | 'width' | 'height'>

/**
 * A box without paint lets the one beneath it show through, as a caption does over the background
 * of its slicer.
 */
interface BoxContent {
  /** Without it, the box has no line either. */
  readonly paint?: Paint
  readonly text?: string
  readonly isBold?: boolean
}

/**
 * The check is for undefined, so a tint of 0 would still be written. Without a tint the theme's
 * colour keeps its full strength.
 */
const makeFill = ({ color, tint }: Paint): XmlElement =>
  makeElement('a:solidFill', {}, [
    makeElement('a:schemeClr', { val: color }, [
      tint === undefined ? undefined : makeElement('a:tint', { val: tint }),
    ]),
  ])

export function makeBox(
  place: Place,
  { paint, text = '', isBold = false }: BoxContent,
): XmlElement {
  // The limit on letters uses the whole width without taking off the insets, so it is generous: 98
  // px allow ceil(98 / 3) = 33. A width of 0 leaves no text.
  return makeElement('xdr:sp', {}, [
    makeElement('xdr:spPr', {}, [
      makeElement('a:xfrm', {}, [
        makeElement('a:off', { x: emuFromPx(place.left), y: emuFromPx(place.top) }),
        makeElement('a:ext', { cx: emuFromPx(place.width), cy: emuFromPx(place.height) }),
      ]),
      makeElement('a:prstGeom', { prst: 'rect' }),
      paint ? makeFill(paint) : noFill,
      makeElement('a:ln', { w: emuFromPx(1) }, [paint ? makeFill(linePaint) : noFill]),
    ]),
    makeElement('xdr:txBody', {}, [
      makeElement('a:bodyPr', {
        ...inOneLine,
        anchor: 'ctr',
        lIns: emuFromPx(inset),
        rIns: emuFromPx(inset),
        tIns: 0,
        bIns: 0,
      }),
      makeElement('a:p', {}, [
        makeElement('a:r', {}, [
          makeElement('a:rPr', { sz: letterSize, b: isBold ? 1 : 0 }, [makeFill(letterPaint)]),
          makeElement('a:t', {}, [startOfText(text, Math.ceil(place.width / narrowLetter))]),
        ]),
      ]),
    ]),
  ])
}
