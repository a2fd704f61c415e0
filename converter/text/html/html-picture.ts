import { twipsFromPx } from '../../drawing/units.ts'
import { makeElement } from '../../xml/make-element.ts'
import type { XmlElement } from '../../xml/xml-element.ts'
import { cssOfSize, readCssLength, readCssShare } from '../css-length.ts'
import type { Attributes, Css } from './html-types.ts'
import type { PagePicture } from './page-pictures.ts'

/** 1/20 pt: the width of a letter's lines between margins of an inch, of which percentages are taken */
const textWidth = 9360

/** px, across and down, of a picture that doesn't say how large it is */
const usualSize = 96

/** A picture among the letters, as large as its element says. Where that names one side, the other one follows. */
export function pictureRun(
  picture: PagePicture,
  { width, height }: Attributes,
  css: Css,
): XmlElement {
  const own = {
    width: twipsFromPx(picture.width || usualSize),
    height: twipsFromPx(picture.height || usualSize),
  }
  const [wide, high] = [readSide('width', width, css), readSide('height', height, css)]
  const size = {
    width: wide ?? (high ? (own.width * high) / own.height : own.width),
    height: high ?? (wide ? (own.height * wide) / own.width : own.height),
  }
  const style = `width:${size.width / 20}pt;height:${size.height / 20}pt`
  const data = makeElement('v:imagedata', { 'r:id': picture.id })
  const shape = makeElement('v:shape', { style }, [data])
  return makeElement('w:r', {}, [makeElement('w:pict', {}, [shape])])
}

/** 1/20 pt. A share of the height says nothing, as the text around the picture has no height of its own. */
function readSide(
  name: 'width' | 'height',
  attribute: string | undefined,
  css: Css,
): number | undefined {
  const text = css.get(name) ?? cssOfSize(attribute)
  const share = readCssShare(text)
  if (share === undefined) return readCssLength(text)
  return name === 'width' ? (textWidth * share) / 100 : undefined
}
