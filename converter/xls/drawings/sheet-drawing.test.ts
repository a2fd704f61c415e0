/*
 * Checks how drawings get from the bytes of a workbook to the converted sheet. The helpers build
 * nested drawing records, cut them into workbook records and put objects between them, as
 * `SheetDrawing` expects. The tests then open such a workbook and look at the resulting pictures,
 * controls and charts, some of them down to the SVG that is drawn.
 */
import { expect, it } from 'vitest'
import { itInTestFonts } from '#common/testing/in-test-fonts.ts'
import { option } from '../../art/option-numbers.ts'
import { recordType } from '../../art/records.ts'
import { ReadingBudget } from '../../container/reading-budget.ts'
import { FileImages } from '../../images/file-images.ts'
import { convertXlsx } from '../../xlsx/convert-xlsx.ts'
import { ChartRecordType } from '../charts/chart-records.ts'
import { buildWorkbook } from '../open-xls.ts'
import { RecordType } from '../records.ts'
import {
  cell,
  double,
  end,
  latin,
  makeWorkbook,
  openWorkbook,
  record,
  start,
  u16,
  u32,
} from '../testing/build-xls.ts'

/**
 * A drawing record: the instance above four bits that are all set, then the type, the length and
 * the content. Instance 1 gives 0x1f. The head takes 8 bytes, which the sizes below count on.
 */
const art = (type: number, instance: number, ...content: number[]) => [
  ...u16((instance << 4) | 15),
  ...[...u16(type), ...u32(content.length), ...content],
]

/** From the middle of column B to the beginning of D, in rows 2 to 4. */
const place = art(recordType.place, 0, ...[0, 1, 512, 1, 0, 3, 0, 4, 128].flatMap(u16))
const shape = (preset: number, ...options: [number, number][]) => shapeAt(place, preset, ...options)
/**
 * The number of options goes into the instance of their record, and each takes 6 bytes. `role` has
 * to stay last: an object is found by the place in the stream where this record ends, and
 * `drawing` puts the object right there.
 */
const shapeAt = (at: number[], preset: number, ...options: [number, number][]) =>
  art(
    recordType.shape,
    0,
    ...art(recordType.shapeHead, preset, ...u32(9), ...u32(0)),
    ...art(
      recordType.options,
      options.length,
      ...options.flatMap(([id, value]) => [...u16(id), ...u32(value)]),
    ),
    ...at,
    ...art(recordType.role, 0),
  )
/**
 * The first part has 18 bytes: kind, id and flags in two bytes each, then 12 unused ones. Further
 * parts follow in `parts`, with their own numbers and lengths.
 */
const object = (kind: number, flags = 0, ...parts: number[]) =>
  record(
    RecordType.object,
    ...[0x15, 18, kind, 1, flags].flatMap(u16),
    ...new Array<number>(12).fill(0),
    ...parts,
  )

/** The drawing pauses behind each shape to tell its object. */
function drawing(...shapes: (readonly [shape: number[], ...object: number[]])[]): number[] {
  // The first shape of a group describes the group itself, so the shapes of the sheet come after
  // it.
  const group = art(
    recordType.shape,
    0,
    ...art(recordType.groupSpace, 0, ...new Array<number>(16).fill(0)),
    ...art(recordType.shapeHead, 0, ...u32(1), ...u32(5)),
  )
  const all = shapes.flatMap(([one]) => one)
  // The lengths in the outer heads must cover all shapes, though these are stored in later
  // records. So the whole stream is built first and then cut.
  const members = art(recordType.group, 0, ...group, ...all)
  const whole = art(recordType.drawing, 0, ...members)
  // What comes before the shapes: 8 bytes each for the heads of the drawing and the group, and 48
  // for the group's own shape. Of these 64 bytes, 20 go into the first record and 44 into its
  // continuation.
  const head = whole.slice(0, whole.length - all.length)
  // The first piece goes on in a further record.
  const first = [
    ...record(RecordType.drawing, ...head.slice(0, 20)),
    ...record(RecordType.continuation, ...head.slice(20)),
  ]
  // Records of objects don't count as bytes of the stream. When an object is read, the size so far
  // is therefore the end of the shape before it.
  return [
    ...first,
    ...shapes.flatMap(([one, ...others]) => [...record(RecordType.drawing, ...one), ...others]),
  ]
}

const pixel = [
  ...[
    137, 80, 78, 71, 13, 10, 26, 10, 0, 0, 0, 13, 73, 72, 68, 82, 0, 0, 0, 1, 0, 0, 0, 1, 8, 6, 0,
  ],
  ...[0, 0, 31, 21, 196, 137, 0, 0, 0, 0, 73, 69, 78, 68, 174, 66, 96, 130],
]
/**
 * The one picture of the workbook, which `[option.picture, 1]` refers to.
 */
const pictures = record(
  RecordType.pictures,
  ...art(
    recordType.allDrawings,
    0,
    ...art(
      recordType.pictures,
      1,
      ...art(0xf01e, 0x6e0, ...new Array<number>(17).fill(0), ...pixel),
    ),
  ),
)

itInTestFonts(
  'puts pictures between their cells, and leaves out what the program draws itself',
  () => {
    // The picture stands between a note and a drop-down list that the program shows itself, so an
    // object matched to the wrong shape would change the result.
    const picture = shape(75, [option.picture, 1])
    const note = shape(202)
    const content = openWorkbook(
      drawing([note, ...object(25)], [picture, ...object(8)], [note, ...object(20, 0x100)]),
      [],
      pictures,
    )
    // The 512 and 128 in `place` come out as offsets of 32 and 8.5.
    expect(content.sh_1!.drawing).toEqual([
      {
        id: 'd1',
        type: 'img',
        path: 'image1',
        pos: {
          type: 2,
          from: { col: 1, colOffset: 32, row: 1, rowOffset: 0 },
          to: { col: 3, colOffset: 0, row: 4, rowOffset: expect.closeTo(8.5) },
        },
      },
    ])
  },
)

type Content = { content: { sh_1: { drawing: { path: string }[] } } }

it('draws check boxes and option buttons with their marks', async () => {
  // Part 0x12 with 8 bytes, of which the first two say whether the control is checked. The four
  // zeros added behind it below are the empty last part.
  const checked = (isOn: number) => [0x12, 8, isOn, 0, 0, 0].flatMap(u16)
  const file = buildWorkbook(
    makeWorkbook(
      drawing(
        [shape(201), ...object(11, 0, ...checked(1), 0, 0, 0, 0)],
        [shape(201), ...object(12, 0, ...checked(0), 0, 0, 0, 0)],
      ),
    ),
    new ReadingBudget(),
  )
  const images = new FileImages(file)
  const { content } = convertXlsx(file, images) as unknown as Content
  const urls = await Promise.all(content.sh_1.drawing.map(({ path }) => images.urlOf(path)))
  const marks = urls.map(url => {
    // The picture is a data URL, with its SVG in base64 behind the comma.
    const svg = new DOMParser().parseFromString(atob(url!.split(',')[1]!), 'image/svg+xml')
    return [...svg.querySelectorAll('path, circle')].map(({ localName }) => localName)
  })
  // The check box is on and the option button off, which leaves a lone circle for the latter.
  expect(marks).toEqual([['path', 'path'], ['circle']])
})

it('draws controls for macros, whose titles have a place of their own', async () => {
  const name = latin('Forms.Label.1')
  // Laid out as `readControlPlace` reads it: the size of an empty formula, 4 unused bytes, the
  // mark, the length of the name, an unused byte, and the text with a byte before its letters.
  const source = [...u16(0), ...u32(0), 3, name.length, 0, 0, ...name]
  const label = [...u16(0x200), ...u16(12), ...u32(8), ...u32(0x80000002), ...latin('Up'), 0, 0]
  const usualFont = [...u16(0x200), ...u16(4), ...u32(0)]
  const controls = Uint8Array.from([...new Array<number>(16).fill(0), ...label, ...usualFont])
  // First the 23 bytes of `source` behind their length, then where the control begins in
  // `controls` and its size: 0 and 40, which is 16 + 16 + 8.
  const place = [...u16(source.length), ...source, ...u32(0), ...u32(controls.length)]
  // Part 8 has to precede part 9, which is read only after the flags have marked the control as
  // stored. 0x31 contains both bits of 0x30.
  const parts = [...[8, 2, 0x31, 9, place.length].flatMap(u16), ...place]
  const stream = makeWorkbook(drawing([shape(201), ...object(8, 0, ...parts)]))
  const file = buildWorkbook(stream, new ReadingBudget(), controls)
  const images = new FileImages(file)
  const { content } = convertXlsx(file, images) as unknown as Content
  const [url] = await Promise.all(content.sh_1.drawing.map(({ path }) => images.urlOf(path)))
  // The title comes from `controls`, as the shape has no text of its own in the drawing.
  expect(atob(url!.split(',')[1]!)).toContain('>Up<')
})

it('goes on with a long drawing behind an object', () => {
  const picture = shape(75, [option.picture, 1])
  const records = drawing([shape(202), ...object(25)], [picture, ...object(8)])
  // Where the last drawing record begins: before the object, the picture and the record's own 4
  // bytes of type and length. Changing its type makes it a continuation of the first object's
  // record, so `readObject` must pass the rest on to the stream.
  const second = records.length - object(8).length - picture.length - 4
  records.splice(second, 2, ...u16(RecordType.continuation))
  const content = openWorkbook(records, [], pictures)
  expect(content.sh_1!.drawing).toMatchObject([{ type: 'img' }])
})

const chartRecord = (type: number, ...data: number[]) => record(type, ...data)
/**
 * Begin and end enclose the records that belong to the one before them.
 */
const block = (...records: number[][]) => [
  ...record(ChartRecordType.begin),
  ...records.flat(),
  ...record(ChartRecordType.end),
]
/**
 * Part 0 is the name of a series, 1 its values and 2 its categories. Without tokens the part
 * refers to no cells, as for the name here, which `seriesText` gives.
 */
const source = (part: number, ...tokens: number[]) =>
  chartRecord(
    ChartRecordType.source,
    ...[part, 2, ...u16(0), ...u16(0), ...u16(tokens.length), ...tokens],
  )
/** Cells of column A or B of the second sheet. */
const area = (col: number) => [0x3b, ...[0, 0, 1, col, col].flatMap(u16)]

/** Over a chart, which has 4000 places each way. */
const inMiddle = art(recordType.place, 0, ...u16(0), ...[1000, 1000, 3000, 3000].flatMap(u32))

itInTestFonts(
  'draws charts with their copy of the values, which follow the cells, and what lies over them',
  () => {
    // The chart stands within the records of the sheet, from its own start to its end. Its copy of
    // the values comes in two groups, numbers behind kind 1 and names behind kind 2, and a drawing
    // of its own follows them.
    const chart = [
      ...start(0x20),
      ...chartRecord(ChartRecordType.chart, ...new Array<number>(16).fill(0)),
      ...block(
        [
          ...chartRecord(ChartRecordType.series, ...[3, 1, 2, 2, 1, 0].flatMap(u16)),
          ...block(
            source(0),
            chartRecord(ChartRecordType.seriesText, 0, 0, 5, 0, ...latin('Sales')),
            source(1, ...area(1)),
            source(2, ...area(0)),
            chartRecord(ChartRecordType.groupOfSeries, 0, 0),
          ),
        ],
        [
          ...chartRecord(ChartRecordType.axes, ...new Array<number>(18).fill(0)),
          ...block([
            ...chartRecord(ChartRecordType.group, ...new Array<number>(20).fill(0)),
            ...block(chartRecord(ChartRecordType.bars, ...[0, 50, 3].flatMap(u16))),
          ]),
        ],
      ),
      ...chartRecord(ChartRecordType.cacheKind, ...u16(1)),
      ...record(RecordType.number, ...cell(0, 0), ...double(7)),
      ...record(RecordType.number, ...cell(1, 0), ...double(8)),
      ...chartRecord(ChartRecordType.cacheKind, ...u16(2)),
      ...record(RecordType.label, ...cell(0, 0), ...u16(1), 0, ...latin('a')),
      ...record(RecordType.label, ...cell(1, 0), ...u16(1), 0, ...latin('b')),
      ...drawing([shapeAt(inMiddle, 1), ...object(2)]),
      ...end,
    ]
    // The chart comes right behind its object, as it is assigned to the last one read. The cell
    // after it holds 1, unlike the 7 in the chart's copy at the same place, so a mix-up would
    // show.
    const content = openWorkbook([
      ...drawing([shape(201), ...object(5), ...chart]),
      ...record(RecordType.number, ...cell(0, 0), ...double(1)),
    ])
    // The shape over the chart begins at 1000 of 4000, a quarter of the way in, so it starts
    // further right in column B than the chart with its offset of 32.
    expect(content.sh_1!.drawing).toMatchObject([
      {
        type: 'chart',
        chartObj: {
          ...{ chartType: 'bar', barDir: 'bar', grouping: 'stacked', gapWidth: 50 },
          ownData: [
            ['', 'a', 'b'],
            ['Sales', 7, 8],
          ],
          plotArea: { series: [{ color: '#9999ff' }] },
        },
      },
      { type: 'img', pos: { from: { col: 1, colOffset: 55.5, row: 1 } } },
    ])
    // Besides the copied values, the chart keeps the reference to its cells: `area(1)` is column
    // B, rows 1 and 2.
    expect(JSON.stringify(content.sh_1!.drawing)).toContain("'Two'!$B$1:$B$2")
    // What follows the chart belongs to the sheet again.
    expect(content.sh_1!.cells[0]![0]!.v).toBe(1)
  },
)
