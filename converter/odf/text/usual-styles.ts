import { makeElement } from '../../xml/make-element.ts'

const style = (name: string, size: number, isBold: boolean) =>
  makeElement(
    'style:style',
    { 'style:name': name, 'style:family': 'paragraph', 'style:parent-style-name': 'Heading' },
    [
      makeElement('style:paragraph-properties', { 'fo:text-align': 'center' }),
      makeElement('style:text-properties', {
        'fo:font-size': `${size}pt`,
        'fo:font-weight': isBold ? 'bold' : 'normal',
      }),
    ],
  )

/** Styles that office programs have without the file: those that write texts by script name them, and say nothing of them. */
export const usualStyles = makeElement('office:document-styles', {}, [
  makeElement('office:styles', {}, [style('Title', 28, true), style('Subtitle', 18, false)]),
])
