import { makeElement } from '../../xml/make-element.ts'

/** Letters of other scripts have a size and weight of their own. */
const scripts = ['', '-asian', '-complex']

const textProperties = (size: number, isBold: boolean) =>
  scripts.flatMap(script => {
    const prefix = script ? 'style' : 'fo'
    return [
      [`${prefix}:font-size${script}`, `${size}pt`],
      [`${prefix}:font-weight${script}`, isBold ? 'bold' : 'normal'],
    ]
  })

const style = (name: string, size: number, isBold: boolean) =>
  makeElement(
    'style:style',
    { 'style:name': name, 'style:family': 'paragraph', 'style:parent-style-name': 'Heading' },
    [
      makeElement('style:paragraph-properties', { 'fo:text-align': 'center' }),
      makeElement('style:text-properties', Object.fromEntries(textProperties(size, isBold))),
    ],
  )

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

const noteNumber = (name: string) =>
  makeElement('style:style', { 'style:name': name, 'style:family': 'text' }, [
    makeElement('style:text-properties', { 'style:text-position': 'super 58%' }),
  ])

const frame = (name: string, look: Readonly<Record<string, string>>) =>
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
    style('Title', 28, true),
    style('Subtitle', 18, false),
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
