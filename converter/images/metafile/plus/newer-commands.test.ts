import { expect, it } from 'vitest'
import { colorsAt } from '../../testing/color-at.ts'
import { imageUrl } from '../../testing/image-url.ts'
import { makeEmf, makeWmf } from '../../testing/make-metafile.ts'

const [red, green, blue] = [0xffff0000, 0xff00ff00, 0xff0000ff].map(color => color | 0)
const float = (value: number) => new Int32Array(Float32Array.of(value).buffer)[0]!
const floats = (...values: number[]) => values.map(float)

/** A command of the newer kind, from its type, its flags and long numbers. */
const command = (type: number, flags: number, ...numbers: number[]) => [
  type | (flags << 16),
  numbers.length * 4 + 12,
  numbers.length * 4,
  ...numbers,
]
const header = (isRepeated: 0 | 1) => command(0x4001, isRepeated, 0xdbc01002 | 0, 0, 96, 96)
const comment = (...commands: number[][]) => {
  const numbers = commands.flat()
  return [70, numbers.length * 4 + 4, 0x2b46_4d45, ...numbers] as const
}

const plainColor = 0x8000
const version = 0xdbc01002 | 0
/** An object, told by its kind and its number. */
const object = (kind: number, id: number, ...numbers: number[]) =>
  command(0x4008, (kind << 8) | id, version, ...numbers)
const fillBox = (color: number, ...box: number[]) =>
  command(0x400a, plainColor, color, 1, ...floats(...box))

async function colorsOf(places: [number, number][], ...commands: number[][]) {
  const url = await imageUrl(makeEmf([comment(header(0), ...commands)]), 'a.emf')
  return colorsAt(url!, places)
}

it('fills boxes, polygons and ellipses where their units are moved to, and goes back', async () => {
  const colors = await colorsOf(
    [
      [0.1, 0.1],
      [0.6, 0.55],
      [0.95, 0.95],
      [0.75, 0.25],
      [0.52, 0.02],
    ],
    command(0x4025, 0, 7),
    // Twice as large, from the middle on
    command(0x402a, 0, ...floats(2, 0, 0, 2, 50, 50)),
    // In short numbers: a triangle over the upper left half
    command(0x400c, plainColor | 0x4000, blue!, 3, 0, 25, 25 << 16),
    command(0x4026, 0, 7),
    fillBox(red!, 0, 0, 20, 20),
    command(0x400e, plainColor, green!, ...floats(50, 0, 50, 50)),
  )
  expect(colors).toEqual(['255 0 0', '0 0 255', 'none', '0 255 0', 'none'])
})

it('draws paths with pens, fills them by gradients, and keeps within clips', async () => {
  const path = object(3, 1, 4, 0, ...floats(0, 50, 100, 50, 100, 100, 0, 100), 0x81010100 | 0)
  const brush = [version, 4, 0, 4, ...floats(0, 0, 100, 100), red!, blue!, 0, 0]
  const colors = await colorsOf(
    [
      [0.02, 0.75],
      [0.48, 0.98],
      [0.6, 0.75],
      [0.3, 0.25],
    ],
    path,
    object(1, 2, ...brush.slice(1)),
    object(2, 3, 0, 0, 2, float(10), version, 0, green!),
    // The left half alone
    command(0x4032, 0, ...floats(0, 0, 50, 100)),
    command(0x4014, 1, 2),
    command(0x400d, 3, 2, ...floats(0, 25, 100, 25)),
    command(0x4032, 4 << 8, ...floats(0, 90, 100, 10)),
    fillBox(green!, 40, 90, 20, 10),
  )
  expect(colors).toEqual(['249 0 5', '132 0 123', 'none', '0 255 0'])
})

it('reads on behind paths, which are as long as whole numbers', async () => {
  const triangle = [version, 3, 0, ...floats(0, 0, 100, 0, 0, 100), 0x810100]
  const upperHalf = [0x1000_0000, ...floats(0, 0, 100, 50)]
  const fromPath = [3, 1 | 2, 0, red!, ...floats(5, 5), 1, red!, triangle.length * 4, ...triangle]
  const colors = await colorsOf(
    [
      [0.1, 0.1],
      [0.1, 0.7],
      [0.9, 0.4],
    ],
    object(1, 1, ...fromPath, ...floats(10, 0, 0, 10, 0, 0)),
    object(4, 2, 2, 1, 0x1000_0001, triangle.length * 4, ...triangle, ...upperHalf),
    command(0x4034, 2),
    command(0x400a, 0, 1, 1, ...floats(0, 0, 100, 100)),
  )
  expect(colors).toEqual(['255 0 0', 'none', 'none'])
})

it('bends a part of a curve by the points around it', async () => {
  const curve = (from: number, pieces: number) =>
    command(0x4018, 1, float(1), from, pieces, 4, ...floats(10, 90, 20, 50, 80, 50, 90, 90))
  const url = await imageUrl(
    makeEmf([
      comment(
        header(0),
        object(2, 1, 0, 0, 2, float(1), version, 0, red!),
        curve(0, 3),
        curve(1, 1),
      ),
    ]),
    'a.emf',
  )
  const svg = new DOMParser().parseFromString(atob(url!.split(',')[1]!), 'image/svg+xml')
  const [whole, part] = [...svg.querySelectorAll('path')].map(path => path.getAttribute('d')!)
  const middle = part!.slice(part!.indexOf('C'))
  expect(middle).not.toBe('')
  expect(whole).toContain(middle)
})

it('takes no time for what has no colour', async () => {
  const points = Array.from({ length: 20_000 }, () => 0)
  const kinds = Array.from({ length: points.length / 4 }, () => 0x0101_0101)
  const path = object(3, 1, points.length, 0x4000, ...points, ...kinds)
  const clear = Array.from({ length: 30_000 }, () => command(0x4014, plainColor | 1, 0)).flat()
  const shown = fillBox(blue!, 0, 0, 100, 100)
  expect(await colorsOf([[0.5, 0.5]], path, clear, shown)).toEqual(['0 0 255'])
})

it('draws pictures that come in parts, and writes texts', async () => {
  const pixels = [version, 1, 2, 1, 8, 0x26200a, 0, red!, blue!]
  const part = (from: number, to: number) => {
    const numbers = pixels.slice(from, to)
    const [type, size, length] = [
      0x4008 | (0x8504 << 16),
      numbers.length * 4 + 16,
      pixels.length * 4,
    ]
    return [type, size, length, numbers.length * 4, ...numbers]
  }
  const letters = [...'</text>'].map(letter => letter.charCodeAt(0))
  const words = [0, 2, 4].map(at => letters[at]! | (letters[at + 1]! << 16))
  const drawing = makeEmf([
    comment(header(0), part(0, 4)),
    comment(
      part(4, 9),
      command(0x401a, 4, 0, 2, ...floats(0, 0, 2, 1), ...floats(0, 0, 100, 100)),
      object(6, 5, float(10), 2, 0, 0, 0),
      command(0x401c, plainColor | 5, green!, 0, 7, ...floats(0, 0, 0, 0), ...words, letters[6]!),
    ),
  ])
  const url = (await imageUrl(drawing, 'a.emf'))!
  expect(
    await colorsAt(url, [
      [0.1, 0.9],
      [0.9, 0.9],
    ]),
  ).toEqual(['255 0 0', '0 0 255'])
  const svg = new DOMParser().parseFromString(atob(url.split(',')[1]!), 'image/svg+xml')
  expect([...svg.querySelectorAll('text')].map(text => text.textContent)).toEqual(['</text>'])
})

it('writes a picture once that it shows over and over, also as a texture', async () => {
  const side = 50
  const pixels = new Array<number>(side * side).fill(green!)
  const image = [version, 1, side, side, side * 4, 0x26200a, 0, ...pixels]
  const draw = command(0x401a, 4, 0, 2, ...floats(0, 0, side, side), ...floats(0, 0, 50, 50))
  const moved = (x: number) => [
    ...command(0x402a, 0, ...floats(1, 0, 0, 1, x, 50)),
    ...command(0x400a, 0, 5, 1, ...floats(0, 0, 10, 10)),
  ]
  const commands = Array.from({ length: 50 }, (_, at) => [...draw, ...moved(at)])
  const texture = object(1, 5, 2, 0, 0, ...image)
  const drawing = makeEmf([
    comment(header(0), object(5, 4, ...image.slice(1)), texture, ...commands),
  ])
  const url = (await imageUrl(drawing, 'a.emf'))!
  expect(url.length).toBeLessThan(pixels.length * 4 * 6)
  const places = [0.2, 0.55].map((y): [number, number] => [0.2, y])
  expect(await colorsAt(url, places)).toEqual(['0 255 0', '0 255 0'])
})

it('leaves out what is empty or damaged, and goes on', async () => {
  const wide = object(5, 4, 1, 2000, 2000, 0, 0x26200a, 0, red!)
  const emptyBitmap = [81, ...new Array<number>(10).fill(0), 80, 40, 120, 0, 0, 0, 0, 0, 40]
  const url = await imageUrl(
    makeEmf([
      comment(
        header(0),
        fillBox(blue!, 0, 0, 100, 100),
        wide,
        command(0x401a, 4, 0, 2, ...floats(0, 0, 9, 9), ...floats(0, 0, 100, 100)),
        // A slice of no size
        command(0x4010, plainColor, red!, ...floats(0, 0), ...floats(0, 0, 100, 100)),
        command(0x4004, 0),
      ),
      [...emptyBitmap, ...new Array<number>(20).fill(0)] as [number, ...number[]],
    ]),
    'a.emf',
  )
  expect(await colorsAt(url!, [[0.5, 0.5]])).toEqual(['0 0 255'])
})

it('draws outside of a region that a damaged picture was to fill', async () => {
  const emptyPicture = [version, 1, 0, 0, 0, 0x26200a, 0]
  const corner = [1, 0x1000_0000, ...floats(0, 0, 10, 10)]
  const colors = await colorsOf(
    [[0.5, 0.5]],
    object(1, 5, 2, 0, 0, ...emptyPicture),
    object(4, 6, ...corner),
    command(0x4013, 6, 5),
    fillBox(blue!, 0, 0, 100, 100),
  )
  expect(colors).toEqual(['0 0 255'])
})

it('cuts out what belongs to the second of two areas alone', async () => {
  const box = (...sides: number[]) => [0x1000_0000, ...floats(...sides)]
  const colors = await colorsOf(
    [
      [0.1, 0.5],
      [0.9, 0.5],
    ],
    object(4, 6, 2, 5, ...box(0, 0, 20, 100), ...box(80, 0, 20, 100)),
    // Without the region
    command(0x4034, (4 << 8) | 6, 0, 0),
    fillBox(blue!, 0, 0, 100, 100),
  )
  expect(colors).toEqual(['0 0 255', 'none'])
})

it('takes the older commands only where they are called for, or nothing else is there', async () => {
  const older = [
    [39, 1, 0, 0x0000ff, 0],
    [37, 1],
    [43, 0, 0, 100, 100],
  ] as const
  const colorOf = async (...records: Parameters<typeof makeEmf>[0]) =>
    (await colorsAt((await imageUrl(makeEmf(records), 'a.emf'))!, [[0.5, 0.5]]))[0]
  const blueBox = fillBox(blue!, 0, 0, 100, 100)
  expect(await colorOf(comment(header(1), blueBox), ...older)).toBe('0 0 255')
  expect(await colorOf(comment(header(1)), ...older)).toBe('255 0 0')
  expect(await colorOf(comment(header(0), blueBox, command(0x4004, 0)), ...older)).toBe('255 0 0')
})

/** Shows the drawing of the older kind, whose bytes are filled up to whole numbers, in a box. */
const showDrawing = (drawing: Uint8Array, ...box: number[]) => {
  const whole = new Uint8Array(Math.ceil(drawing.length / 4) * 4)
  whole.set(drawing)
  const numbers = new Int32Array(whole.buffer)
  return [
    object(5, 4, 2, 3, drawing.length, ...numbers),
    command(0x401b, 4, 0, 2, ...floats(0, 0, 5, 5), 3, ...floats(...box)),
  ]
}

it('draws the drawings that a drawing brings along, each with names of its own', async () => {
  const gradient = (color: number) => {
    const brush = [4, 0, 4, ...floats(0, 0, 100, 100), color, color, 0, 0]
    return [object(1, 2, ...brush), command(0x400a, 0, 2, 1, ...floats(0, 0, 100, 100))]
  }
  const inner = makeEmf([comment(header(0), ...gradient(red!))])
  const older = makeWmf([
    [0x02fc, 0, 0x00ff, 0, 0],
    [0x012d, 0],
    [0x041b, 100, 100, 0, 0],
  ])
  // Its header is two bytes longer there.
  const padded = Uint8Array.of(...older.subarray(0, 22), 0, 0, ...older.subarray(22))
  const colors = await colorsOf(
    [
      [0.25, 0.25],
      [0.75, 0.25],
      [0.25, 0.75],
      [0.75, 0.75],
    ],
    ...gradient(blue!),
    ...showDrawing(inner, 0, 0, 50, 0, 0, 50),
    ...showDrawing(padded, 50, 50, 100, 50, 50, 100),
  )
  expect(colors).toEqual(['255 0 0', '0 0 255', '0 0 255', '255 0 0'])
})

it('ends where drawings lie in each other without end', async () => {
  let drawing = makeEmf([comment(header(0), fillBox(red!, 0, 0, 100, 100))])
  for (let depth = 0; depth < 50; depth++) {
    const box = fillBox(blue!, 0, 0, 10, 10)
    drawing = makeEmf([comment(header(0), box, ...showDrawing(drawing, 0, 0, 100, 0, 0, 100))])
  }
  const places: [number, number][] = [
    [0.05, 0.05],
    [0.5, 0.5],
  ]
  expect(await colorsAt((await imageUrl(drawing, 'a.emf'))!, places)).toEqual(['0 0 255', 'none'])
})
