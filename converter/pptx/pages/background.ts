import type { SlideAttrsJson } from '../../document-json.ts'
import type { PaintColor } from '../../drawing/color/paint-color.ts'
import type { Box, Fill } from '../../drawing/figure.ts'
import { pictureOf, pictureOnSlide } from '../../drawing/picture/draw-fill.ts'
import { uprightTransform } from '../../drawing/picture/draw-picture.ts'
import { findFill, paintOf, readFill } from '../../drawing/read-fill.ts'
import { readThemeFill } from '../../drawing/shape-style.ts'
import { round } from '../../round.ts'
import { descendant } from '../../xml/xml-element.ts'
import { type DeckPage, pageChain } from './deck-page.ts'
import type { PageContext } from './page-context.ts'

/**
 * What a page's background node stores: nothing for a page that shows the background of its layout or master. The engine
 * has colours of backgrounds without a "#".
 */
export function backgroundAttrs({
  page,
  images,
  size,
}: PageContext): SlideAttrsJson<'slide_background'> {
  const fill = readBackground(page)
  if (!fill) return page.level === 'master' ? { color: 'ffffff', opacity: 1 } : {}
  const picture = pictureOnSlide(fill, size, images)
  if (picture) return { file_id: picture }
  const { color, opacity } = paintOf(fill)!
  return { color: color.slice(1), opacity }
}

/**
 * The part of the slide's background that lies behind a box: some shapes hide others by showing it. It stays upright in
 * turned and mirrored ones.
 */
export function backgroundBehind(
  { left, top, deg, flipH, flipV, ...box }: Box,
  { page, images, size }: PageContext,
): Fill {
  const fill = pageChain(page).map(readBackground).find(Boolean)
  if (!fill) return white
  const picture = pictureOf(fill, size, images)
  if (!picture) return fill
  const [width, height] = [Math.max(1, round(box.width)), Math.max(1, round(box.height))]
  const [x, y] = [left + width / 2, top + height / 2]
  const place = `x="${round(-x)}" y="${round(-y)}" width="${size.width}" height="${size.height}"`
  const upright = `transform="translate(${width / 2} ${height / 2}) ${uprightTransform({ deg, flipH, flipV })}"`
  const name = images.nameOfDrawing(
    `<svg xmlns="http://www.w3.org/2000/svg" width="${width}" height="${height}" viewBox="0 0 ${width} ${height}" preserveAspectRatio="none"><g ${upright}><image href="${picture}" ${place} preserveAspectRatio="none"/></g></svg>`,
  )
  return { name }
}

const white: PaintColor = { color: '#ffffff', opacity: 1 }

function readBackground({ xml, source }: DeckPage): Fill {
  const own = findFill(descendant(xml, 'p:cSld', 'p:bg', 'p:bgPr'))
  if (own) return readFill(own, source)
  const reference = descendant(xml, 'p:cSld', 'p:bg', 'p:bgRef')
  return reference && readThemeFill(reference, source)
}
