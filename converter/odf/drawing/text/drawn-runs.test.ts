import { expect, it } from 'vitest'
import { parseXml } from '../../../xml/parse-xml.ts'
import { childElement } from '../../../xml/xml-element.ts'
import { OdfStyles } from '../../odf-styles.ts'
import { DrawnRuns } from './drawn-runs.ts'
import { TextLooks } from './text-looks.ts'

it('gives tabs and fields the size of the script that they stand in', () => {
  const look = new Map([
    ['fo:font-size', '10pt'],
    ['style:font-size-complex', '20pt'],
  ])
  const references = {
    addLink: () => undefined,
    addPicture: () => undefined,
    fieldText: ({ name }: { readonly name: string }) =>
      name === 'presentation:footer' ? 'שלום' : undefined,
  }
  const runs = new DrawnRuns(look, TextLooks.of(new OdfStyles([])), references)
  const text = parseXml('<text:p>a<text:tab/><presentation:footer/><text:tab/></text:p>')
  const written = runs.write(text, { look, ground: undefined })
  const sizes = written.map(run => Number(childElement(run, 'a:rPr')?.attributes.sz) / 100)
  expect(sizes.map(Math.round)).toEqual([10, 10, 20, 20])
})
