/*
 * Checks how DrawnRuns splits a paragraph by script, seen through the letter size of each run that
 * it writes.
 */
import { expect, it } from 'vitest'
import { ReadingBudget } from '../../../container/reading-budget.ts'
import { parseXml } from '../../../xml/parse-xml.ts'
import { childElement } from '../../../xml/xml-element.ts'
import { OdfStyles } from '../../odf-styles.ts'
import { DrawnRuns } from './drawn-runs.ts'
import { TextLooks } from './text-looks.ts'

/** pt of each run, in a text whose Hebrew letters are larger than others */
function sizesIn(paragraph: string, budget = new ReadingBudget()): number[] {
  // The two sizes show which script a run was taken for: 10 for Latin, 20 for Hebrew.
  const look = new Map([
    ['fo:font-size', '10pt'],
    ['style:font-size-complex', '20pt'],
  ])
  const references = {
    budget,
    addLink: () => undefined,
    addPicture: () => undefined,
    fieldText: ({ name }: { readonly name: string }) =>
      name === 'presentation:footer' ? 'שלום' : undefined,
  }
  const runs = new DrawnRuns(look, TextLooks.of(new OdfStyles([])), references)
  return runs
    .write(parseXml(`<text:p>${paragraph}</text:p>`), { look, ground: undefined })
    .map(run => Math.round(Number(childElement(run, 'a:rPr')?.attributes.sz) / 100))
}

it('gives tabs and fields the size of the script that they stand in', () => {
  // The first tab follows a Latin letter and gets 10. The footer is filled with Hebrew, so it and
  // the tab after it get 20.
  expect(sizesIn('a<text:tab/><presentation:footer/><text:tab/>')).toEqual([10, 10, 20, 20])
})

it('gives a text of endless scripts a single look, as a small file would take minutes', () => {
  // The text has 200 letters and changes script at each of them, far more than 100 elements allow,
  // so a single run is expected.
  const budget = new ReadingBudget(() => {}, { unpacked: 0, text: 0, elements: 100 })
  expect(sizesIn('aש'.repeat(100), budget)).toEqual([10])
})
