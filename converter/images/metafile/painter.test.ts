import { expect, it } from 'vitest'
import { colorsAt } from '../testing/color-at.ts'
import { imageUrl } from '../testing/image-url.ts'
import { makeEmf } from '../testing/make-metafile.ts'

const red = 0x0000ff
const green = 0x00ff00
const noPen = [37, 0x8000_0008] as const

const draw = async (records: Parameters<typeof makeEmf>[0]) =>
  (await imageUrl(makeEmf(records), 'a.emf'))!

it('shows patterns without colours in those of texts and of the ground behind them', async () => {
  // Of eight points, the left four are as texts.
  const rows = new Array(8).fill(0x0f)
  const bitmap = [40, 8, 8, 0x1_0001, 0, 32, 0, 0, 0, 0]
  const url = await draw([
    noPen,
    [93, 1, 2, 32, 40, 72, 32, ...bitmap, ...rows],
    [37, 1],
    [24, red],
    [25, green],
    [43, 0, 0, 100, 100],
  ])
  const places = [0.05, 0.15, 0.25].map((x): [number, number] => [x, 0.5])
  expect(await colorsAt(url, places)).toEqual(['255 0 0', '0 255 0', '255 0 0'])
})

it('leaves out what a clip excludes', async () => {
  const url = await draw([
    noPen,
    [39, 1, 0, red, 0],
    [37, 1],
    [29, 20, 20, 80, 80],
    [43, 0, 0, 100, 100],
  ])
  expect(
    await colorsAt(url, [
      [0.1, 0.5],
      [0.5, 0.5],
    ]),
  ).toEqual(['255 0 0', 'none'])
})

it('shows what lies in either of two clips that are joined', async () => {
  const region = (mode: number, ...box: number[]) =>
    [75, 48, mode, 32, 1, 1, 16, ...box, ...box] as const
  const [both, either, instead] = [1, 2, 5]
  const url = await draw([
    noPen,
    [39, 1, 0, red, 0],
    [37, 1],
    region(instead, 0, 0, 30, 100),
    region(both, 0, 0, 100, 50),
    region(either, 60, 0, 100, 100),
    [43, 0, 0, 100, 100],
  ])
  const places: [number, number][] = [
    [0.1, 0.2],
    [0.1, 0.8],
    [0.45, 0.2],
    [0.8, 0.8],
  ]
  expect(await colorsAt(url, places)).toEqual(['255 0 0', 'none', 'none', '255 0 0'])
})

it('shows single columns of a bitmap that are mixed with what is below', async () => {
  const header = [40, 3, 1, 0x18_0001, 0, 12, 0, 0, 0, 0]
  const turn = new Array(6).fill(0)
  const points = [0xff_0000, 0xff_00ff, 0]
  const url = await draw([
    [
      77,
      0,
      0,
      0,
      0,
      0,
      0,
      100,
      100,
      0x88_00c6,
      1,
      0,
      ...turn,
      0,
      0,
      108,
      40,
      148,
      12,
      1,
      1,
      ...header,
      ...points,
    ],
  ])
  expect(await colorsAt(url, [[0.5, 0.5]])).toEqual(['0 255 0'])
})

it('lets through what is behind a picture, as far as that says for all of it', async () => {
  const header = [40, 1, 1, 0x20_0001, 0, 4, 0, 0, 0, 0]
  const place = [0, 0, 0, 0, 0, 0, 100, 100]
  const fifth = 0x33_0000
  const url = await draw([
    noPen,
    [39, 1, 0, 0xffffff, 0],
    [37, 1],
    [43, 0, 0, 100, 100],
    [
      114,
      ...place,
      fifth,
      0,
      0,
      ...new Array(6).fill(0),
      0,
      0,
      108,
      40,
      148,
      4,
      1,
      1,
      ...header,
      0,
    ],
  ])
  const [color] = await colorsAt(url, [[0.5, 0.5]])
  expect(Number.parseInt(color!, 10) / 255).toBeCloseTo(0.8, 1)
})

it('shows what is below a picture where that has the colour of its ground', async () => {
  const place = [0, 0, 100, 100] as const
  const stored = [108, 40, 148, 8, 2, 1]
  // Two points, of which the left one is green: here, the lowest byte is blue.
  const bitmap = [40, 2, 1, 0x20_0001, 0, 8, 0, 0, 0, 0, 0x00ff00, 0xff0000]
  const url = await draw([
    [116, ...place, ...place, green, 0, 0, ...new Array(6).fill(0), 0, 0, ...stored, ...bitmap],
  ])
  expect(
    await colorsAt(url, [
      [0.2, 0.5],
      [0.8, 0.5],
    ]),
  ).toEqual(['none', '255 0 0'])
})

it('leaves no gaps between the strips of a gradient', async () => {
  const strips = Array.from({ length: 30 }, (_, at) => [
    [39, at + 1, 0, at, 0] as const,
    [37, at + 1] as const,
    [43, 0, at * 3, 100, at * 3 + 3] as const,
  ])
  const url = await draw([noPen, ...strips.flat()])
  const image = new Image()
  image.src = url
  await image.decode()
  const canvas = new OffscreenCanvas(10, 77)
  const context = canvas.getContext('2d')!
  context.drawImage(image, 0, 0, 10, 77)
  const points = context.getImageData(5, 1, 1, 66).data.filter((_, at) => at % 4 === 3)
  expect(Math.min(...points)).toBeGreaterThan(240)
})

it('draws a line as thin as it is that lies on the edge of the area before it', async () => {
  const url = await draw([
    noPen,
    [39, 1, 0, green, 0],
    [37, 1],
    [3, 0, 0, 0, 0, 4, 0, 0, 100, 0, 100, 50, 0, 50],
    [39, 2, 0, red, 0],
    [37, 2],
    [3, 0, 0, 0, 0, 6, 0, 49, 100, 49, 100, 50, 100, 51, 0, 51, 0, 50],
  ])
  // An edge of its own would make it wider by half a pixel.
  expect(await colorsAt(url, [[0.5, 0.513]])).toEqual(['none'])
})

it('draws dashes as long as a pen has them itself', async () => {
  const url = await draw([
    [95, 1, 0, 0, 0, 0, 0x1_0207, 10, 0, red, 0, 2, 50, 25],
    [37, 1],
    [27, 0, 50],
    [54, 100, 50],
  ])
  const places = [0.4, 0.6, 0.8].map((x): [number, number] => [x, 0.5])
  expect(await colorsAt(url, places)).toEqual(['255 0 0', 'none', '255 0 0'])
})

it('covers lines behind words that have a ground', async () => {
  // "II" over a level line
  const text = [0, 0, 0, 0, 1, 0, 0, 10, 56, 2, 76, 0, 0, 0, 0, 0, 80, 0x49_0049, 40, 40]
  const colorOf = async (mode: number) => {
    const url = await draw([
      [27, 0, 50],
      [54, 100, 50],
      [18, mode],
      [22, 24],
      [25, green],
      [84, ...text],
    ])
    return colorsAt(url, [[0.3, 0.5]])
  }
  expect(await colorOf(2)).toEqual(['0 255 0'])
  expect(await colorOf(1)).not.toEqual(['0 255 0'])
})

it('goes on with an arc from where the drawing is', async () => {
  const url = await draw([
    noPen,
    [39, 1, 0, red, 0],
    [37, 1],
    [57, 2],
    [59],
    [27, 10, 50],
    [55, 20, 20, 80, 80, 20, 50, 80, 50],
    [54, 90, 90],
    [61],
    [60],
    [62, 0, 0, 100, 100],
  ])
  // In the arch, and in the triangle between its end and both others.
  const places: [number, number][] = [
    [0.5, 0.3],
    [0.8, 0.7],
    [0.2, 0.8],
  ]
  expect(await colorsAt(url, places)).toEqual(['255 0 0', '255 0 0', 'none'])
})
