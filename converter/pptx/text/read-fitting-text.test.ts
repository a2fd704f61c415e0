/*
 * Checks when converted text is drawn smaller than its file says, and by how much. The tests build
 * a slide from markup, convert it and read the letter size in pt from the marks of the first text,
 * or the line box of a paragraph. Many of them run the same text in the fonts `Nowhere` and
 * `Arial`, or in boxes of different heights, so that one case must shrink and its twin must keep
 * its size. Places and widths are in px, sizes in the markup in hundredths of a point.
 */
import { expect, it } from 'vitest'
import { itInTestFonts } from '#common/testing/in-test-fonts.ts'
import type { LineBox } from '#common/text/lines/line-box.ts'
import type { NodeJson } from '../../document-json.ts'
import { markedSize } from '../../fonts/size-mark.ts'
import { convertDeck, nodesOfType, place, shape } from '../testing/convert-deck.ts'

/** A little longer than the box is wide. */
const sentence = 'The people of the town had not seen it'

/** The size (pt) of a text of 18 pt in a box that is as high as one line. */
function sizeOf(
  font: string,
  text: string,
  settings = '<a:spAutoFit/>',
  below = '',
  height = 39,
): number {
  // A height of 39 is made for this size: 18 pt are 24 px, a line of 1.2 times that is 28.8 px,
  // and the box keeps 4.8 px free above and below, 38.4 px in all.
  const run = `<a:p><a:r><a:rPr sz="1800"><a:latin typeface="${font}"/></a:rPr><a:t>${text}</a:t></a:r></a:p>`
  const box = shape(place(0, 0, 400, height), run + below)
  const { objects } = convertDeck({
    slides: [box.replace('<a:bodyPr/>', `<a:bodyPr>${settings}</a:bodyPr>`)],
  })
  // Reads only the first text of the last object, so what `below` adds can change the result but
  // is never measured itself.
  return letterSize(objects().at(-1)!)
}

/** pt, of the first text */
const letterSize = (object: NodeJson): number => markedSize(nodesOfType(object, 'text')[0]!.marks)!

const boxOf = ({ attrs }: NodeJson) => attrs!.lineBox as LineBox

it('draws text smaller that has a line more than its author saw', () => {
  expect(sizeOf('Nowhere', sentence)).toBeLessThan(18)
  expect(sizeOf('Arial', sentence)).toBe(18)
  expect(sizeOf('Arial', 'שלום לכל האנשים שגרים בעיר הזאת מאז')).toBeLessThan(18)
  // Without a word of it, the box may have been too low for its author, too: so it was where fewer lines don't help.
  expect(sizeOf('Nowhere', sentence, '')).toBeLessThan(18)
  // Two paragraphs are too high for the box, but each has a single line already, so smaller
  // letters would save none.
  expect(sizeOf('Nowhere', 'The people', '', '<a:p><a:r><a:t>a</a:t></a:r></a:p>')).toBe(18)
  expect(sizeOf('Nowhere', 'The people', '<a:spAutoFit/>', '<a:p/><a:p/>')).toBe(18)
  // A full stop makes no line longer.
  const stop =
    '<a:p><a:r><a:rPr sz="1800"><a:latin typeface="Nowhere"/></a:rPr><a:t>.</a:t></a:r></a:p>'
  // 68 px hold two lines: 2 × 28.8 + 9.6 = 67.2. The second paragraph, in the other font, is too
  // short for that font to cost it a line.
  expect(sizeOf('Arial', sentence, '<a:spAutoFit/>', stop, 68)).toBe(18)
  // Half of a line is too high.
  expect(sizeOf('Nowhere', sentence, '<a:spAutoFit/>', '', 54)).toBe(18)
  // It can't ever have fitted.
  expect(sizeOf('Nowhere', sentence.repeat(5))).toBe(18)
})

it('breaks no word in a box that was measured as high as one line', () => {
  // 45 letters without a space, which can only be kept in one line by making them smaller, here to
  // less than 88 % of their size.
  const word = `${'Nonindustrialisation'.repeat(2)}andso`
  expect(sizeOf('Nowhere', word)).toBeLessThan(18 * 0.88)
  expect(sizeOf('Arial', word)).toBe(18)
  // Nobody has measured it.
  expect(sizeOf('Nowhere', word, '')).toBe(18)
})

it('keeps a line to the width that its box was given for it', () => {
  // With `wrap="none"` the line doesn't break at the side of the box, so the width matters only as
  // a measure of how long the line once was.
  const sizeIn = (width: number, fit: string, height = 39) => {
    const run = `<a:p><a:r><a:rPr sz="1800"><a:latin typeface="Nowhere"/></a:rPr><a:t>${sentence}</a:t></a:r></a:p>`
    const settings = `<a:bodyPr wrap="none">${fit}</a:bodyPr>`
    const box = shape(place(0, 0, width, height), run).replace('<a:bodyPr/>', settings)
    return letterSize(convertDeck({ slides: [box] }).objects()[0]!)
  }
  // The same box without `a:spAutoFit` keeps its 18 pt, as its width then says nothing of the
  // text.
  expect(sizeIn(320, '<a:spAutoFit/>')).toBeLessThan(16)
  expect(sizeIn(320, '')).toBe(18)
  // Nobody has measured the text: its box is higher than the line, or narrower than in any font.
  expect(sizeIn(320, '<a:spAutoFit/>', 60)).toBe(18)
  expect(sizeIn(100, '<a:spAutoFit/>')).toBe(18)
})

// Both distances in a row are equal at 18 pt, where a line has 1.2 × 18 = 21.6 pt: half of it is
// 10.8 pt, written 1080, and one and a half are 32.4 pt, written 3240.
it.each([
  ['gaps', 'spcBef', 50_000, 1080],
  ['lines', 'lnSpc', 150_000, 3240],
])('shrinks %s that are in points together with the letters', (_, name, share, points) => {
  const sizeWith = (distance: string) => {
    const paragraph = `<a:p><a:pPr><a:${name}>${distance}</a:${name}></a:pPr><a:r><a:t>Short</a:t></a:r></a:p>`
    const settings = '<a:bodyPr><a:normAutofit/></a:bodyPr>'
    const box = shape(place(0, 0, 400, 200), paragraph.repeat(10)).replace('<a:bodyPr/>', settings)
    return letterSize(convertDeck({ slides: [box] }).objects()[0]!)
  }
  const inShares = sizeWith(`<a:spcPct val="${share}"/>`)
  expect(inShares).toBeLessThan(13)
  // A share shrinks with the letters by itself. Points that stayed as they are would take more of
  // the box and force smaller letters, so the sizes may differ by less than 0.5 pt only.
  expect(sizeWith(`<a:spcPts val="${points}"/>`)).toBeCloseTo(inShares, 0)
})

it('shrinks text that is to fit its box where its program has left that to others', () => {
  const long = sentence.repeat(3)
  expect(sizeOf('Arial', long, '<a:normAutofit/>', '', 60)).toBeLessThan(14)
  // The sentence may take two lines here, as 68 px have room for both.
  expect(sizeOf('Arial', sentence, '<a:normAutofit/>', '', 68)).toBe(18)
  // It has been shrunk already.
  expect(sizeOf('Arial', long, '<a:normAutofit fontScale="90000"/>', '', 60)).toBe(16)
  expect(sizeOf('Arial', long, '<a:noAutofit/>', '', 60)).toBe(18)
})

it.each([
  ['<a:normAutofit/>', true],
  // How far the layout's own text was shrunk says nothing of others.
  ['<a:normAutofit fontScale="50000"/>', false],
])('shrinks the text of a placeholder where its layout says so: %s', (fit, shrinks) => {
  // The same placeholder stands on the layout and on the slide, joined by its type and index. The
  // slide's own `a:bodyPr` is left empty, so that the setting can only come from the layout.
  const body = (text: string, settings: string) =>
    shape(place(0, 0, 400, 60), text, '<p:ph type="body" idx="1"/>').replace(
      '<a:bodyPr/>',
      `<a:bodyPr>${settings}</a:bodyPr>`,
    )
  const run = `<a:p><a:r><a:rPr sz="1800"/><a:t>${sentence.repeat(3)}</a:t></a:r></a:p>`
  const { objects } = convertDeck({ slides: [body(run, '')], layout: body('', fit) })
  expect(letterSize(objects()[0]!) < 18).toBe(shrinks)
})

it('sets lines as close as the file says only where the text is too high otherwise', () => {
  const lineHeightIn = (height: number) => {
    const text = `<a:p><a:r><a:rPr sz="1800"/><a:t>${sentence.repeat(3)}</a:t></a:r></a:p>`
    const settings = '<a:bodyPr><a:normAutofit lnSpcReduction="20000"/></a:bodyPr>'
    const { objects } = convertDeck({
      slides: [shape(place(0, 0, 400, height), text).replace('<a:bodyPr/>', settings)],
    })
    const { height: line, size } = boxOf(nodesOfType(objects()[0]!, 'paragraph')[0]!)
    // Divided by the size, so that smaller letters in the lower box don't pass for closer lines.
    return line / size!
  }
  // The reduction by 20 % leaves 0.8 of a line in the low box. The expected ratio is about 0.92,
  // with a tolerance of 0.05.
  expect(lineHeightIn(100) / lineHeightIn(200)).toBeCloseTo(0.8 / 0.87, 1)
  expect(lineHeightIn(100)).toBeLessThan(lineHeightIn(200))
})

it('sets lines as close as the file says in decks whose lines are closer than single ones', () => {
  // One sentence in a box 300 px high leaves much room, so the lines aren't set closer for want of
  // height.
  const lineHeightWith = (share: number, fit: string) => {
    const spacing = `<a:pPr><a:lnSpc><a:spcPct val="${share}"/></a:lnSpc></a:pPr>`
    const text = `<a:p>${spacing}<a:r><a:rPr sz="2800"/><a:t>${sentence}</a:t></a:r></a:p>`
    const { objects } = convertDeck({
      slides: [
        shape(place(0, 0, 400, 300), text).replace('<a:bodyPr/>', `<a:bodyPr>${fit}</a:bodyPr>`),
      ],
    })
    return boxOf(nodesOfType(objects()[0]!, 'paragraph')[0]!).height
  }
  const closer = '<a:normAutofit lnSpcReduction="10000"/>'
  // The reduction is a share of the spacing, not taken off it: 90 % × 0.9 = 81 %, where a
  // subtraction would give 80 %.
  expect(lineHeightWith(90_000, closer)).toBe(lineHeightWith(81_000, ''))
})

it('draws text smaller whose longest word would be broken, in boxes and tables', () => {
  // About 117 px wide, in boxes that leave 112.
  const text = (font: string) =>
    `<a:p><a:r><a:rPr sz="1800"><a:latin typeface="${font}"/></a:rPr><a:t>Everywhere</a:t></a:r></a:p>`
  const cell = (
    font: string,
  ) => `<p:graphicFrame>${place(0, 0, 131, 50).replaceAll('a:xfrm', 'p:xfrm')}
    <a:graphic><a:graphicData><a:tbl><a:tblGrid><a:gridCol w="${131 * 9525}"/></a:tblGrid><a:tr h="400000">
    <a:tc><a:txBody><a:bodyPr/>${text(font)}</a:txBody></a:tc></a:tr></a:tbl></a:graphicData></a:graphic></p:graphicFrame>`
  // Gives two sizes for each font, that of the shape and that of the table cell. Both are 131 px
  // wide, and the sides take 19.2 px of that.
  const sizes = ['Nowhere', 'Arial'].map(font => {
    const { objects } = convertDeck({
      slides: [shape(place(0, 0, 131, 100), text(font)) + cell(font)],
    })
    return objects().map(letterSize)
  })
  expect(sizes[1]).toEqual([18, 18])
  for (const size of sizes[0]!) expect(size).toBeLessThan(18)
})

it('keeps the last word in a line that its author ended by hand, and in a title of one line', () => {
  const size = (font: string, text: string, further = 1) => {
    const run = `<a:r><a:rPr sz="3600"><a:latin typeface="${font}"/></a:rPr><a:t>${text}</a:t></a:r>`
    // `repeat` applies only to the break and the run behind it, so 0 gives a title of one line and
    // 1 gives two lines with a break between them.
    const lines = run + `<a:br/>${run}`.repeat(further)
    const title = shape(place(0, 0, 830, 400), `<a:p>${lines}</a:p>`)
    const { objects } = convertDeck({ slides: [title] })
    return letterSize(objects()[0]!)
  }
  for (const further of [0, 1]) {
    expect(size('Nowhere', sentence, further)).toBeLessThan(36)
    // The lower bound matters as well: the sentence is only a little too long, so it may lose no
    // more than 1.5 of its 36 pt.
    expect(size('Nowhere', sentence, further)).toBeGreaterThan(34.5)
  }
  expect(size('Arial', sentence)).toBe(36)
  // So much longer that it had two lines for its author, too.
  expect(size('Nowhere', `${sentence} yet`)).toBe(36)
})

it('shows bent letters as a picture, and before it the same text unseen, to be selected', () => {
  // The underline is there to be dropped: the last check of the marks would prove nothing with a
  // plain text.
  const text = '<a:p><a:r><a:rPr u="sng" sz="2000"/><a:t>Fair</a:t></a:r></a:p>'
  const arched = (content: string) => {
    const box = shape(place(0, 0, 400, 200), content)
    const settings = '<a:bodyPr><a:prstTxWarp prst="textArchUp"/></a:bodyPr>'
    return convertDeck({ slides: [box.replace('<a:bodyPr/>', settings)] }).objects()
  }
  // The order counts: the picture comes first and the unseen words after it, so they lie on top,
  // where they can be selected.
  const [picture, words] = arched(text)
  expect(picture!.type).toBe('image_box')
  const { marks = [] } = nodesOfType(words!, 'text')[0]!
  expect(marks.find(({ _ }) => _ === 'text_gradient')?.value).toContain('#00000000')
  expect(marks.some(({ _ }) => _ === 'underline')).toBe(false)
  // One by one, joined letters could not be read.
  expect(arched(text.replace('Fair', 'سوق')).map(({ type }) => type)).toEqual(['text_box'])
})

it('draws lettering that is stretched over its box as large as it fits there', () => {
  const warped = (form: string) =>
    sizeOf('Arial', 'Hello', `<a:prstTxWarp prst="${form}"/>`, '', 100)
  // Here the letters grow from 18 pt to fill 100 px. `textNoShape` names no form to stretch to, so
  // they keep their size.
  expect(warped('textPlain')).toBeGreaterThan(40)
  expect(warped('textNoShape')).toBe(18)
  // Letters are as high as a low box, though their line is higher.
  expect(sizeOf('Arial', 'Hello', '<a:prstTxWarp prst="textPlain"/>', '', 30)).toBe(21.25)
  const low = (text: string) => sizeOf('Arial', text, '<a:prstTxWarp prst="textPlain"/>', '', 30)
  // Cyrillic letters of the same heights as Latin ones, a capital and two that reach below the
  // baseline, must give the same size.
  expect(low('Пру')).toBe(low('Pyp'))
  // These are higher than capitals, and wider.
  expect(sizeOf('Arial', '你好', '<a:prstTxWarp prst="textPlain"/>', '', 30)).toBeLessThan(16)
})

it.each([
  [300, false],
  // About 60 px of the text lie below the box, and some of it below the page.
  [430, true],
  // The box leaves the page, so its author saw the text leave it, too.
  [500, false],
])(
  'draws text smaller whose last lines would be cut by the end of the page: %i',
  (top, shrinks) => {
    const run = `<a:p><a:r><a:rPr sz="1800"/><a:t>${sentence.repeat(3)}</a:t></a:r></a:p>`
    const { objects } = convertDeck({ slides: [shape(place(0, top, 400, 60), run)] })
    // At 300 the text runs out of its box, too, but ends well above the foot of the page, so
    // nothing is lost.
    expect(letterSize(objects()[0]!) < 18).toBe(shrinks)
  },
)

itInTestFonts('draws text that would be cut no smaller than it must be', () => {
  const words = 'Hello world, hello everybody'
  const context = new OffscreenCanvas(1, 1).getContext('2d')!
  context.font = '32px Arial'
  // It fits in one line at 95 % of 24 pt.
  const width = 0.954 * context.measureText(words).width + 19.2
  const run = `<a:p><a:r><a:rPr sz="2400"><a:latin typeface="Arial"/></a:rPr><a:t>${words}</a:t></a:r></a:p>`
  const { objects } = convertDeck({ slides: [shape(place(0, 485, width, 45), run)] })
  // 24 × 0.95 = 22.8, so the search must stop at the first share that fits.
  expect(letterSize(objects()[0]!)).toBe(22.8)
})

it('counts large letters only for the line that they stand in', () => {
  // The large letter comes first, so it is the one whose size `letterSize` reads.
  const large = '<a:p><a:r><a:rPr sz="3600"/><a:t>A</a:t></a:r>'
  const text = `${large}<a:r><a:rPr sz="1800"/><a:t> ${sentence.repeat(3)}</a:t></a:r></a:p>`
  // A line of 58 px and three of 29
  const box = shape(place(0, 0, 400, 170), text).replace(
    '<a:bodyPr/>',
    '<a:bodyPr><a:normAutofit/></a:bodyPr>',
  )
  const { objects } = convertDeck({ slides: [box] })
  // The lines need about 58 + 3 × 29 = 145 px, and 155 px with the room above and below. Four
  // lines as high as the first would need some 240 px and make the text shrink.
  expect(letterSize(objects()[0]!)).toBe(36)
})

itInTestFonts.each(['<a:spAutoFit/>', ''])(
  'keeps the words of a label together that are a hair too long, in any font: %j',
  fit => {
    const run =
      '<a:p><a:r><a:rPr sz="1800"><a:latin typeface="Arial"/></a:rPr><a:t>Hello world</a:t></a:r></a:p>'
    const context = new OffscreenCanvas(1, 1).getContext('2d')!
    context.font = '24px Arial'
    const { width } = context.measureText('Hello world')
    const sizeIn = (height: number, missing: number) => {
      // `missing` is how many px the box is too narrow for the words in one line, beyond the 19.2
      // px at its sides.
      const box = shape(place(0, 0, width + 19.2 - missing, height), run)
      const { objects } = convertDeck({
        slides: [box.replace('<a:bodyPr/>', `<a:bodyPr>${fit}</a:bodyPr>`)],
      })
      return letterSize(objects()[0]!)
    }
    // 17.64 is 98 % of 18 pt, enough to win back 1.5 px. For 4 px the letters would have to shrink
    // more, so the label may break instead.
    expect(sizeIn(39, 1.5)).toBe(17.64)
    // It had two lines for its author, too.
    expect(sizeIn(68, 1.5)).toBe(18)
    expect(sizeIn(39, 4)).toBe(18)
  },
)

it('keeps a paragraph in one line whose further lines would cover each other', () => {
  const size = (spacing: string) => {
    // `spacing` leaves its attribute open, and the quote behind it in the template closes it.
    const text = `<a:p><a:pPr><a:lnSpc><a:${spacing}"/></a:lnSpc></a:pPr><a:r><a:rPr sz="1800"><a:latin typeface="Nowhere"/></a:rPr><a:t>${sentence}</a:t></a:r></a:p>`
    const { objects } = convertDeck({ slides: [shape(place(0, 0, 400, 300), text)] })
    return letterSize(objects()[0]!)
  }
  expect(size('spcPct val="50000')).toBeLessThan(18)
  expect(size('spcPct val="100000')).toBe(18)
  expect(size('spcPts val="1000')).toBeLessThan(18)
  expect(size('spcPts val="2000')).toBe(18)
})

it.each([
  ['ends with empty lines', 'anchor="t"', 250, '<a:br/><a:br/><a:br/>', false],
  ['runs out of the slide at its foot', 'anchor="t"', 485, sentence, true],
  ['runs out of the slide at its top', 'anchor="b"', 0, sentence, true],
])(
  'draws text smaller only where some of it would be lost: %s',
  (_, anchor, top, more, shrinks) => {
    // A `more` that is markup goes into the paragraph as it is, other text gets a run of its own.
    // The sentence makes a second line, and two lines need about 67 px, more than the 55 px of the
    // box.
    const text = `<a:p><a:r><a:t>${sentence.slice(0, 30)} </a:t></a:r>${more.startsWith('<') ? more : `<a:r><a:t>${more}</a:t></a:r>`}</a:p>`
    // Only the case with empty lines asks for shrinking, and still must not shrink: what runs out
    // of its box there has no letters.
    const fit = more.startsWith('<') ? '<a:normAutofit/>' : ''
    const box = shape(place(0, top, 400, 55), text).replace(
      '<a:bodyPr/>',
      `<a:bodyPr ${anchor}>${fit}</a:bodyPr>`,
    )
    const { objects } = convertDeck({ slides: [box] })
    expect(letterSize(objects()[0]!) < 18).toBe(shrinks)
  },
)

it('leaves no room below a line of double spacing', () => {
  const line = (spacing: number) =>
    `<a:p><a:pPr><a:lnSpc><a:spcPct val="${spacing}"/></a:lnSpc></a:pPr><a:r><a:t>a</a:t></a:r></a:p>`
  const { objects } = convertDeck({
    slides: [shape(place(0, 0, 400, 300), line(200_000) + line(100_000))],
  })
  const boxes = nodesOfType(objects()[0]!, 'paragraph').map(boxOf)
  const [double, single] = boxes.map(({ height, baseline }) => height - baseline)
  // The double line is twice as high, yet has as much below its baseline as the single one, so the
  // added room is all above the letters.
  expect(boxes[0]!.height).toBe(2 * boxes[1]!.height)
  expect(double).toBeCloseTo(single!, 1)
})

it('keeps Arabic words whole, whatever font they name', () => {
  const word = 'استراتژی‌های'
  const context = new OffscreenCanvas(1, 1).getContext('2d')!
  context.font = '24px Arial'
  const { width } = context.measureText(word)
  const run = `<a:p><a:r><a:rPr sz="1800"><a:latin typeface="Arial"/></a:rPr><a:t>${word}</a:t></a:r></a:p>`
  // The box is 3 px too narrow for the word but has height for more lines, so only the wish not to
  // break the word can make it smaller.
  const { objects } = convertDeck({ slides: [shape(place(0, 0, width + 19.2 - 3, 100), run)] })
  expect(letterSize(objects()[0]!)).toBeLessThan(18)
})
