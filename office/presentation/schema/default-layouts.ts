/*
 * Builds the JSON of the layouts that the default master offers. Small builders turn a place and a
 * style into holders, shapes and text boxes, the table `layouts` calls them once when the module
 * loads, and `createDefaultLayouts` wraps each entry in a layout node. Because the table is filled
 * at load, constants such as `title`, `dividerOpacity` and `heading` have to stand above it. The
 * node names and their nesting must match the content rules in `presentation-spec.ts`.
 */
import type { NodeJson } from '#office/model/nodes/node-json.ts'
import { holderListId } from '../holder-list.ts'
import {
  arial,
  grey,
  type LetterStyle,
  levels,
  marksOf,
  node,
  type Rect,
  transformOf,
} from './slide-json.ts'

/** How the text of a title or subtitle differs from the master's. */
interface TextStyle extends LetterStyle {
  readonly isCentred?: boolean
  readonly isInMiddle?: boolean
  readonly lineHeight?: number
  /** px above and below each paragraph */
  readonly padding?: number
  /** what an editor asks for: "title_short" */
  readonly prompt?: string
}

/** Those of the default master. */
export function createDefaultLayouts(): readonly NodeJson[] {
  // The entries keep the order of the table. Repeated calls return new layout nodes around the
  // same object JSON, so callers must not change what they get.
  return Object.entries(layouts).map(([id, objects]) => createLayout(id, objects))
}

function createLayout(id: string, objects: readonly NodeJson[]): NodeJson {
  // The schema wants the background first, then the container. The page number comes last and so
  // lies above the other objects, and for `blank` it is the only one. Copying `objects` leaves the
  // shared table as it is.
  return node('layout', { id }, [
    node('layout_background'),
    node('layout_content_container', {}, [...objects, layoutTitle('page_number', 0)]),
  ])
}

/** A title, a subtitle or the number of the page. Without a place it lies where the master's does. */
function layoutTitle(kind: string, typeId: number, rect?: Rect, style: TextStyle = {}): NodeJson {
  // Only what the style names is written, so that anything else can still come from the master.
  // `lineHeight` and `padding` are compared with undefined because 0 is a real value: `heading`
  // has padding 0, which has to arrive as `paddingTop: 0` and `paddingBottom: 0`.
  const { isCentred, isInMiddle, lineHeight, padding, prompt } = style
  const textMarks = marksOf(style)
  const paragraph = {
    ...(textMarks.length > 0 && { textMarks }),
    ...(isCentred && { textAlign: 'center' }),
    ...(lineHeight !== undefined && { lineHeight }),
    ...(padding !== undefined && { paddingTop: padding, paddingBottom: padding }),
    ...(prompt && { placeholderText: `#edit_text_style_${prompt}` }),
  }
  // A prompt gives two placeholders: "title_short" becomes `#click_add_title_short` on the block
  // and `#edit_text_style_title_short` on the paragraph.
  const textBlock = {
    ...(isInMiddle && { vertical_align: 0 }),
    ...(prompt && { placeholderText: `#click_add_${prompt}` }),
  }
  // Just the outer node is named after the kind. Its shape and text block are those of a title for
  // subtitles and page numbers too, as the schema has no others on layouts. `type_id` tells
  // holders of one kind apart, such as the two bodies of `comparison`.
  return node(
    `${kind}_layout_holder`,
    { type_id: String(typeId), ...(rect && transformOf(rect)) },
    [
      node('title_layout_holder_shape', {}, [
        node('title_layout_holder_text_block', textBlock, [node('holder_paragraph', paragraph)]),
      ]),
    ],
  )
}

const title = (typeId: number, rect?: Rect, style?: TextStyle) =>
  layoutTitle('title', typeId, rect, style)
const subTitle = (typeId: number, rect: Rect, style?: TextStyle) =>
  layoutTitle('sub_title', typeId, rect, style)

function body(typeId: number, rect?: Rect, isCentred = false): NodeJson {
  // The schema accepts the body of a layout only with one paragraph for each list level, in order,
  // so all of `levels` is written even where nothing but the level is set.
  const paragraphs = levels.map(level =>
    node('holder_paragraph', { ...level, ...(isCentred && { textAlign: 'center' }) }),
  )
  return node('body_layout_holder', { type_id: String(typeId), ...(rect && transformOf(rect)) }, [
    node('body_layout_holder_shape', {}, [
      node(
        'body_layout_holder_text_block',
        { listMap: { [holderListId]: { type: 'ol' } } },
        paragraphs,
      ),
    ]),
  ])
}

interface ShapeLook {
  readonly fill: string
  /** 1 when absent */
  readonly opacity?: number
  /** the shape's text; empty when absent */
  readonly paragraph?: NodeJson
  /** a rectangle when absent */
  readonly shapeType?: string
}

function shape(rect: Rect, look: ShapeLook): NodeJson {
  // A shape must hold a text block with at least one block in it, hence the empty paragraph when
  // no text is given.
  const { fill, opacity = 1, paragraph = node('paragraph'), shapeType = 'rect' } = look
  const attrs = {
    stroke: false,
    stroke_config: {},
    fill: true,
    fill_config: { fill, 'fill-opacity': opacity },
    shape_type: shapeType,
    cust_points: {},
  }
  const text = node('shape_text_block', { vertical_align: 0 }, [paragraph])
  return node('shape_box', transformOf(rect), [node('shape', attrs, [text])])
}

function numberedCircle(number: number, left: number, top: number): NodeJson {
  const marks = marksOf({ size: 18, bold: true, color: '#ffffff' })
  const text: NodeJson = { type: 'text', marks, text: String(number) }
  const paragraph = node('paragraph', { textAlign: 'center' }, [text])
  // Equal sides make the ellipse a circle.
  const rect: Rect = [left, top, 60.47, 60.47]
  return shape(rect, { fill: '#000000', paragraph, shapeType: 'ellipse' })
}

/** 10 %, rounded to the steps of an 8-bit alpha channel */
const dividerOpacity = 26 / 255

/**
 * A line is drawn as a very thin filled rectangle, for example 226.77 by 1.51 px in
 * `section_desc`. Its black fill at 26 / 255, about 0.102, shows as a light grey on white.
 */
function divider(rect: Rect): NodeJson {
  const textMarks = [
    { _: 'color', value: '#7b8187' },
    { _: 'background_color', value: '#f7f7f7' },
  ]
  const paragraph = node('paragraph', { textMarks })
  return shape(rect, { fill: '#000000', opacity: dividerOpacity, paragraph })
}

/**
 * This is an ordinary text box and not a holder, so its text and marks are given here. In
 * `caption` it reaches down to 56.69 + 188.98 = 245.67 and overlaps the title that starts at
 * 188.98. The title is listed later and therefore lies on top.
 */
function quotationMark(): NodeJson {
  const marks = [...marksOf({ size: 170, color: grey }), arial]
  const paragraph = node('paragraph', {}, [{ type: 'text', marks, text: '\u201c' }])
  return node('text_box', transformOf([56.69, 56.69, 846.61, 188.98]), [
    node('text_shape', {}, [node('text_block', {}, [paragraph])]),
  ])
}

function titledRow(typeId: number, titleTop: number, subTitleTop: number): readonly NodeJson[] {
  // The two tops have to fit the title's height of 56.4. In the first row the title ends at 53.92
  // + 56.4 = 110.32, just above the subtitle at 110.61.
  return [
    title(typeId, [170.08, titleTop, 699.21, 56.4], { size: 24 }),
    subTitle(typeId, [170.08, subTitleTop, 699.21, 60.13], { lineHeight: 1 }),
  ]
}

const shortTitle = { prompt: 'title_short' }
const shortSubTitle = { prompt: 'subtitle_short' }
const heading: TextStyle = { size: 24, bold: true, lineHeight: 1, padding: 0 }
/**
 * The later `size` wins over the 24 of `heading`, so column headings are 20 pt but keep its bold
 * type, line height and zero padding.
 */
const columnHeading: TextStyle = { ...heading, size: 20, ...shortSubTitle }

/** By id, the lowest object first. Each layout also has the number of the slide. */
const layouts: Readonly<Record<string, readonly NodeJson[]>> = {
  title_slide: [
    title(0, [56.69, 182.13, 846.61, 104.4], { size: 54, isCentred: true, isInMiddle: true }),
    subTitle(0, [56.69, 340.16, 846.61, 56.4], { ...heading, isCentred: true }),
  ],
  section_header: [title(0, [56.69, 217.8, 846.61, 104.4], { size: 54, isInMiddle: true })],
  title_body: [title(0), body(0)],
  title_body_2: [
    shape([0, 0, 960, 157.38], { fill: '#e6ebf0' }),
    title(0),
    body(0, [35, 181.26, 890, 333.38]),
  ],
  title_list: [
    title(0, [35, 121.35, 890, 104.4], { size: 54, ...shortTitle }),
    subTitle(0, [35, 225.73, 890, 75.49], { size: 24, bold: true, isInMiddle: true }),
  ],
  title_two_col: [
    title(0),
    body(0, [35, 139.84, 420, 343.56]),
    body(1, [505, 139.84, 420, 343.56]),
  ],
  title_only: [title(0)],
  comparison: [
    title(0),
    subTitle(0, [35, 144.75, 420, 56.4], { ...heading, ...shortSubTitle }),
    body(0, [35, 201.46, 420, 300]),
    subTitle(1, [505, 144.75, 420, 56.4], { ...heading, ...shortSubTitle }),
    body(1, [505, 201.46, 420, 300]),
  ],
  section_title_desc: [
    shape([597.17, 0, 362.67, 540], { fill: '#e6ebf0' }),
    title(0, [35, 45, 526.91, 82]),
    subTitle(0, [35, 172, 526.91, 56.4], heading),
    body(0, [35, 228.4, 526.91, 277.23]),
  ],
  section_title_desc_2: [
    divider([287.2, 478.15, 421.56, 1.51, 270]),
    title(0, [35, 45, 216.82, 445]),
    subTitle(0, [329.84, 45.05, 568.16, 75.49], { size: 24, bold: true, isInMiddle: true }),
    body(0, [329.84, 120.59, 568.16, 369.41]),
  ],
  section_desc: [
    divider([366.61, 388.16, 226.77, 1.51]),
    title(1, [56.69, 113.02, 846.61, 104.4], {
      size: 54,
      isCentred: true,
      prompt: 'title_numbering',
    }),
    title(0, [56.69, 304.77, 846.61, 82], { color: grey, isCentred: true }),
    subTitle(0, [56.69, 391.06, 846.61, 64.45], { bold: false, isCentred: true }),
  ],
  title_three_col: [
    title(0),
    subTitle(0, [35.83, 157.68, 251.94, 50], columnHeading),
    body(0, [35, 209.53, 251.94, 300]),
    subTitle(1, [353.92, 157.68, 251.94, 50], columnHeading),
    body(1, [354.03, 209.53, 251.94, 300]),
    subTitle(2, [673.06, 157.68, 251.94, 50], columnHeading),
    body(2, [673.06, 209.53, 251.94, 300]),
  ],
  three_col: [
    ...[139.84, 449.76, 759.69].map((left, i) => numberedCircle(i + 1, left, 113.39)),
    divider([324.19, 209.87, 1.23, 124.31]),
    divider([634.58, 210.38, 1.23, 124.31]),
    ...[37.8, 347.72, 657.64].flatMap((left, i) => [
      title(i, [left, 199.87, 264.57, 56.4], { size: 24, isCentred: true, ...shortTitle }),
      body(i, [left, 259.91, 264.57, 145.51], true),
    ]),
  ],
  three_row: [
    ...[82.09, 235.48, 388.87].map((top, i) => numberedCircle(i + 1, 90.71, top)),
    ...titledRow(0, 53.92, 110.61),
    ...titledRow(1, 207.3, 264),
    ...titledRow(2, 360.69, 417.38),
  ],
  caption: [quotationMark(), title(0, [56.69, 188.98, 846.61, 56.4], { size: 24 })],
  blank: [],
}
