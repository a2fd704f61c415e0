/*
 * Puts a slide without a layout between two that have A and B, and checks whether it gets a
 * neighbour's layout or the nearest of the listed ones.
 */
import { expect, it } from 'vitest'
import { LostLayouts } from './lost-layouts.ts'

const title = '<p:ph type="title"/>'
const text = '<p:ph idx="1"/>'
const texts: Readonly<Record<string, string>> = {
  blank: '',
  'two texts': `${title}${text}<p:ph idx="2"/><p:ph type="dt" idx="10"/>`,
  'title alone': title,
  'first of two': title + text,
  'like the first': text + title,
  'second of two': title + text,
  // Whether a slide shows its number says nothing of its layout.
  numbered: `${title}<p:ph type="sldNum" sz="quarter" idx="12"/>`,
  'with three': `${title}${text}<p:ph idx="2"/><p:ph idx="3"/>`,
}

// The first has the placeholders of both neighbours, and the one before wins. The last differs
// from "two texts" by one placeholder, from "title alone" by three.
it.each([
  ['like the first', 'A'],
  ['numbered', 'title alone'],
  ['with three', 'two texts'],
])('finds for the slide "%s" the layout "%s"', (lost, expected) => {
  const slides = [
    { name: 'first of two', layout: 'A' },
    { name: lost, layout: undefined },
    { name: 'second of two', layout: 'B' },
  ]
  const layouts = ['blank', 'two texts', 'title alone']
  expect(new LostLayouts(slides, layouts, part => texts[part]!).find(lost)).toBe(expected)
})
