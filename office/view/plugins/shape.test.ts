/*
 * Checks the SVG and styles that drawings get in a paragraph: nesting, arrow heads, stacking, clip
 * and mask ids, and the mask box of a stroke. All but the last test draw a paragraph and look at
 * its elements in document order; the last calls the computation directly.
 */
import { expect, it } from 'vitest'
import { computeStrokeMaskBox, type PictureShapeRenderer } from './image-shape-renderer.ts'
import { drawParagraph, findAll, picture, shape } from './testing/document-view.ts'

it('shows a picture in the text of a shape, but no second shape', () => {
  // In document order the outer shape comes first, then the shape and the picture within it, which
  // is why the first match is skipped.
  const outer = shape({ width: 300, height: 200 }, shape({}), picture({ file_id: 'a' }))
  const view = drawParagraph([outer])
  const [, inner, inside] = findAll(view, '.orli-o-doc-pm-drawing')
  const shows = (drawing?: HTMLElement) =>
    [...drawing!.children].map(child => getComputedStyle(child).display !== 'none')
  expect(shows(inner)).toEqual([false])
  expect(shows(inside)).toEqual([true])
})

it('puts lines and their arrow heads into one group, the heads solid', () => {
  const size = { type: 'straightConnector1', width: 90, height: 30 }
  const config = { ...size, end_marker: 'arrow', 'stroke-dasharray': '4 3' }
  const view = drawParagraph([{ type: 'connector', attrs: { config } }])
  const [shapeGroup, strokeGroup] = findAll(view, 'svg > g > g')
  const paintOf = (path: Element) =>
    ['fill', 'stroke-dasharray'].map(name => path.getAttribute(name))
  // The line keeps its dashes, while the arrow head's own value is overridden with "none". Both
  // are drawn with the shape, so the stroke group stays empty.
  expect([...shapeGroup!.children].map(paintOf)).toEqual([
    [null, '4 3'],
    ['#2e3133', 'none'],
  ])
  expect(strokeGroup!.childElementCount).toBe(0)
})

it('lets only floating drawings overlap in an order of their own', () => {
  const configs = [{ order: 5 }, { order: 5, alignment: 'break' }]
  const view = drawParagraph(configs.map(picture))
  const drawings = findAll(view, '.orli-o-doc-pm-drawing')
  // Both have order 5, but the first has no alignment and stands in the text, so it gets no
  // z-index.
  expect(drawings.map(({ style }) => style.zIndex)).toEqual(['', '5'])
})

it('gives each picture ids of its own, and its copies too', () => {
  const view = drawParagraph([picture({ 'stroke-width': 2 }), picture({ 'stroke-width': 2 })])
  const references = () =>
    findAll(view, '[clip-path], [mask]').map(
      element => element.getAttribute('clip-path') ?? element.getAttribute('mask'),
    )
  // These are functions because the ids are read again after the redraw. Two pictures with a clip
  // path and a mask each make four ids.
  const definitions = () => findAll(view, 'clipPath, mask').map(({ id }) => `url(#${id})`)
  expect(new Set(definitions()).size).toBe(4)
  expect(references()).toEqual(definitions())

  const before = definitions()
  const renderer = view.getPlugin('shape')!.getShapeRenderer<PictureShapeRenderer>('picture')!
  // Redrawing the id must also update the reference to it, or the picture would point at a clip
  // path that is gone.
  renderer.drawImageClipId(findAll(view, 'clipPath')[0]!.parentElement!)
  expect(definitions()[0]).not.toBe(before[0])
  expect(references()).toEqual(definitions())
})

it('keeps room for the stroke around a picture', () => {
  const box = computeStrokeMaskBox({ l: 10.2, t: 20.7, r: 110.4, b: 80.1 }, 1.5)
  // The edges are whole numbers, each at least 4 outside the picture: 6 to 115 across and 16 to 85
  // down.
  expect(box).toEqual({ x: 6, y: 16, width: 109, height: 69 })
})
