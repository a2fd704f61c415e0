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

/** Styles that office programs have without the file: those that write texts by script name them, and say nothing of them. */
export const usualStyles = makeElement('office:document-styles', {}, [
  makeElement('office:styles', {}, [style('Title', 28, true), style('Subtitle', 18, false)]),
])
