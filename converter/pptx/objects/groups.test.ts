/*
 * Converts groups of shapes and checks what members take over from the group or the slide around
 * them: a picture fill, the background, shadows and a scale. The helpers write the XML of a group
 * with coordinates of its own, which are then mapped onto its box. Pictures are judged by the
 * colour in the middle of what was stored for each shape.
 */
import { expect, it } from 'vitest'
import { colorsAt } from '../../images/testing/color-at.ts'
import { convertDeck, nodesOfType, place, shape } from '../testing/convert-deck.ts'

const middle = [0.5, 0.5] as const

/** The colours in the middle of each shape of a slide, whose pictures are red at the left and blue at the right. */
async function colorsOf(slide: string): Promise<string[]> {
  const half = (x: number, color: string) =>
    `<rect x="${x}" width="20" height="20" fill="${color}"/>`
  const { objects, images } = convertDeck({
    slides: [slide],
    links: { picture: ['image', '../media/a.svg'] },
    parts: {
      'ppt/media/a.svg': `<svg xmlns="http://www.w3.org/2000/svg" width="40" height="20">${half(0, 'red')}${half(20, 'blue')}</svg>`,
    },
  })
  const pictures = objects().flatMap(object => nodesOfType(object, 'image'))
  // The stored picture itself is sampled, so a part that was chosen only by attributes of the node
  // would not show here.
  const colors = pictures.map(async ({ attrs }) =>
    colorsAt((await images.urlOf(attrs!.file_id as string))!, [middle]),
  )
  return (await Promise.all(colors)).flat()
}

const picture =
  '<a:blipFill><a:blip r:embed="picture"/><a:stretch><a:fillRect/></a:stretch></a:blipFill>'
/**
 * Ends with the closing tag because `group` puts it in place of the one that the box already has.
 */
const space = (width: number, height: number) =>
  `<a:chOff x="0" y="0"/><a:chExt cx="${width * 9525}" cy="${height * 9525}"/></a:xfrm>`
const group = (box: string, inner: string, look: string, members: string) =>
  `<p:grpSp><p:grpSpPr>${box.replace('</a:xfrm>', inner)}${look}</p:grpSpPr>${members}</p:grpSp>`

it('spreads one picture over all shapes of a group, however they are turned', async () => {
  const member = (left: number, turn: string) =>
    shape(`${place(left, 0, 10, 10, turn)}<a:grpFill/>`, '')
  const members = member(0, '') + member(0, 'flipH="1"') + member(30, 'rot="10800000"')
  const filled = group(place(50, 50, 400, 100), space(40, 10), picture, members)
  // The group's space is 40 wide, so the picture turns from red to blue at 20. The members at 0 to
  // 10 lie in the red half and the one at 30 to 40 in the blue. Flipping or turning a member must
  // not move its part of the picture. A picture of its own for each would have the border in its
  // middle.
  expect(await colorsOf(filled)).toEqual(['255 0 0', '255 0 0', '0 0 255'])
})

it('has a shape in a group show the ground that is behind it', async () => {
  const hole = (left: number) =>
    shape(place(left, 0, 100, 100, 'flipH="1"'), '').replace('<p:sp', '<p:sp useBgFill="1"')
  // The slide is 960 px wide, and the group's own coordinates reach twice as far.
  const holes = group(place(0, 0, 960, 540), space(1920, 1080), '', hole(700) + hole(1100))
  const slide = `<p:sld><p:cSld><p:bg><p:bgPr>${picture}</p:bgPr></p:bg><p:spTree>${holes}</p:spTree></p:cSld></p:sld>`
  // Halved, the holes have their middles at 375 and 575 px, on either side of the border at 480.
  // Without the scale the first would be at 750 and blue, and if the flip mirrored the ground, at
  // 585 and blue as well.
  expect(await colorsOf(slide)).toEqual(['255 0 0', '0 0 255'])
})

it('throws one more shadow for each group around a shape, not twice as many', () => {
  const black = '<a:srgbClr val="000000"/>'
  const effects = `<a:effectLst><a:outerShdw dist="95250">${black}</a:outerShdw></a:effectLst>`
  const frame = place(0, 0, 9, 9)
  const within = (inner: string) => group(frame, space(9, 9), effects, inner)
  // Each round wraps the result of the last one in another group, 20 deep. If each group doubled
  // the shadows within it, there would be 2 to the power of 20, over a million.
  const nested = Array.from({ length: 20 }).reduce<string>(
    within,
    shape(`${frame}<a:solidFill>${black}</a:solidFill>`, 'a'),
  )
  const { objects } = convertDeck({ slides: [nested] })
  const shadows = JSON.stringify(objects()).match(/shadow/g)
  expect(shadows).toHaveLength(20)
})

it('has a group throw its shadow behind all of its shapes', () => {
  const black = '<a:srgbClr val="000000"/>'
  const effects = `<a:effectLst><a:outerShdw dist="95250">${black}</a:outerShdw></a:effectLst>`
  const member = shape(`${place(0, 0, 9, 9)}<a:solidFill>${black}</a:solidFill>`, 'a')
  const { objects } = convertDeck({
    slides: [group(place(0, 0, 9, 9), space(9, 9), effects, member + member)],
  })
  const shown = objects()[0]!.content!.map(object => [
    JSON.stringify(object).includes('shadow'),
    nodesOfType(object, 'text').length,
  ])
  // Both shadows come first, without text, and then both shapes. If each shape came right after
  // its own shadow, the shadow of the second would fall on the first.
  expect(shown).toEqual([
    [true, 0],
    [true, 0],
    [false, 1],
    [false, 1],
  ])
})

it('rounds the shadow of a circle in a group of negative width', () => {
  const black = '<a:srgbClr val="000000"/>'
  const look = `<a:solidFill>${black}</a:solidFill><a:effectLst><a:outerShdw dist="95250">${black}</a:outerShdw></a:effectLst>`
  const circle = shape(`${place(0, 0, 100, 100)}<a:prstGeom prst="ellipse"/>${look}`, '')
  const { objects } = convertDeck({
    slides: [group(place(50, 50, 100, 100), space(-100, 100), '', circle)],
  })
  // The group's scale is 100 / -100 = -1 across. The radius must still be half the size, 50, and
  // not -50.
  expect(objects()[0]!.attrs!.shadow).toMatchObject({ corner: { x: 50, y: 50 } })
})
