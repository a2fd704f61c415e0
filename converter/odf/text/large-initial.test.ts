import { expect, it } from 'vitest'
import { makeElement } from '../../xml/make-element.ts'
import { parseXml } from '../../xml/parse-xml.ts'
import { descendant, ownText } from '../../xml/xml-element.ts'
import { OdfStyles } from '../odf-styles.ts'
import { takeInitial } from './large-initial.ts'

const long = 'Once upon a time there was a paragraph. '.repeat(20)

it.each([
  ['a letter', 'style:lines="3"', long, 'O 3'],
  ['a word', 'style:lines="2" style:length="word"', long, 'Once 2'],
  ['no more lines than there are', 'style:lines="5"', long.slice(0, 150), 'O 2'],
  ['nothing of a single line', 'style:lines="3"', 'Once', undefined],
])('takes %s from the beginning of a text', (_what, look, text, taken) => {
  const styles = new OdfStyles([
    parseXml(`<r><office:automatic-styles><style:style style:name="P" style:family="paragraph">
      <style:paragraph-properties><style:drop-cap ${look}/></style:paragraph-properties></style:style></office:automatic-styles></r>`),
  ])
  const run = makeElement('w:r', {}, [makeElement('w:t', {}, [text])])
  const found = takeInitial([run], new Map(), 'P', styles)
  const initial = found && ownText(descendant(found.initial, 'w:r', 'w:t')!)
  const place = found && descendant(found.initial, 'w:pPr', 'w:framePr')
  expect(found && `${initial} ${place!.attributes['w:lines']}`).toBe(taken)
  if (found) expect(initial + ownText(descendant(found.runs[0], 'w:t')!)).toBe(text)
})
