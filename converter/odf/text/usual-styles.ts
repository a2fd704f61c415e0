/*
 * Builds, once at load, a constant `office:document-styles` tree with the paragraph, text and
 * graphic styles that a text may name without defining. Small makers turn sizes, margins and looks
 * into `style:style` elements, which are gathered by kind and joined in `usualStyles`. Paragraph
 * styles are tied by parent names: headings and titles point to `Heading`, which points to
 * `Standard`, a name that isn't defined here. Names are written with `_20_` for a space, as ODF
 * encodes them, and have to match the names in files letter by letter.
 */
import { makeElement } from '../../xml/make-element.ts'

/** Letters of other scripts have a size and weight of their own. */
const scripts = ['', '-asian', '-complex']

type Look = Readonly<Record<string, string>>

/**
 * Sets size and weight for each script, since one attribute covers only its own. `letters(18,
 * true)` gives `fo:font-size` as 18pt along with `style:font-size-asian` and
 * `style:font-size-complex`, and bold likewise three times.
 */
const letters = (size: number, isBold: boolean): Look =>
  Object.fromEntries(
    scripts.flatMap(script => {
      // ODF keeps the plain attributes in the `fo` namespace and those with a script suffix in
      // `style`.
      const prefix = script ? 'style' : 'fo'
      return [
        [`${prefix}:font-size${script}`, `${size}pt`],
        [`${prefix}:font-weight${script}`, isBold ? 'bold' : 'normal'],
      ]
    }),
  )

const style = (name: string, parent: string, paragraph: Look, text: Look = {}) =>
  makeElement(
    'style:style',
    { 'style:name': name, 'style:family': 'paragraph', 'style:parent-style-name': parent },
    [
      makeElement('style:paragraph-properties', paragraph),
      makeElement('style:text-properties', text),
    ],
  )

const centred = { 'fo:text-align': 'center' }
const italic = { 'fo:font-style': 'italic' }

/** Spaces `above` and `below` are in cm. */
const heading = (
  name: string,
  size: number,
  [above, below]: readonly [number, number],
  text: Look = {},
) =>
  style(
    name,
    'Heading',
    { 'fo:margin-top': `${above}cm`, 'fo:margin-bottom': `${below}cm` },
    { ...letters(size, true), ...text },
  )

/** The style of headings that name none. `level` counts from 0. */
export const headingStyle = (level: number): string => `Heading_20_${level + 1}`

/**
 * Each level states only what differs from `Heading`: its margins and letters replace those of the
 * parent, while the font family and `fo:keep-with-next` are inherited. The last three levels, 6 to
 * 8 counted from 0, share one look and become `Heading_20_7` to `Heading_20_9`.
 */
const ofHeadings = [
  style(
    'Heading',
    'Standard',
    { 'fo:margin-top': '0.42cm', 'fo:margin-bottom': '0.21cm', 'fo:keep-with-next': 'always' },
    { 'fo:font-family': 'Liberation Sans', ...letters(14, false) },
  ),
  style('Title', 'Heading', centred, letters(28, true)),
  style('Subtitle', 'Heading', centred, letters(18, false)),
  heading(headingStyle(0), 18, [0.42, 0.21]),
  heading(headingStyle(1), 16, [0.35, 0.21]),
  heading(headingStyle(2), 14, [0.25, 0.21]),
  heading(headingStyle(3), 13, [0.21, 0.21], italic),
  heading(headingStyle(4), 12, [0.21, 0.11]),
  heading(headingStyle(5), 12, [0.11, 0.11], italic),
  ...[6, 7, 8].map(level => heading(headingStyle(level), 10, [0.11, 0.11])),
]

/**
 * In `Footnote` the negative indent cancels the margin for the first line, which begins at 0 cm,
 * while the lines after it begin at 0.6 cm.
 */
const ofText = [
  style('Text_20_body', 'Standard', { 'fo:margin-bottom': '0.25cm', 'fo:line-height': '115%' }),
  style('Quotations', 'Standard', {
    'fo:margin-left': '1cm',
    'fo:margin-right': '1cm',
    'fo:margin-bottom': '0.5cm',
  }),
  style(
    'Caption',
    'Standard',
    { 'fo:margin-top': '0.21cm', 'fo:margin-bottom': '0.21cm' },
    { 'fo:font-size': '10pt', ...italic },
  ),
  style(
    'Footnote',
    'Standard',
    { 'fo:margin-left': '0.6cm', 'fo:text-indent': '-0.6cm' },
    { 'fo:font-size': '10pt' },
  ),
]

const link = makeElement(
  'style:style',
  { 'style:name': 'Internet_20_link', 'style:family': 'text' },
  [
    makeElement('style:text-properties', {
      'fo:color': '#000080',
      'style:text-underline-style': 'solid',
    }),
  ],
)

/** The styles of frames that name none: text boxes, and pictures. */
export const usualFrames = { text: 'Frame', picture: 'Graphics' } as const

/**
 * Raises the number as superscript and shrinks it to 58% of the letters around it.
 */
const noteNumber = (name: string) =>
  makeElement('style:style', { 'style:name': name, 'style:family': 'text' }, [
    makeElement('style:text-properties', { 'style:text-position': 'super 58%' }),
  ])

/**
 * `look` is spread last, so a frame that names a position of its own would replace the one given
 * here.
 */
const frame = (name: string, look: Look) =>
  makeElement('style:style', { 'style:name': name, 'style:family': 'graphic' }, [
    makeElement('style:graphic-properties', {
      'style:horizontal-pos': 'center',
      'style:horizontal-rel': 'paragraph',
      'style:vertical-pos': 'top',
      'style:vertical-rel': 'paragraph',
      ...look,
    }),
  ])

/** Styles that office programs have without the file: those that write texts by script name them, and say nothing of them. */
export const usualStyles = makeElement('office:document-styles', {}, [
  makeElement('office:styles', {}, [
    ...ofHeadings,
    ...ofText,
    link,
    noteNumber('Footnote_20_anchor'),
    noteNumber('Endnote_20_anchor'),
    frame(usualFrames.text, {
      'style:wrap': 'parallel',
      'fo:border': '0.06pt solid #000000',
      'fo:padding': '0.15cm',
      'fo:margin-left': '0.2cm',
      'fo:margin-right': '0.2cm',
    }),
    frame(usualFrames.picture, { 'style:wrap': 'dynamic' }),
  ]),
])
