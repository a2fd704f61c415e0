/*
 * Checks presentations from end to end: a test writes a small OpenDocument deck, opens it as an
 * office file, converts that as slides and compares the nodes that come out. An expectation thus
 * covers both the conversion of the file and the reading of its result. Most tests go through
 * `openSlides`; the two that need the opened file or limits of their own take the same steps by
 * hand. Places in the nodes are in pixels, 96 to the inch, while outlines may be in the units of
 * their own path or in EMU.
 */
import { expect, it, vi } from 'vitest'
import { ReadingBudget } from '../../container/reading-budget.ts'
import type { NodeJson } from '../../document-json.ts'
import { FileImages } from '../../images/file-images.ts'
import { openOfficeFile } from '../../open-office-file.ts'
import { convertPptx } from '../../pptx/convert-pptx.ts'
import { nodesOfType, textOf } from '../../pptx/testing/convert-deck.ts'
import { contentXml, makeOdf, type OdfContent } from '../testing/make-odf.ts'

/**
 * Opens and converts a deck with a fresh budget, so that what one test reads doesn't count against
 * another.
 */
async function openSlides(deck: OdfContent) {
  const file = await openOfficeFile(makeOdf('presentation', deck), new ReadingBudget())
  // The document's content has the masters second and the slides third; what stands first is
  // passed over.
  const [, masters, slides] = convertPptx(file, new FileImages(file)).content.data.content!
  return {
    masters: masters!.content!,
    slides: slides!.content!,
    // The second child of a slide holds its objects. What a slide shows of its master's fields is
    // among them, so indexes into this list shift when a test adds a footer.
    objects: (slide = 0): NodeJson[] => slides!.content![slide]!.content![1]!.content!,
  }
}

/**
 * The box of nearly all shapes here. It comes out as left 96, top 96, width 192 and height 96,
 * which many of the expected numbers start from.
 */
const place = 'svg:x="1in" svg:y="1in" svg:width="2in" svg:height="1in"'
/**
 * Without a parent the attribute is left out altogether, since an empty string for `parent` yields
 * an empty string in the template. Tests rely on that difference, as a style without a parent may
 * still take its look from the usual drawing.
 */
const style = (name: string, family: string, properties: string, parent = '') =>
  `<style:style style:name="${name}" style:family="${family}" ${parent && `style:parent-style-name="${parent}"`}>${properties}</style:style>`

/**
 * The label is half an inch wide, which is 48 px in the results. Some tests add to this text by
 * replacing "</text:list-level" or "text:min", so both must stay in it, and their first occurrence
 * must be the one meant.
 */
const bullet = (level: number, sign: string) =>
  `<text:list-level-style-bullet text:level="${level}" text:bullet-char="${sign}">
    <style:list-level-properties text:min-label-width="0.5in"/></text:list-level-style-bullet>`

/**
 * A master "M" of 10 by 5 inches on a dark blue ground, with a plain rectangle, a title and a
 * footer. The outline styles give two levels their own bullets and sizes, 30 and 20 pt, where the
 * second inherits from the first. Tests that need more common styles put them behind the opening
 * tag of "office:styles", which therefore has to stand here without attributes.
 */
const masters = `<office:automatic-styles>
    <style:page-layout style:name="L"><style:page-layout-properties fo:page-width="10in" fo:page-height="5in"/></style:page-layout>
    ${style('B', 'drawing-page', '<style:drawing-page-properties draw:fill="solid" draw:fill-color="#000080"/>')}
  </office:automatic-styles>
  <office:styles>
    ${style('M-outline1', 'presentation', `<style:graphic-properties draw:fill="none" draw:stroke="none"><text:list-style>${bullet(1, '+')}${bullet(2, '-')}</text:list-style></style:graphic-properties><style:text-properties fo:font-size="30pt"/>`)}
    ${style('M-outline2', 'presentation', '<style:text-properties fo:font-size="20pt"/>', 'M-outline1')}
  </office:styles>
  <office:master-styles><style:master-page style:name="M" style:page-layout-name="L" draw:style-name="B">
    <draw:rect ${place}/>
    <draw:frame presentation:class="title" ${place}><draw:text-box/></draw:frame>
    <draw:frame presentation:class="footer" ${place}><draw:text-box><text:p>Foot: <presentation:footer/></text:p></draw:text-box></draw:frame>
  </style:master-page></office:master-styles>`

// Both slides share their master and style and differ only in the footer that they name: "f" has a
// run of spaces between its words, "g" has single ones.
it('keeps a footer in one line whose parts are placed by spaces', async () => {
  const deck = await openSlides({
    masters,
    styles: style(
      'S',
      'drawing-page',
      '<style:drawing-page-properties presentation:display-footer="true"/>',
    ),
    content: `<presentation:footer-decl presentation:name="f">left          right</presentation:footer-decl>
      <presentation:footer-decl presentation:name="g">a plain one</presentation:footer-decl>
      ${['f', 'g'].map(name => `<draw:page draw:master-page-name="M" draw:style-name="S" presentation:use-footer-name="${name}"/>`).join('')}`,
  })
  // The footers are the only texts on these slides, so there is one text block for each slide, in
  // the order of the slides.
  const texts = deck.slides.flatMap(slide => nodesOfType(slide, 'text_block'))
  expect(texts.map(({ attrs }) => attrs?.unwrapped)).toEqual([true, undefined])
})

// One deck checks several things that depend on each other: the style "O" inherits from the
// outline of the master, "S" turns the footer on and hides the slide, and the second slide links
// to the first by its name.
it('shows a slide with its outline, its master and the footer that it names', async () => {
  const deck = await openSlides({
    masters,
    styles:
      style(
        'S',
        'drawing-page',
        '<style:drawing-page-properties presentation:display-footer="true" presentation:visibility="hidden"/>',
      ) +
      style('O', 'presentation', '<style:text-properties fo:font-weight="bold"/>', 'M-outline1'),
    content: `<presentation:footer-decl presentation:name="f">mine</presentation:footer-decl>
      <draw:page draw:name="One" draw:master-page-name="M" draw:style-name="S" presentation:use-footer-name="f">
        <draw:frame presentation:class="title" presentation:placeholder="true" ${place}><draw:text-box/></draw:frame>
        <draw:frame presentation:style-name="O" presentation:class="outline" ${place}><draw:text-box>
          <text:list><text:list-item><text:p>first</text:p><text:list><text:list-item><text:p>second</text:p></text:list-item></text:list></text:list-item></text:list>
        </draw:text-box></draw:frame>
      </draw:page>
      <draw:page draw:name="Two" draw:master-page-name="M"><draw:frame ${place}><draw:text-box><text:p><text:a xlink:href="#One">back</text:a></text:p></draw:text-box></draw:frame></draw:page>`,
  })
  // The master's footer comes before the slide's own frames, with the words of the declaration "f"
  // in place of its field. The title is an empty placeholder and leaves no object.
  expect(deck.objects().map(textOf)).toEqual(['Foot: mine', 'firstsecond'])
  expect(deck.slides[0]!.attrs?.is_visible).toBe(false)
  // The first child of a master is its background, the second one holds its shapes.
  expect(deck.masters[0]!.content![0]!.attrs).toMatchObject({ color: '000080' })
  // Of the three shapes on the master only the rectangle is drawn there: the title is a
  // placeholder, and the footer is shown by the slides that ask for it.
  expect(deck.masters[0]!.content![1]!.content).toHaveLength(1)

  // Each level has the look of its own style, with what the frame changes; automatic ink shows on the ground.
  const marks = nodesOfType(deck.objects()[1]!, 'text').map(text =>
    Object.fromEntries(text.marks!.map(({ _, value }) => [_, value ?? true])),
  )
  // 30 pt comes from "M-outline1", the parent of the frame's style, and 20 pt from "M-outline2",
  // which the frame doesn't name. The bold type of "O" reaches both levels. White is the automatic
  // colour on #000080.
  expect(marks).toMatchObject([
    { font_size: 30, strong: true, color: '#ffffff' },
    { font_size: 20, strong: true, color: '#ffffff' },
  ])
  // The signs of both levels are taken from the list within the master's outline style, in the
  // order of the levels.
  expect(JSON.stringify(deck.objects()[1])).toMatch(/bullet_\+.*bullet_-/)
  const [link] = nodesOfType(deck.objects(1)[0]!, 'text')
  // The link names the slide "One" in the file, but has to lead to the id that the slide got in
  // the document.
  expect(link!.marks).toContainEqual({ _: 'link', href: `#${deck.slides[0]!.attrs!.id}` })
})

// Both slides show the same moment, 3 May 2026 at 14:30, through declarations that differ only in
// their data style.
it('shows the time of day in a date that asks for it', async () => {
  // Only the date is faked. Timers stay real, as opening the file is asynchronous and might
  // otherwise wait for a clock that stands still. Months count from 0, so 4 is May.
  vi.useFakeTimers({ toFake: ['Date'], now: new Date(2026, 4, 3, 14, 30) })
  try {
    const date = (name: string, format = '') =>
      `<presentation:date-time-decl presentation:name="${name}" presentation:source="current-date" ${format}/>`
    const page = (name: string) =>
      `<draw:page draw:master-page-name="M" presentation:use-date-time-name="${name}">
        <draw:frame ${place}><draw:text-box><text:p><presentation:date-time/></text:p></draw:text-box></draw:frame></draw:page>`
    const { objects } = await openSlides({
      masters,
      styles:
        '<number:date-style style:name="T"><number:day/><number:text>. </number:text><number:hours/><number:text>:</number:text><number:minutes number:style="long"/></number:date-style>',
      content: date('day') + date('time', 'style:data-style-name="T"') + page('day') + page('time'),
    })
    // Without a data style the date is written as year, month and day. With the style "T" its
    // parts follow one another as listed: the day, a point and a space, the hours, a colon and the
    // minutes.
    expect([0, 1].map(slide => textOf(objects(slide)[0]!))).toEqual(['2026-05-03', '3. 14:30'])
  } finally {
    // Stands in the `finally` so that the tests below have the real date even if an expectation
    // above fails.
    vi.useRealTimers()
  }
})

// The shape has a path with a modifier and equations, one of which names another that follows it
// and one of which names itself. The chart has a table within its own part, from which categories
// and values are read.
it('draws shapes by their formulas, turned as they are, and charts by their own copy of the values', async () => {
  // A cell may have a value apart from its text. "1,5" with the value 1.5 tells the two apart:
  // only the value can be read as a number without knowing the language.
  const cell = (text: string, value = '') =>
    `<table:table-cell ${value && `office:value="${value}"`}><text:p>${text}</text:p></table:table-cell>`
  const chart = `<chart:chart chart:class="chart:line"><chart:plot-area>
      <chart:axis chart:dimension="x" chart:name="primary-x"><chart:categories table:cell-range-address="local-table.$A$2:.$A$3"/></chart:axis>
      <chart:series chart:label-cell-address="local-table.$B$1" chart:values-cell-range-address="local-table.$B$2:.$B$3"/></chart:plot-area>
      <table:table table:name="local-table"><table:table-row>${cell('')}${cell('Sales')}</table:table-row>
      <table:table-row>${cell('May')}${cell('1,5', '1.5')}</table:table-row><table:table-row>${cell('June')}${cell('2', '2')}</table:table-row></table:table></chart:chart>`
  const { objects } = await openSlides({
    content: `<draw:page>
      <draw:custom-shape svg:width="2in" svg:height="1in" draw:transform="rotate (-1.5707963) translate (3in 1in)">
        <draw:enhanced-geometry svg:viewBox="0 0 200 100" draw:modifiers="50" draw:enhanced-path="M $0 0 L ?half 100 ?loop 100 Z N">
          <draw:equation draw:name="half" draw:formula="(?all-$0) / 2"/><draw:equation draw:name="all" draw:formula="width"/><draw:equation draw:name="loop" draw:formula="?loop + 1"/>
        </draw:enhanced-geometry></draw:custom-shape>
      <draw:frame ${place}><draw:object xlink:href="./Object 1"/></draw:frame></draw:page>`,
    parts: { 'Object 1/content.xml': contentXml('chart', chart) },
  })
  const [shape, over] = objects()
  // The shape turns around its first corner at the origin, by 90 degrees clockwise, and is then
  // moved by 3 and 1 inches. So that corner ends at 288, 96, while width and height stay those
  // from before the turn.
  expect(shape!.attrs?.transform).toEqual({ left: 288, top: 96, width: 192, height: 96, deg: 90 })
  const { pathList } = shape!.content![0]!.attrs!.custGeomDefinition as {
    pathList: { paths: { point?: object }[] }[]
  }
  // The modifier $0 is 50 and "all" is the width of the view box, 200, so "half" is (200 - 50) / 2
  // = 75, although "all" is defined after it. "loop" names itself: the inner use counts as 0,
  // which gives 1 instead of a recursion without end. The last step closes the path and has no
  // point.
  expect(pathList[0]!.paths.map(({ point }) => point)).toEqual([
    { x: 50, y: 0 },
    { x: 75, y: 100 },
    { x: 1, y: 100 },
    undefined,
  ])
  // The first row holds the categories, and each row below it a series with its name in front.
  expect(over!.content![0]!.attrs!.data).toEqual([
    ['', 'May', 'June'],
    ['Sales', 1.5, 2],
  ])
})

// The four shapes are turned alike and differ in their mirrors: none, across, down, and both.
it('mirrors a shape after it was turned, as the files have it', async () => {
  const arrow = (mirror: string) =>
    `<draw:custom-shape svg:width="2in" svg:height="1in" draw:transform="rotate (0.5235988)">
      <draw:enhanced-geometry svg:viewBox="0 0 2 1" ${mirror} draw:enhanced-path="M 0 0 L 2 1 0 1 Z N"/></draw:custom-shape>`
  const across = 'draw:mirror-horizontal="true"'
  const down = 'draw:mirror-vertical="true"'
  const { objects } = await openSlides({
    content: `<draw:page>${['', across, down, `${across} ${down}`].map(arrow).join('')}</draw:page>`,
  })
  const turns = objects().map(({ attrs }) => (attrs!.transform as { deg: number }).deg)
  // 0.5235988 is 30 degrees counterclockwise, which is 330 clockwise. A mirror that comes after
  // the turn reverses it to 30, and a second one reverses it again to 330. Were the shapes
  // mirrored first, all four would have 330.
  expect(turns.map(Math.round)).toEqual([330, 30, 30, 330])
})

// The two lower frames have the same place and the same words, and differ only in the class
// "footer". Their height of 0.6 in is about 58 px, too little for three lines.
it('shows what is written on a picture, and a footer in the room that it has', async () => {
  const footer = 'A footer of so many words that they fill three lines where there is room for one'
  const low = 'svg:x="1in" svg:y="4in" svg:width="3in" svg:height="0.6in"'
  const { objects } = await openSlides({
    content: `<draw:page>
      <draw:frame ${place}><draw:image xlink:href="a.png"><text:p>Before</text:p></draw:image></draw:frame>
      <draw:frame ${low} presentation:class="footer"><draw:text-box><text:p>${footer}</text:p></draw:text-box></draw:frame>
      <draw:frame ${low}><draw:text-box><text:p>${footer}</text:p></draw:text-box></draw:frame></draw:page>`,
    parts: { 'a.png': 'picture' },
  })
  // The picture and the words written on it are two objects, the picture first, so the footers are
  // the third and the fourth.
  expect(objects().map(textOf)).toEqual(['', 'Before', footer, footer])
  const sizes = objects().map(object =>
    nodesOfType(object, 'text').map(
      ({ marks }) => marks!.find(({ _ }) => _ === 'font_size')?.value,
    ),
  )
  // The footer is made smaller to fit its room, while the plain frame with the same text keeps its
  // size and lets the words run over.
  expect(sizes[2]![0]).toBeLessThan(sizes[3]![0] as number)
})

// The look of the chart names its picture as "media/a.png", which counts from the folder of the
// chart and not from that of the deck. This test opens the file itself, as it asks for the
// relationships of a part.
it('finds the picture behind a chart in the folder of the chart', async () => {
  const look = '<style:graphic-properties draw:fill="bitmap" draw:fill-image-name="I"/>'
  const styles = `${style('G', 'chart', look)}<draw:fill-image draw:name="I" xlink:href="media/a.png"/>`
  const chart = '<chart:chart chart:style-name="G"><chart:plot-area/></chart:chart>'
  const bytes = makeOdf('presentation', {
    content: `<draw:page><draw:frame ${place}><draw:object xlink:href="./Object 1"/></draw:frame></draw:page>`,
    parts: {
      'Object 1/content.xml': contentXml('chart', chart, styles),
      'Object 1/media/a.png': 'picture',
    },
  })
  const file = await openOfficeFile(bytes, new ReadingBudget())
  // Slides are written when they are read.
  convertPptx(file, new FileImages(file))
  // The relationships exist only after the conversion above. The target has to bear the folder
  // "Object 1/", or the picture would be looked for beside the deck's own pictures.
  const targets = [...file.relationshipsOf('charts/Object 1.xml').values()].map(one => one.target)
  expect(targets).toEqual(['Object 1/media/a.png'])
})

// Two pages name the same object. Converting it for the first must leave it available to the
// second.
it('shows a chart on each slide that names it', async () => {
  const cell = '<table:table-cell office:value="1"><text:p>1</text:p></table:table-cell>'
  const chart = `<chart:chart chart:class="chart:bar">
    <chart:plot-area><chart:series chart:values-cell-range-address="local-table.A1:.A1"/></chart:plot-area>
    <table:table><table:table-row>${cell}</table:table-row></table:table></chart:chart>`
  const page = `<draw:page><draw:frame ${place}><draw:object xlink:href="./Object 1"/></draw:frame></draw:page>`
  const deck = await openSlides({
    content: page + page,
    parts: { 'Object 1/content.xml': contentXml('chart', chart) },
  })
  expect([0, 1].map(slide => deck.objects(slide).map(({ type }) => type))).toEqual([
    ['chart_box'],
    ['chart_box'],
  ])
})

// One paragraph style gives two sizes, so a text with both kinds of letters has to be split where
// the script changes.
it('gives East Asian letters their own size', async () => {
  const sizes = '<style:text-properties fo:font-size="20pt" style:font-size-asian="30pt"/>'
  const deck = await openSlides({
    masters,
    styles: style('P', 'paragraph', sizes),
    content: `<draw:page draw:master-page-name="M"><draw:frame ${place}><draw:text-box>
      <text:p text:style-name="P">Tokyo 東京!</text:p></draw:text-box></draw:frame></draw:page>`,
  })
  const runs = nodesOfType(deck.objects()[0]!, 'text').map(({ text, marks }) => [
    text,
    marks?.find(mark => mark._ === 'font_size')?.value,
  ])
  // The space goes with the Latin word before it, and the "!" behind the Japanese letters returns
  // to 20 pt, as it isn't one of them.
  expect(runs).toEqual([
    ['Tokyo ', 20],
    ['東京', 30],
    ['!', 20],
  ])
})

// 10.5 pt isn't a whole number of dots, so the size that is drawn differs a little from that of
// the file.
it('draws letters in whole dots of a printer, by which programs break lines', async () => {
  const deck = await openSlides({
    masters,
    styles: style('P', 'paragraph', '<style:text-properties fo:font-size="10.5pt"/>'),
    content: `<draw:page draw:master-page-name="M"><draw:frame ${place}><draw:text-box>
      <text:p text:style-name="P">a</text:p></draw:text-box></draw:frame></draw:page>`,
  })
  const [text] = nodesOfType(deck.objects()[0]!, 'text')
  // The mark has a whole number in `value` and the size in dots in `exact`, here 10.44 for the
  // 10.5 pt that the file names.
  expect(text!.marks).toContainEqual({ _: 'font_size', value: 10, exact: 10.44 })
})

it('wraps the text of frames, counts white space once and leaves out what only printers show', async () => {
  // The default style of drawings turns wrapping off. Frames have to wrap nevertheless, which the
  // last expectation checks.
  const usual =
    '<style:default-style style:family="graphic"><style:graphic-properties fo:wrap-option="no-wrap"/></style:default-style>'
  const box = '<draw:text-box><text:p> a <text:span> b</text:span></text:p></draw:text-box>'
  const deck = await openSlides({
    masters: masters.replace('<office:styles>', `<office:styles>${usual}`),
    content: `<draw:page draw:master-page-name="M"><draw:frame ${place}>${box}</draw:frame>
      <draw:rect draw:display="printer" ${place}/></draw:page>`,
  })
  // The rectangle is meant for the printer alone and leaves no object.
  expect(deck.objects()).toHaveLength(1)
  // The space in front of the paragraph is dropped. The one behind "a" and the one that begins the
  // span count as one, although an element's border lies between them.
  expect(textOf(deck.objects()[0]!)).toBe('a b')
  expect(nodesOfType(deck.objects()[0]!, 'text_block')[0]?.attrs?.unwrapped).toBeUndefined()
})

// The rectangle names no style, so its colours can come only from what the name of the generator
// implies. The decks are otherwise the same.
it('gives drawings the colours that the program had which wrote the file', async () => {
  const colorsOf = async (generator: string) => {
    const meta = `<office:document-meta xmlns:office="urn:oasis:names:tc:opendocument:xmlns:office:1.0"
      xmlns:meta="urn:oasis:names:tc:opendocument:xmlns:meta:1.0"><office:meta>
      <meta:generator>${generator}</meta:generator></office:meta></office:document-meta>`
    const { objects } = await openSlides({
      content: `<draw:page><draw:rect ${place}/></draw:page>`,
      parts: { 'meta.xml': meta },
    })
    // The drawn shape is the first child of its object and holds fill and stroke as separate
    // settings.
    const { fill_config: fill, stroke_config: stroke } = objects()[0]!.content![0]!.attrs!
    return { fill, stroke }
  }
  expect(await colorsOf('Suite/9$Win32 OpenOffice.org_project/300m21$Build-9319')).toMatchObject({
    fill: { fill: '#99ccff' },
    stroke: { stroke: '#000000' },
  })
  expect(await colorsOf('LibreOffice/7.3.5.2$Windows_X86_64')).toMatchObject({
    fill: { fill: '#729fcf' },
    stroke: { stroke: '#3465a4' },
  })
})

// The style "S" has no parent, and "standard" is the usual drawing's style. Its 30 pt must reach
// the text all the same.
it('has the look of the usual drawing for one whose own style names no other, and columns', async () => {
  const deck = await openSlides({
    masters: `<office:styles>${style('standard', 'graphic', '<style:text-properties fo:font-family="Georgia" fo:font-size="30pt"/>')}</office:styles>`,
    styles: style(
      'S',
      'graphic',
      '<style:graphic-properties><style:columns fo:column-count="2"/></style:graphic-properties>',
    ),
    content: `<draw:page><draw:custom-shape draw:style-name="S" ${place}><text:p>a</text:p><text:p>b</text:p><text:p>c</text:p></draw:custom-shape></draw:page>`,
  })
  const runs = nodesOfType(deck.objects()[0]!, 'text')
  expect(runs[0]!.marks).toContainEqual({ _: 'font_size', value: 30 })
  // Each column becomes an object of its own. At 30 pt, which is 40 px, three lines need at least
  // 120 px, but the box is 96 px high: two paragraphs stay in the first column and the third goes
  // to the second.
  expect(deck.objects().map(textOf)).toEqual(['ab', 'c'])
})

// The frame shrinks its text where that is too high. The size that remains tells which lines were
// counted.
it('counts the line breaks of a text that has to fit its frame, but no empty lines below it', async () => {
  const shrinks = '<style:graphic-properties draw:fit-to-size="shrink-to-fit"/>'
  // The frame's own size is 20 pt, so 20 as a result means that nothing was shrunk. The style "T"
  // sets a span to 10 pt.
  const sizeOf = async (content: string) => {
    const deck = await openSlides({
      styles: `${style('S', 'graphic', `${shrinks}<style:text-properties fo:font-size="20pt"/>`)}${style('T', 'text', '<style:text-properties fo:font-size="10pt"/>')}`,
      content: `<draw:page><draw:frame draw:style-name="S" ${place}><draw:text-box>${content}</draw:text-box></draw:frame></draw:page>`,
    })
    const [text] = nodesOfType(deck.objects()[0]!, 'text')
    return text!.marks!.find(mark => mark._ === 'font_size')?.value
  }
  // Five breaks make six lines. In a box of 96 px none of them may be higher than 16 px, which is
  // 12 pt, so the letters have to be smaller than that.
  expect(await sizeOf(`<text:p>a${'<text:line-break/>'.repeat(5)}b</text:p>`)).toBeLessThan(12)
  // Five empty paragraphs would need as much room as the breaks above, but they stand below the
  // last word and don't count. The single line fits at its full size.
  expect(await sizeOf(`<text:p>a</text:p>${'<text:p/>'.repeat(5)}`)).toBe(20)
  // The empty line behind the last break is as small as what stands before it.
  const small = `<text:span text:style-name="T">a${'<text:line-break/>'.repeat(4)}</text:span>`
  // Five lines of 10 pt take about 67 px before spacing and fit into 96. Counting the last one at
  // the frame's 20 pt could make the text too high.
  expect(await sizeOf(`<text:p>${small}</text:p>`)).toBe(10)
})

/**
 * A step of an outline. The one that closes a path has no point, so readers have to expect steps
 * without one.
 */
interface Step {
  readonly point?: { readonly x: number; readonly y: number }
}

// The file draws the marker "Dimension" itself, but only names "Arrow". The curve must get a head
// without a drawing for it.
it('gives curved lines their arrowheads, and dimension lines the bars at their ends', async () => {
  // The marker is a quarter of an inch wide, which is 24 px, measured across the line.
  const look = (marker: string) =>
    `<style:graphic-properties draw:marker-end="${marker}" draw:marker-end-width="0.25in"/>`
  const deck = await openSlides({
    styles:
      '<draw:marker draw:name="Dimension" svg:viewBox="0 0 800 100" svg:d="M0 0h800v100h-800z"/>' +
      style('A', 'graphic', look('Arrow')) +
      style('D', 'graphic', look('Dimension')),
    content: `<draw:page><draw:path draw:style-name="A" ${place} svg:viewBox="0 0 200 100" svg:d="M0 0C100 0 200 50 200 100"/>
      <draw:line draw:style-name="D" svg:x1="0in" svg:y1="1in" svg:x2="1in" svg:y2="1in"/></draw:page>`,
  })
  const [curve, line] = deck.objects()
  // The head doesn't enlarge the box: it is still the 192 by 96 px of the curve, so that the
  // curve's units aren't stretched.
  expect(curve!.attrs?.transform).toMatchObject({ width: 192, height: 96 })
  // The first path of the outline is the curve itself, the second one its head. The tip lies at
  // 192, 96, the end of the curve in the pixels of its box, and the curve arrives there from
  // above.
  const { custGeomDefinition: outline } = curve!.content![0]!.attrs!
  // It points down where the curve ends.
  expect((outline as { pathList: object[] }).pathList[1]).toMatchObject({
    fill: 'norm',
    paths: [{ point: { x: 192, y: 96 } }, {}, {}, { action: 'close' }],
  })
  const measure = line!.content![0]!.attrs!.custGeomDefinition as { pathList: { paths: Step[] }[] }
  // Closing steps have no point and are left out, which leaves the four corners of the bar.
  const corners = measure.pathList[1]!.paths.flatMap(({ point }) => (point ? [point] : []))
  // 24 px across the line and 3 px along it
  expect(corners.map(({ x, y }) => [Math.round(x), Math.round(y)])).toEqual([
    [96, -12],
    [93, -12],
    [93, 12],
    [96, 12],
  ])
})

// The line runs from 1, 1 to 3, 1 in inches. Moved by -2, -1 its ends are at -1, 0 and 1, 0;
// turned clockwise by 90 degrees at 0, -1 and 0, 1; moved back at 2, 0 and 2, 2.
it('turns a line by its ends', async () => {
  const turn = 'translate(-2in -1in) rotate(-1.5708) translate(2in 1in)'
  const { objects } = await openSlides({
    content: `<draw:page><draw:line svg:x1="1in" svg:y1="1in" svg:x2="3in" svg:y2="1in" draw:transform="${turn}"/></draw:page>`,
  })
  const { transform } = objects()[0]!.attrs!
  // So the line stands upright from the top of the page: 192 px from the left, without a width,
  // and 192 px long. The turn is within the ends, not in an angle of its own.
  expect(transform).toMatchObject({ left: 192, top: 0, width: 0, height: 192 })
})

// The connectors have ends and glue points but no path, so their corners have to be worked out.
// Distances are relative to the box of the connector.
it('leads connectors without a path of their own along the sides of the page', async () => {
  // From 1, 1 to 3, 2 inches unless `bottom` says otherwise. With a `bottom` of 1 both ends are at
  // the same height, and a path without sides of its own is a straight line.
  const connector = (attributes: string, bottom = 2) =>
    `<draw:connector svg:x1="1in" svg:y1="1in" svg:x2="3in" svg:y2="${bottom}in" ${attributes}/>`
  const deck = await openSlides({
    content: `<draw:page>${connector('draw:start-glue-point="2" draw:end-glue-point="3"')}
      ${connector('')}${connector('draw:start-glue-point="1" draw:end-glue-point="1"')}${connector('draw:type="line"')}
      ${connector('draw:start-glue-point="5" draw:end-glue-point="5"')}
      ${connector('draw:start-glue-point="0" draw:end-glue-point="0"', 1)}${connector('', 1)}</draw:page>`,
  })
  const points = deck.objects().map(({ content }) => {
    // A straight line has no outline of its own. The empty list then gives an empty text in the
    // comparison below.
    const { custGeomDefinition: outline } = content![0]!.attrs!
    const { pathList = [] } = (outline ?? {}) as {
      pathList?: { paths: { point: { x: number; y: number } }[] }[]
    }
    // There are 914400 EMU in an inch. One decimal is enough to tell the paths apart and hides
    // rounding.
    const inches = (emu: number) => (emu / 914_400).toFixed(1)
    return pathList
      .flatMap(({ paths }) => paths.map(({ point: { x, y } }) => `${inches(x)},${inches(y)}`))
      .join(' ')
  })
  // Glue point 0 is the top of a shape, 1 its right side, 2 its bottom and 3 its left side. The
  // first path leaves downwards and arrives from the left, so it has one corner. With 1 at both
  // ends it runs 0.2 in beyond the farther end and comes back. With 0 at both it rises 0.2 in,
  // which moves the top of the box up, so the ends lie at 0.2. Glue points of 5 lead the same way
  // as none.
  expect(points).toEqual([
    '0.0,0.0 0.0,1.0 2.0,1.0',
    '0.0,0.0 1.0,0.0 1.0,1.0 2.0,1.0',
    '0.0,0.0 2.2,0.0 2.2,1.0 2.0,1.0',
    '',
    '0.0,0.0 1.0,0.0 1.0,1.0 2.0,1.0',
    '0.0,0.2 0.0,0.0 2.0,0.0 2.0,0.2',
    '',
  ])
})

// The five frames have the same box and differ in their styles and their number of lines, so that
// each height shows one rule.
it('lets a framed text keep its frame around it, if that grows', async () => {
  const look = (name: string, grows: boolean, more = '') =>
    style(
      name,
      'graphic',
      `<style:graphic-properties draw:stroke="solid" draw:auto-grow-height="${grows}" ${more}/>`,
    )
  const frame = (name: string, lines: number, words = 'a') =>
    `<draw:frame draw:style-name="${name}" ${place}><draw:text-box>${`<text:p>${words}</text:p>`.repeat(lines)}</draw:text-box></draw:frame>`
  // Far too long for one line of 192 px. If the frame "W" wrapped it rather than growing in width,
  // its height would change, too.
  const long = 'word '.repeat(200)
  const deck = await openSlides({
    styles:
      look('G', true) +
      look('F', false) +
      look('W', true, 'draw:auto-grow-width="true"') +
      look('S', true, 'draw:fit-to-size="shrink-to-fit"'),
    content: `<draw:page>${frame('G', 3)}${frame('G', 5)}${frame('F', 5)}${frame('W', 1, long)}${frame('S', 5)}</draw:page>`,
  })
  // Three lines take 87 px and don't reach the 96 of the box, which is the least height. Five need
  // 145, and the frame with "G" grows to that. "F" may not grow, "W" grows to the side instead,
  // and "S" shrinks its text and keeps its height.
  const heights = deck
    .objects()
    .map(({ attrs }) => Math.round((attrs!.transform as { height: number }).height))
  // 5 lines of 29 px
  expect(heights).toEqual([96, 145, 96, 96, 96])
})

// The look "G" says nothing of growing, and its ellipse grows all the same. Only an explicit
// "false" prevents that, as in "F".
it('lets other shapes grow with their text, as far as their outline leaves room for it', async () => {
  const look = (name: string, more = '') =>
    style(name, 'graphic', `<style:graphic-properties draw:stroke="solid" ${more}/>`)
  // Four paragraphs each time. With empty words they are there, too, but hold no letters.
  const oval = (name: string, words: string) =>
    `<draw:custom-shape draw:name="${name}" draw:style-name="${name}" ${place}>${`<text:p>${words}</text:p>`.repeat(4)}
      <draw:enhanced-geometry draw:type="ellipse"/></draw:custom-shape>`
  const deck = await openSlides({
    styles:
      look('G') +
      look('M', 'draw:textarea-vertical-align="middle"') +
      look('F', 'draw:auto-grow-height="false"'),
    content: `<draw:page>${oval('G', 'a')}${oval('M', 'a')}${oval('F', 'a')}${oval('G', '')}</draw:page>`,
  })
  // Both top and height are compared, as the alignment of the text decides in which direction a
  // shape grows.
  const places = deck.objects().map(({ attrs }) => {
    const { top, height } = attrs!.transform as { top: number; height: number }
    return [top, height].map(Math.round)
  })
  // 4 lines of 29 px in 0.707 of the ellipse
  expect(places).toEqual([
    [96, 164],
    [62, 164],
    [96, 96],
    [96, 96],
  ])
})

// The first cell names no style, the second one names a style that turns the fill off. The style
// "standard" is that of drawings and isn't named by either.
it('gives cells of which nothing is said the look of drawings', async () => {
  const usual = style(
    'standard',
    'graphic',
    '<style:graphic-properties draw:fill="solid" draw:fill-color="#729fcf"/><style:text-properties fo:color="#ff0000"/>',
  )
  const cells = `<table:table-cell><text:p>a</text:p></table:table-cell>
    <table:table-cell table:style-name="P"><text:p>b</text:p></table:table-cell>`
  const deck = await openSlides({
    masters: masters.replace('<office:styles>', `<office:styles>${usual}`),
    styles: style('P', 'table-cell', '<style:graphic-properties draw:fill="none"/>'),
    content: `<draw:page><draw:frame ${place}><table:table><table:table-column/><table:table-column/>
      <table:table-row>${cells}</table:table-row></table:table></draw:frame></draw:page>`,
  })
  const [table] = deck.objects()
  const grounds = nodesOfType(table!, 'table_cell').map(({ attrs }) => attrs?.backgroundColor)
  // The first cell is filled as a drawing would be. The second has a look of its own that says
  // "none", which wins over the usual fill.
  expect(grounds).toEqual(['#729fcf', undefined])
  const [text] = nodesOfType(table!, 'text')
  // The text of the cell follows the same style as its ground: red comes from the text properties
  // of "standard".
  expect(text!.marks).toContainEqual(expect.objectContaining({ _: 'color', value: '#ff0000' }))
})

// In the second row a cell with a red line at its right stands before the merged cell, and a plain
// one behind it. The covered cell in between only marks the place that the merged one takes up.
it('keeps lines from cells that stand behind a merged one', async () => {
  const merged = '<table:table-cell table:number-rows-spanned="2"/>'
  const lined = '<table:table-cell table:style-name="L"/>'
  const line = '<style:table-cell-properties fo:border-right="2pt solid #ff0000"/>'
  const deck = await openSlides({
    styles: style('L', 'table-cell', line),
    content: `<draw:page><draw:frame ${place}><table:table>${'<table:table-column/>'.repeat(3)}
      <table:table-row><table:table-cell/>${merged}<table:table-cell/></table:table-row>
      <table:table-row>${lined}<table:covered-table-cell/><table:table-cell/></table:table-row>
      </table:table></draw:frame></draw:page>`,
  })
  const last = nodesOfType(deck.objects()[0]!, 'table_cell').at(-1)
  // The last cell is the one behind the merged cell. The red line belongs to the border between
  // the first and the merged cell and must not skip over it to this one.
  expect(last!.attrs?.borderLeftColor).not.toBe('#ff0000')
})

// The style's number is its place in the list, so the objects come out in the order of `mirrors`.
it('mirrors pictures', async () => {
  const mirrors = ['none', 'horizontal', 'vertical', 'vertical horizontal']
  const deck = await openSlides({
    styles: mirrors
      .map((mirror, at) =>
        style(`G${at}`, 'graphic', `<style:graphic-properties style:mirror="${mirror}"/>`),
      )
      .join(''),
    content: `<draw:page>${mirrors.map((_, at) => `<draw:frame draw:style-name="G${at}" ${place}><draw:image xlink:href="a.png"/></draw:frame>`).join('')}</draw:page>`,
    parts: { 'a.png': 'picture' },
  })
  // A mirrored picture has a negative width or height in its transform. The signs alone tell in
  // which directions it was mirrored.
  const signs = deck.objects().map(({ attrs }) => {
    const { width, height } = attrs!.transform as { width: number; height: number }
    return [Math.sign(width), Math.sign(height)]
  })
  expect(signs).toEqual([
    [1, 1],
    [-1, 1],
    [1, -1],
    [-1, -1],
  ])
})

// The cell's text is turned by 90 degrees, and the picture's own style has no fill but a parent
// that has one.
it('turns the text of cells, and puts pictures on their own ground', async () => {
  const deck = await openSlides({
    styles:
      style('U', 'table-cell', '<style:table-cell-properties style:rotation-angle="90"/>') +
      style('G', 'graphic', '', 'Photo') +
      style(
        'Photo',
        'graphic',
        '<style:graphic-properties draw:fill="solid" draw:fill-color="#ffff00"/>',
      ),
    content: `<draw:page><draw:frame ${place}><table:table><table:table-column/>
      <table:table-row><table:table-cell table:style-name="U"><text:p>up</text:p></table:table-cell></table:table-row>
      </table:table></draw:frame>
      <draw:frame draw:style-name="G" ${place}><draw:image xlink:href="a.png"/></draw:frame></draw:page>`,
    parts: { 'a.png': 'picture' },
  })
  // A turned text leaves its cell and becomes an object behind the table. Next comes the ground of
  // the picture, which is a shape of its own.
  const [, turned, ground] = deck.objects()
  // The file counts angles counterclockwise and the document clockwise, so 90 becomes 270.
  expect([textOf(turned!), turned!.attrs!.transform]).toMatchObject(['up', { deg: 270 }])
  expect(ground!.content![0]!.attrs).toMatchObject({ fill_config: { fill: '#ffff00' } })
})

// The line is in the parent "standard", not in "G" itself. Both frames have the same style and
// show the same picture, but the second one has it as the replacement of an object that the deck
// doesn't contain.
it('draws the lines of a style’s parents around pictures, but not around embedded objects', async () => {
  const line = '<style:graphic-properties draw:stroke="solid" svg:stroke-color="#ff0000"/>'
  const picture = '<draw:image xlink:href="a.png"/>'
  const frame = (inside: string) =>
    `<draw:frame draw:style-name="G" ${place}>${inside}</draw:frame>`
  const deck = await openSlides({
    styles: style('G', 'graphic', '', 'standard') + style('standard', 'graphic', line),
    content: `<draw:page>${frame(picture)}${frame(`<draw:object xlink:href="./Object 1"/>${picture}`)}</draw:page>`,
    parts: { 'a.png': 'picture' },
  })
  expect(deck.objects().map(shown => JSON.stringify(shown).includes('#ff0000'))).toEqual([
    true,
    false,
  ])
})

// The file has a default style for paragraphs and none for drawings. The page names no master with
// a dark ground, so white has to come from that default.
it('gives texts in shapes the look of all paragraphs, where a file says nothing of drawings', async () => {
  const usual =
    '<style:default-style style:family="paragraph"><style:text-properties fo:color="#ffffff"/></style:default-style>'
  const deck = await openSlides({
    masters: masters.replace('<office:styles>', `<office:styles>${usual}`),
    content: `<draw:page><draw:frame ${place}><draw:text-box><text:p>a</text:p></draw:text-box></draw:frame></draw:page>`,
  })
  const [text] = nodesOfType(deck.objects()[0]!, 'text')
  expect(text!.marks).toContainEqual(expect.objectContaining({ _: 'color', value: '#ffffff' }))
})

it('draws a large dot of half the size as the small one, and moves lists with their paragraphs', async () => {
  // The sign is the large dot at 45% of the letters' size. Replacing the beginning of the closing
  // tag puts the text properties at the end of the level.
  const small = bullet(1, '●').replace(
    '</text:list-level',
    '<style:text-properties fo:font-size="45%"/></text:list-level',
  )
  const indents = '<style:paragraph-properties fo:margin-left="1in" fo:text-indent="-0.25in"/>'
  const deck = await openSlides({
    styles: `<text:list-style style:name="L">${small}</text:list-style>${style('P', 'paragraph', indents)}`,
    content: `<draw:page><draw:frame ${place}><draw:text-box><text:list text:style-name="L"><text:list-item>
      <text:p text:style-name="P">a</text:p></text:list-item></text:list></draw:text-box></draw:frame></draw:page>`,
  })
  // The large dot at less than half its size becomes the small one, "•".
  expect(JSON.stringify(deck.objects())).toContain('"format":"bullet_•"')
  // The text stands 1.25 in from the side of its frame; the engine gives 30 px of them to the marker.
  const [paragraph] = nodesOfType(deck.objects()[0]!, 'paragraph')
  // The label's 0.5 in, the margin of 1 in and the indent of -0.25 in add up to 1.25 in or 120 px,
  // and 120 - 30 = 90.
  expect(paragraph!.attrs).toMatchObject({ indentLeft: 90 })
})

// At 60% a dash would stand too low beside letters of full size, so its marker has to be raised.
it('has a small sign in the middle of its line', async () => {
  const dash = bullet(1, '–').replace(
    '</text:list-level',
    '<style:text-properties fo:font-size="60%"/></text:list-level',
  )
  const deck = await openSlides({
    styles: `<text:list-style style:name="L">${dash}</text:list-style>`,
    content: `<draw:page><draw:frame ${place}><draw:text-box><text:list text:style-name="L"><text:list-item>
      <text:p>a</text:p></text:list-item></text:list></draw:text-box></draw:frame></draw:page>`,
  })
  // The whole slide is searched, as the look of a marker needn't be among the slide's objects.
  expect(JSON.stringify(deck.slides[0])).toContain('{"_":"text_raise","value":0.23}')
})

/**
 * The two decks of a comparison differ only in the project, so it is what decides. Its number
 * doesn't grow with the age of a program: "300m9" is the newer one here, "680m5" the older.
 */
const madeBy = (project: string) => ({
  'meta.xml': `<office:document-meta><office:meta><meta:generator>OpenOffice.org/2.0$Linux
    OpenOffice.org_project/${project}</meta:generator></office:meta></office:document-meta>`,
})

// The list has an indent of its own, and so has the paragraph "P". The question is whether the two
// add up, and that depends on the program that wrote the file.
it('places items of old lists that tell their indents twice, without the signs that paragraphs turn off', async () => {
  const indents = 'fo:margin-left="1in" fo:text-indent="-0.5in"'
  // The level starts half an inch from the side, and its label takes another half, so its text
  // begins at 1 in or 96 px. The sign is a character for private use, which has no meaning outside
  // of certain fonts.
  const level = bullet(1, '\ue008').replace('text:min', 'text:space-before="0.5in" text:min')
  const open = (project: string) =>
    openSlides({
      styles:
        `<text:list-style style:name="L">${level}</text:list-style>` +
        style('P', 'paragraph', `<style:paragraph-properties ${indents}/>`) +
        style('Q', 'paragraph', '<style:paragraph-properties text:enable-numbering="false"/>'),
      content: `<draw:page><draw:frame ${place}><draw:text-box><text:list text:style-name="L">
        <text:list-header><text:p>header</text:p></text:list-header>
        <text:list-item><text:p text:style-name="P">item</text:p></text:list-item>
        <text:list-item><text:p text:style-name="Q">plain</text:p></text:list-item>
        </text:list></draw:text-box></draw:frame></draw:page>`,
      parts: madeBy(project),
    })
  // In the older deck the header stands at the list's 96 px without a marker. The item has the
  // paragraph's inch alone, 96 - 30 = 66. The last paragraph turns its number off and loses the
  // list's indent with it.
  const deck = await open('680m5')
  const indentsOf = ({ objects }: typeof deck) =>
    nodesOfType(objects()[0]!, 'paragraph').map(({ attrs }) => [
      attrs?.indentLeft,
      Boolean(attrs?.listId),
    ])
  // The engine gives 30 px of the item's inch to the marker.
  expect(indentsOf(deck)).toEqual([
    [96, false],
    [66, true],
    [0, false],
  ])
  // The private character becomes a dot that any font may have.
  expect(JSON.stringify(deck.objects())).toContain('"format":"bullet_●"')
  // Newer programs mean both indents.
  expect(indentsOf(await open('300m9'))[1]).toEqual([114, true])
})

// The style turns wrapping off in both decks. The older program didn't heed that in shapes, the
// newer one does.
it('breaks the lines of shapes whose program always did, whatever its files say', async () => {
  const look = '<style:graphic-properties fo:wrap-option="no-wrap"/>'
  const wraps = async (project: string) => {
    const deck = await openSlides({
      styles: style('S', 'graphic', look),
      content: `<draw:page><draw:custom-shape draw:style-name="S" ${place}><text:p>a</text:p></draw:custom-shape></draw:page>`,
      parts: madeBy(project),
    })
    // A text that wraps has no such mark at all, so its absence is what counts.
    return !JSON.stringify(deck.objects()).includes('"unwrapped":true')
  }
  expect([await wraps('680m5'), await wraps('300m9')]).toEqual([true, false])
})

// The frame and the shape name the same style "Q" with 40 pt, but it has a different meaning for
// each of them.
it('takes the look of paragraphs in frames from their own styles, not from that which a frame keeps for new ones', async () => {
  const large = style('Q', 'paragraph', '<style:text-properties fo:font-size="40pt"/>')
  const deck = await openSlides({
    styles: large,
    content: `<draw:page><draw:frame draw:text-style-name="Q" ${place}><draw:text-box>
      <text:p>a</text:p><text:p text:style-name="Q">b</text:p></draw:text-box></draw:frame>
      <draw:custom-shape draw:text-style-name="Q" ${place}><text:p>c</text:p></draw:custom-shape></draw:page>`,
  })
  const texts = deck.objects().flatMap(object => nodesOfType(object, 'text'))
  const sizes = texts.map(({ marks }) => marks?.find(({ _ }) => _ === 'font_size')?.value)
  // The paragraph "a" names no style and keeps the usual 18 pt, although its frame names "Q". "b"
  // names "Q" itself. In the custom shape the style does hold for a paragraph without one.
  expect(sizes).toEqual([18, 40, 40])
})

// The view box has no size, so the path can't be measured by it. Its units are those of the sub
// view, 100 by 100.
it('draws a path that measures in units of its own, and turns the text in its shape', async () => {
  const deck = await openSlides({
    content: `<draw:page><draw:custom-shape ${place}><text:p>a</text:p>
      <draw:enhanced-geometry draw:type="ooxml-non-primitive" drawooo:sub-view-size="100 100" draw:text-rotate-angle="-270"
        svg:viewBox="0 0 0 0" draw:enhanced-path="M 0 0 L 100 0 100 100 Z N"/></draw:custom-shape></draw:page>`,
  })
  const [drawn, text] = deck.objects()
  const [shape] = nodesOfType(drawn!, 'shape')
  // The path keeps its own units, and its width and height are those of the sub view.
  expect(shape!.attrs).toMatchObject({ custGeomDefinition: { pathList: [{ w: 100, h: 100 }] } })
  // It stands before its shape, as high as that is wide.
  expect(text!.attrs).toMatchObject({ transform: { deg: 270, width: 96, height: 192 } })
})

// The path is the same for both: centre and radii of 10800, so that it spans 21600 units. Only the
// view box differs.
it('draws an ellipse that is larger than its box where the path says so', async () => {
  const ellipse = (size: number) =>
    `<draw:custom-shape ${place}><draw:enhanced-geometry draw:type="ellipse" svg:viewBox="0 0 ${size} ${size}"
      draw:enhanced-path="U 10800 10800 10800 10800 0 360 Z N"/></draw:custom-shape>`
  const deck = await openSlides({
    content: `<draw:page>${ellipse(21_600)}${ellipse(10_000)}</draw:page>`,
  })
  const [usual, large] = deck.objects().map(object => nodesOfType(object, 'shape')[0]!.attrs!)
  // With a box of 21600 the ellipse fills it exactly and is the plain one, without an outline of
  // its own. In a box of 10000 it reaches beyond the sides, which only its own path can show.
  expect(usual!.custGeomDefinition).toBeUndefined()
  expect(large).toMatchObject({ custGeomDefinition: { pathList: [{ w: 10_000, h: 10_000 }] } })
})

// The shape says "left" and the paragraph "center". Which of them wins depends on whether the text
// fills the width of its frame.
it('lets a text that is narrower than its shape stand at the side that the shape names', async () => {
  const shape = (words: string) =>
    `<draw:frame draw:style-name="G" ${place}><draw:text-box><text:p text:style-name="P">${words}</text:p></draw:text-box></draw:frame>`
  const { objects } = await openSlides({
    styles:
      style('G', 'graphic', '<style:graphic-properties draw:textarea-horizontal-align="left"/>') +
      style('P', 'paragraph', '<style:paragraph-properties fo:text-align="center"/>'),
    content: `<draw:page>${shape('short')}${shape('so long that it needs several lines')}${shape('two<text:line-break/>lines')}</draw:page>`,
  })
  const sides = objects().map(object => nodesOfType(object, 'paragraph')[0]?.attrs?.textAlign)
  // A single short line goes to the side that the shape names. A text that wraps fills the frame,
  // so its paragraph decides. With a break of its own, a short text stays centred, too.
  expect(sides).toEqual(['left', 'center', 'center'])
  // Several short lines are centred within the longest of them.
  const { padding } = nodesOfType(objects()[2]!, 'text_block')[0]!.attrs!
  // The frame is 192 px wide, so a padding of more than 100 at the right leaves the lines less
  // than half of it, at the left side.
  expect((padding as { right: number }).right).toBeGreaterThan(100)
})

// The text has a colour and a size of its own, blue and 90 pt, and neither of them may be seen in
// the result.
it('draws lettering in the colour of its shape, as large as that is, and without the shape', async () => {
  const { objects } = await openSlides({
    styles:
      style(
        'G',
        'graphic',
        '<style:graphic-properties draw:fill="solid" draw:fill-color="#f8b622"/>',
      ) + style('T', 'text', '<style:text-properties fo:color="#0000ff" fo:font-size="90pt"/>'),
    content: `<draw:page><draw:custom-shape draw:style-name="G" ${place}>
      <text:p><text:span text:style-name="T">Lorem ipsum</text:span></text:p>
      <draw:enhanced-geometry draw:type="fontwork-plain-text" draw:text-path="true" draw:enhanced-path="M 0 0 L 9 0 N"/>
      </draw:custom-shape></draw:page>`,
  })
  // What stands before the letters is passed over. They are an object of their own, in which no
  // shape is drawn.
  const [, letters] = objects()
  expect(nodesOfType(letters!, 'shape')).toEqual([])
  const marks = nodesOfType(letters!, 'text')[0]!.marks!
  expect(marks).toContainEqual({ _: 'color', value: '#f8b622' })
  // 90 pt are 120 px and higher than the box of 96 px. Two words in a width of 192 px need letters
  // that are much smaller still.
  expect(marks.find(({ _ }) => _ === 'font_size')?.value).toBeLessThan(40)
})

// The connector has a fill but no line, the lettering a line colour but no fill.
it('draws nothing of a connector without a line, and lettering without a fill in the colour of its line', async () => {
  const look = (name: string, attributes: string) =>
    style(name, 'graphic', `<style:graphic-properties ${attributes}/>`)
  const { objects } = await openSlides({
    styles:
      look('C', 'draw:stroke="none" draw:fill="solid"') +
      look('L', 'draw:fill="none" svg:stroke-color="#f8b622"'),
    content: `<draw:page><draw:connector draw:style-name="C" svg:x1="1in" svg:y1="1in" svg:x2="3in" svg:y2="2in"/>
      <draw:custom-shape draw:style-name="L" ${place}><text:p>Lorem</text:p>
      <draw:enhanced-geometry draw:text-path="true" draw:enhanced-path="M 0 0 L 9 0 N"/></draw:custom-shape></draw:page>`,
  })
  // A fill is ignored in a connector: without a line there is nothing left to draw.
  expect(nodesOfType(objects()[0]!, 'shape')[0]!.attrs).toMatchObject({
    stroke: false,
    fill: false,
  })
  // The letters are the third object, behind the connector and the shape that they stand in for.
  // With no fill to take, they have the colour of the line.
  const letters = nodesOfType(objects()[2]!, 'text')[0]!
  expect(letters.marks).toContainEqual({ _: 'color', value: '#f8b622' })
})

// Both lines have the same form. The points of the second lie 640 units lower, far outside of its
// view box of 100.
it('draws lines in their place whose points lie beside the box that the file names', async () => {
  const line = (points: string) =>
    `<draw:polyline ${place} svg:viewBox="0 0 100 100" draw:points="${points}"/>`
  const { objects } = await openSlides({
    content: `<draw:page>${line('0,0 50,0 50,100 100,100')}${line('0,640 50,640 50,740 100,740')}</draw:page>`,
  })
  const outlines = objects().map(object => nodesOfType(object, 'shape')[0]!.attrs)
  // Makes the comparison below meaningful: two outlines that are both missing would be equal as
  // well.
  expect(outlines[0]!.custGeomDefinition).toBeDefined()
  expect(outlines[1]).toEqual(outlines[0])
})

// The ellipse is twice as wide as it is high, so an angle of 45 degrees on a circle is another one
// on the ellipse. The style of the usual drawing has a fill, which an arc must not take.
it('draws an arc of a flat ellipse as a line to where its program sees the angles', async () => {
  const { objects } = await openSlides({
    content: `<draw:page><draw:ellipse draw:kind="arc" draw:start-angle="45" draw:end-angle="90"
      svg:x="0in" svg:y="0in" svg:width="2in" svg:height="1in"/></draw:page>`,
    styles: style('standard', 'graphic', '<style:graphic-properties draw:fill="solid"/>'),
  })
  const [shape] = nodesOfType(objects()[0]!, 'shape')
  // From the top to 26.565 degrees above the right side
  const ends = { adj1: 16_200_000, adj2: 20_006_097 }
  // Angles are in 60000ths of a degree, clockwise from the right side. 90 degrees counterclockwise
  // are 270 here, or 16200000. 45 becomes the arc tangent of 1/2, 26.565 degrees, as the height is
  // half the width; that is 333.435 clockwise, or 20006097.
  expect(shape!.attrs).toMatchObject({ fill: false, cust_points: ends })
})

// The path says nothing of light. That the second area of a "can" is its lid follows from the type
// alone.
it('lights the lid of a can', async () => {
  const { objects } = await openSlides({
    content: `<draw:page><draw:custom-shape ${place}><draw:enhanced-geometry draw:type="can" svg:viewBox="0 0 9 9"
      draw:enhanced-path="M 0 0 L 9 0 9 9 Z N M 0 0 L 9 0 9 3 Z N"/></draw:custom-shape></draw:page>`,
  })
  const [shape] = nodesOfType(objects()[0]!, 'shape')
  expect(shape!.attrs).toMatchObject({
    custGeomDefinition: { pathList: [{}, { fill: 'lighten' }] },
  })
})

// The path has an open edge first and then an area that would be painted over it. The type decides
// whether the parts may change their order.
it('draws the edges within a shape in front of the area that would cover them, those of free drawings in their order', async () => {
  const partsOf = async (type: string) => {
    const { objects } = await openSlides({
      content: `<draw:page><draw:custom-shape ${place}><draw:enhanced-geometry draw:type="${type}" svg:viewBox="0 0 9 9"
        draw:enhanced-path="M 1 1 L 5 5 N M 0 0 L 9 0 9 9 Z N"/></draw:custom-shape></draw:page>`,
    })
    const [shape] = nodesOfType(objects()[0]!, 'shape')
    return (shape!.attrs!.custGeomDefinition as { pathList: object[] }).pathList
  }
  // The area comes first and without its line, so that what follows is drawn on top of it. The
  // last path is a line without a fill.
  expect(await partsOf('scroll')).toMatchObject([{ stroke: false }, {}, { fill: 'none' }])
  // A free drawing keeps its two parts as they are in the path, each with its own line.
  expect(await partsOf('non-primitive')).toMatchObject([{ stroke: true }, { stroke: true }])
})

// The replacement picture begins with the letters of a format that can't be drawn here, so the
// object's own content has to be shown instead.
it('shows the text of another file whose picture only its program can draw', async () => {
  const deck = await openSlides({
    content: `<draw:page><draw:frame ${place}><draw:object xlink:href="./Object 1"/>
      <draw:image xlink:href="./Replacements/Object 1"/></draw:frame></draw:page>`,
    parts: {
      'Object 1/content.xml': contentXml('text', '<text:h>Inner</text:h><text:p>text</text:p>'),
      'Replacements/Object 1': 'VCLMTF',
    },
  })
  // Heading and paragraph come in one object, without the picture beside it.
  expect(deck.objects().map(textOf)).toEqual(['Innertext'])
})

// The table has an empty paragraph before and after it, which don't count as other content. The
// styles "C" and "G" are in the object's own file, not in the deck.
it('shows the table of another file that holds nothing else, in the size that it has in its frame', async () => {
  const column = '<table:table-column table:style-name="C"/>'
  const cell = '<table:table-cell table:style-name="G"><text:p>a</text:p></table:table-cell>'
  const table = `<table:table>${column}<table:table-row>${cell}</table:table-row></table:table>`
  const looks =
    style('C', 'table-column', '<style:table-column-properties style:column-width="3in"/>') +
    style('G', 'table-cell', '<style:table-cell-properties fo:background-color="#c0c0c0"/>')
  // The settings measure in hundredths of a millimetre, 2540 to the inch, so a width of 10160 is 4
  // in. The frame has 2 in for them, and the column of 3 in shrinks to 1.5 in, which is 144 px.
  const deck = await openSlides({
    content: `<draw:page><draw:frame ${place}><draw:object xlink:href="./Object 1"/></draw:frame></draw:page>`,
    parts: {
      'Object 1/content.xml': contentXml('text', `<text:p/>${table}<text:p/>`, looks),
      'Object 1/settings.xml': `<office:document-settings><office:settings>
        <config:config-item config:name="ViewAreaLeft">1002</config:config-item>
        <config:config-item config:name="ViewAreaWidth">10160</config:config-item>
        </office:settings></office:document-settings>`,
    },
  })
  // Four inches across became two.
  const [shown] = nodesOfType(deck.objects()[0]!, 'table')
  expect(shown!.attrs!.colgroup).toEqual([{ width: 144 }])
  expect(nodesOfType(shown!, 'table_cell')[0]!.attrs).toMatchObject({ backgroundColor: '#c0c0c0' })
  expect(textOf(shown!)).toBe('a')
})

// The frame shows a part of the sheet. Rows and cells around that part, and those that are hidden,
// have words that would betray them in the text of the result.
it('shows a sheet whose picture only its program can draw in the size that it has in its frame', async () => {
  const hidden = 'table:visibility="collapse"'
  const cell = (words: string) => `<table:table-cell><text:p>${words}</text:p></table:table-cell>`
  // The first row is 4 in high and lies above the visible part, the third one fills it. The number
  // spans a shown and a hidden column; an empty column follows, and then the cell beside the
  // frame, which starts at 6 in.
  const sheet = `<table:table><table:table-column table:style-name="C"/><table:table-column ${hidden}/>
    <table:table-column table:style-name="C" table:number-columns-repeated="2"/>
    <table:table-row table:style-name="R">${cell('above the frame')}</table:table-row>
    <table:table-row ${hidden}>${cell('hidden')}</table:table-row>
    <table:table-row table:style-name="R">
      <table:table-cell office:value-type="float" office:value="7" table:number-columns-spanned="2">
        <text:p>7<text:span text:style-name="T">km</text:span></text:p></table:table-cell>
      <table:covered-table-cell/><table:table-cell/>${cell('beside the frame')}</table:table-row>
    <table:table-row>${cell('below the frame')}</table:table-row></table:table>`
  // Deck and object both have a text style "T", with 40 and 20 pt. The object has to use its own.
  const letters = (size: number) =>
    style('T', 'text', `<style:text-properties fo:font-size="${size}pt"/>`)
  const lengths =
    style('C', 'table-column', '<style:table-column-properties style:column-width="3in"/>') +
    style('R', 'table-row', '<style:table-row-properties style:row-height="4in"/>')
  // Top, width and height are all 4 in, as 10160 hundredths of a millimetre. Thus the visible part
  // begins 4 in below the top of the sheet and is 4 in high.
  const sides = ['Top', 'Width', 'Height'].map(
    side => `<config:config-item config:name="VisibleArea${side}">10160</config:config-item>`,
  )
  const deck = await openSlides({
    styles: letters(40),
    content: `<draw:page><draw:frame ${place}><draw:object xlink:href="./Object 1"/></draw:frame></draw:page>`,
    parts: {
      'Object 1/content.xml': contentXml('spreadsheet', sheet, lengths + letters(20)),
      'Object 1/settings.xml': `<office:document-settings><office:settings>${sides.join('')}
        </office:settings></office:document-settings>`,
    },
  })
  // Four inches each way became two by one.
  const [table] = nodesOfType(deck.objects()[0]!, 'table')
  // Only the column of the number is left. The hidden one has no width, and the empty one is
  // dropped. 3 in at half their size are 144 px.
  expect(table!.attrs!.colgroup).toEqual([{ width: 144 }])
  const [paragraph] = nodesOfType(table!, 'paragraph')
  // The cell names no alignment; numbers stand at the right.
  expect(paragraph!.attrs).toMatchObject({ textAlign: 'right' })
  // The words of the other cells are gone, those above, below, beside and in the hidden row.
  expect(textOf(table!)).toBe('7km')
  const sizes = nodesOfType(table!, 'text').map(({ marks }) =>
    marks!.find(({ _ }) => _ === 'font_size'),
  )
  // A quarter of 10 and 20 pt, which are 9.96 and 20.04 in whole dots
  expect(sizes).toMatchObject([{ exact: 2.49 }, { exact: 5.01 }])
})

// The object is stored once but takes part in the document as often as a frame names it. A small
// file could otherwise grow without bounds.
it('counts the text of an object against the file as often as frames show it', async () => {
  const frame = `<draw:frame ${place}><draw:object xlink:href="./Object 1"/></draw:frame>`
  const text = contentXml('text', `<text:p>${'x'.repeat(10_000)}</text:p>`)
  const convert = async (count: number) => {
    const content = `<draw:page>${frame.repeat(count)}</draw:page>`
    const bytes = makeOdf('presentation', { content, parts: { 'Object 1/content.xml': text } })
    // Only the limit for text can be reached here. A new budget is made for each conversion, so
    // the first one doesn't use up what the second may read.
    const limits = { unpacked: 1e7, text: 200_000, elements: 1e6 }
    const file = await openOfficeFile(bytes, new ReadingBudget(undefined, limits))
    return convertPptx(file, new FileImages(file))
  }
  // Two frames show 20000 letters, well within the 200000.
  await expect(convert(2)).resolves.toBeDefined()
  // Thirty frames come to 300000 letters, though the file holds only 10000. The conversion then
  // fails as a whole, and inside the async function that becomes a rejection.
  await expect(convert(30)).rejects.toThrow('no slides that can be read')
})

// The span has two sizes, 10 pt and 20 pt for complex scripts, and bold type only for the latter.
// Colour and opacity are common to both.
it('gives lines their caps, letters their opacity, and Hebrew ones a look of their own', async () => {
  const letters =
    'fo:font-size="10pt" style:font-size-complex="20pt" style:font-weight-complex="bold"'
  const { objects } = await openSlides({
    styles:
      style(
        'L',
        'graphic',
        '<style:graphic-properties svg:stroke-width="0.1in" svg:stroke-linecap="round"/>',
      ) +
      style(
        'T',
        'text',
        `<style:text-properties ${letters} fo:color="#000000" loext:opacity="30%"/>`,
      ),
    content: `<draw:page><draw:line draw:style-name="L" svg:x1="1in" svg:y1="1in" svg:x2="2in" svg:y2="1in"/>
      <draw:frame ${place}><draw:text-box><text:p><text:span text:style-name="T">year שנה</text:span></text:p></draw:text-box></draw:frame></draw:page>`,
  })
  const [line, text] = objects()
  expect(line!.content![0]!.attrs).toMatchObject({ stroke_config: { 'stroke-linecap': 'round' } })
  // A tuple for each run: its words, then the values of its size, its bold mark and its colour.
  const looks = nodesOfType(text!, 'text').map(({ text: words, marks }) => [
    words,
    ...['font_size', 'strong', 'color'].map(name => marks!.find(({ _ }) => _ === name)?.value),
  ])
  // The Latin run has its bold type turned off explicitly. A bold mark carries no value, which is
  // why the Hebrew run has undefined there. An opacity of 30% is 0.3 * 255, rounded to 77, or "4d"
  // at the end of the colour.
  expect(looks).toEqual([
    ['year ', 10, false, '#0000004d'],
    ['שנה', 20, undefined, '#0000004d'],
  ])
})

// A row holds the properties of the letters, the colour within them and that of their outline.
// Outlined and embossed letters are white inside and give their own colour to the outline.
// Engraved ones keep their colour and have none, and values that turn the effects off leave plain
// black letters.
it.each([
  ['style:text-outline="true" fo:color="#ff0000"', '#ffffff', '#ff0000'],
  ['style:font-relief="embossed" fo:color="#000000"', '#ffffff', '#000000'],
  ['style:font-relief="engraved" fo:color="#ff0000"', '#ff0000', undefined],
  ['style:font-relief="none" style:text-outline="false"', '#000000', undefined],
])('draws letters with %s in %s, outlined in %s', async (letters, inside, outline) => {
  const { objects } = await openSlides({
    styles: style('T', 'text', `<style:text-properties ${letters}/>`),
    content: `<draw:page><draw:frame ${place}><draw:text-box><text:p><text:span text:style-name="T">x</text:span></text:p></draw:text-box></draw:frame></draw:page>`,
  })
  const marks = nodesOfType(objects()[0]!, 'text')[0]!.marks!
  // Gives undefined for a mark that isn't there, as for letters without an outline.
  const markValue = (name: string) => marks.find(({ _ }) => _ === name)?.value
  expect([markValue('color'), markValue('text_outline')]).toEqual([inside, outline])
})

// The table names the template "blue", which the file doesn't define. What is left of it is the
// cell style that the row names as its default.
it('keeps the bands of a table whose template the file leaves out', async () => {
  const cell = (look = '') => `<table:table-cell ${look}><text:p>x</text:p></table:table-cell>`
  const { objects } = await openSlides({
    masters: `<office:styles>${style('blue2', 'table-cell', '<loext:graphic-properties draw:fill="solid" draw:fill-color="#e6e6ff"/>', 'default')}</office:styles>`,
    styles: style('ce1', 'table-cell', '<style:text-properties fo:font-size="18pt"/>'),
    content: `<draw:page><draw:frame ${place}><table:table table:template-name="blue">
      <table:table-column/><table:table-column/>
      <table:table-row table:default-cell-style-name="blue2">${cell()}${cell('table:style-name="ce1"')}</table:table-row>
    </table:table></draw:frame></draw:page>`,
  })
  const cells = objects().flatMap(node => nodesOfType(node, 'table_cell'))
  // The second cell has a style of its own, but that speaks only of letters, so the ground of the
  // row's style has to show through.
  expect(cells.map(({ attrs }) => attrs?.backgroundColor)).toEqual(['#e6e6ff', '#e6e6ff'])
})

// Neither template is in the file. "default" is one whose looks are known, the other isn't.
it('gives tables the looks that their program has for templates that the file lacks', async () => {
  const row =
    '<table:table-row><table:table-cell><text:p>x</text:p></table:table-cell></table:table-row>'
  const table = (template: string) =>
    `<draw:frame ${place}><table:table table:template-name="${template}" table:use-first-row-styles="true" table:use-banding-rows-styles="true">
      <table:table-column/>${row.repeat(3)}</table:table></draw:frame>`
  const { objects } = await openSlides({
    masters: `<office:styles>${style('standard', 'graphic', '<style:graphic-properties draw:fill="solid" draw:fill-color="#729fcf"/>')}</office:styles>`,
    content: `<draw:page>${table('default')}${table('of-another-program')}</draw:page>`,
  })
  const cells = objects().flatMap(node => nodesOfType(node, 'table_cell'))
  // The known template gives a darker first row and two shades in turn for the rows below it.
  // Cells of the unknown one have the fill of the usual drawing, whichever row they are in.
  expect(cells.map(({ attrs }) => attrs?.backgroundColor)).toEqual([
    ...['#b3b3b3', '#cccccc', '#e6e6e6'],
    ...['#729fcf', '#729fcf', '#729fcf'],
  ])
})

// The list's label takes 0.5 in or 48 px. The paragraph has one stop at 0.25 in and further ones
// at every inch.
it('counts the tabs of a list from its text on', async () => {
  const list = `<text:list-style style:name="L">${bullet(1, '+')}</text:list-style>`
  const deck = await openSlides({
    styles:
      list +
      style(
        'P',
        'paragraph',
        '<style:paragraph-properties style:tab-stop-distance="1in"><style:tab-stops><style:tab-stop style:position="0.25in"/></style:tab-stops></style:paragraph-properties>',
      ),
    content: `<draw:page><draw:frame ${place}><draw:text-box><text:list text:style-name="L"><text:list-item>
      <text:p text:style-name="P">a<text:tab/>b</text:p></text:list-item></text:list></draw:text-box></draw:frame></draw:page>`,
  })
  const [paragraph] = nodesOfType(deck.objects()[0]!, 'paragraph')
  const stops = paragraph!.attrs!.tabStops as { pos: number }[]
  // The text's own place comes first.
  expect(stops.slice(0, 4).map(({ pos }) => Math.floor(pos))).toEqual([48, 74, 146, 242])
})

// A tab behind the last word can still matter: an underline makes it visible, and in a centred
// line it shifts the words. The paragraphs try these cases one by one.
it('leaves out tabs behind the last word, unless they are seen or move the others', async () => {
  const toLeft = 'style:writing-mode="rl-tb" fo:text-align="start"'
  const deck = await openSlides({
    styles:
      style('C', 'paragraph', '<style:paragraph-properties fo:text-align="center"/>') +
      style('R', 'paragraph', '<style:paragraph-properties style:writing-mode="rl-tb"/>') +
      style('L', 'paragraph', `<style:paragraph-properties ${toLeft}/>`) +
      style('U', 'text', '<style:text-properties style:text-underline-style="solid"/>'),
    content: `<draw:page><draw:frame ${place}><draw:text-box><text:p>a<text:tab/>b<text:tab/><text:tab/></text:p>
      ${['C', 'R', 'L'].map(name => `<text:p text:style-name="${name}">a<text:tab/></text:p>`).join('')}
      <text:p>a<text:span text:style-name="U"><text:tab/></text:span></text:p></draw:text-box></draw:frame></draw:page>`,
  })
  const paragraphs = nodesOfType(deck.objects()[0]!, 'paragraph')
  const tabs = paragraphs.map(paragraph => nodesOfType(paragraph, 'tab').length)
  // The first paragraph keeps the tab between its words and loses the two at its end. The centred
  // one keeps its tab. Of the two that run from right to left, the one without an alignment loses
  // it and the one with "start" keeps it. The underlined tab stays.
  expect(tabs).toEqual([1, 1, 0, 1, 1])
})

// The same link stands once by itself and once within a span that has a colour.
it('gives links the colour that they have in such files, unless their text has its own, and no line', async () => {
  const link = '<text:a xlink:href="https://example.org">x</text:a>'
  const deck = await openSlides({
    styles: style('R', 'text', '<style:text-properties fo:color="#ff0000"/>'),
    content: `<draw:page><draw:frame ${place}><draw:text-box>
      <text:p>${link}<text:span text:style-name="R">${link}</text:span></text:p></draw:text-box></draw:frame></draw:page>`,
  })
  const links = nodesOfType(deck.objects()[0]!, 'text')
  const colors = links.map(({ marks }) => marks!.find(({ _ }) => _ === 'color')!.value)
  // The colour of the span is set around the link, not in it, and still wins over the usual colour
  // of links.
  expect(colors).toEqual(['#000080', '#ff0000'])
  // The names of the marks are searched, so that an underline of any kind would be found.
  expect(links.flatMap(({ marks }) => marks!).some(({ _ }) => /underline/.test(_))).toBe(false)
})

// "page1" is a name that programs give by themselves, so the slide counts as unnamed and is shown
// by its number. A name of its own stays.
it.each([
  ['page1', 'Slide 1'],
  ['Prices', 'Prices'],
])('writes the name of the slide "%s" as %s', async (name, shown) => {
  const deck = await openSlides({
    content: `<draw:page draw:name="${name}"><draw:frame ${place}><draw:text-box>
      <text:p><text:page-name>&lt;slide-name&gt;</text:page-name></text:p></draw:text-box></draw:frame></draw:page>`,
  })
  expect(textOf(deck.objects()[0]!)).toBe(shown)
})

// The links name slides by a German word and a number, while the pages are called "page1" and
// "page2". The number alone has to lead to the slide.
it('follows links to slides that have no name of their own, and colours those that lead nowhere', async () => {
  const link = (address: string) => `<text:a xlink:href="${address}">x</text:a>`
  const deck = await openSlides({
    content: `<draw:page draw:name="page1"><draw:frame ${place}><draw:text-box>
      <text:p>${link('#Folie 2')}</text:p><text:p>${link('#Folie 3')}</text:p></draw:text-box></draw:frame></draw:page>
      <draw:page draw:name="page2"/>`,
  })
  const links = nodesOfType(deck.objects()[0]!, 'text').map(({ marks }) => marks!)
  const leads = links.map(marks => marks.some(({ _ }) => _ === 'link'))
  // The deck has two slides, so the third can't be found, and its text gets no link.
  expect(leads).toEqual([true, false])
  const colors = links.map(marks => marks.find(({ _ }) => _ === 'color')!.value)
  // The text of the lost link is still written in the colour of links, as it was one in the file.
  expect(colors).toEqual(['#000080', '#000080'])
})

// The frame has its own ground, and the text on it is red. The master's ground is #000080 in both
// cases, so the second one shows that the frame's ground counts and not the master's.
it.each([
  ['000080', 'ffffff'],
  ['ffffff', '000000'],
])(
  'has bullets without a colour seen on #%s, whatever colour the text has',
  async (ground, color) => {
    const look = `<style:graphic-properties draw:fill="solid" draw:fill-color="#${ground}"/>`
    const deck = await openSlides({
      masters,
      styles: `${style('G', 'graphic', look)}${style('P', 'paragraph', '<style:text-properties fo:color="#ff0000"/>')}<text:list-style style:name="L">${bullet(1, '•')}</text:list-style>`,
      content: `<draw:page draw:master-page-name="M"><draw:frame draw:style-name="G" ${place}><draw:text-box><text:list text:style-name="L"><text:list-item><text:p text:style-name="P">a</text:p></text:list-item></text:list></draw:text-box></draw:frame></draw:page>`,
    })
    // Finds the first colour behind the list's definition, which is that of the bullet. The red of
    // the text isn't accepted by the comparison below.
    const lists = /"listMap".*?#([\da-f]{6})/.exec(JSON.stringify(deck.slides[0]))
    expect(lists?.[1]).toBe(color)
  },
)

// The distance is in the settings of the deck, not in a style: 2540 hundredths of a millimetre,
// which is 1 in.
it('has tabs end as far apart as the deck says', async () => {
  const { slides } = await openSlides({
    masters,
    content: `<draw:page draw:master-page-name="M"><draw:frame ${place}><draw:text-box><text:p><text:tab/>a</text:p></draw:text-box></draw:frame></draw:page>`,
    parts: {
      'settings.xml':
        '<a xmlns:config="urn:oasis:names:tc:opendocument:xmlns:config:1.0"><config:config-item config:name="DefaultTabStop">2540</config:config-item></a>',
    },
  })
  const [paragraph] = nodesOfType(slides[0]!, 'paragraph')
  // The first stop is an inch or 96 px from the text's side. The paragraph itself names no stops.
  expect(paragraph?.attrs?.tabStops).toContainEqual({ pos: 96, type: 'left' })
})
