/*
 * Checks which paragraph styles give a heading its number, with a small family of styles that
 * differ in their level, their list and their parent.
 */
import { expect, it } from 'vitest'
import { parseXml } from '../../xml/parse-xml.ts'
import { OdfStyles } from '../odf-styles.ts'
import { hasHeadingNumber } from './headings.ts'

const style = (name: string, parent: string, attributes = '') =>
  `<style:style style:name="${name}" style:parent-style-name="${parent}" style:family="paragraph" ${attributes}/>`
const level = (number: number) => `style:default-outline-level="${number}"`
const noList = 'style:list-style-name=""'

/**
 * "Below" names another level than its parents, 2 instead of 1, and still has no number, because
 * the list setting of "Bare" holds for it too.
 */
const styles = new OdfStyles([
  parseXml(`<office:document-styles><office:styles>
    ${style('Heading', '')}${style('First', 'Heading', level(1))}${style('Second', 'First', level(2))}
    ${style('Bare', 'First', `${level(1)} ${noList}`)}${style('Below', 'Bare', level(2))}
    ${style('Other', 'Heading', `${level(1)} style:list-style-name="Letters"`)}
    ${style('Derived', 'First')}${style('P1', 'First')}${style('P2', 'Derived')}${style('P3', 'First', noList)}
  </office:styles></office:document-styles>`),
])

it.each([
  ['Heading', true],
  ['First', true],
  ['Second', true],
  ['P1', true],
  ['Bare', false],
  ['Below', false],
  ['P3', false],
  ['Other', false],
  // The level is the one thing that a style doesn't take over from its parent.
  ['Derived', false],
  ['P2', false],
])('numbers headings with the style %s: %s', (name, isNumbered) => {
  // "Second" has a number as its level 2 differs from the 1 of "First". "Other" has none as its
  // list is "Letters" and not the outline.
  expect(hasHeadingNumber(name, styles)).toBe(isNumbered)
})
