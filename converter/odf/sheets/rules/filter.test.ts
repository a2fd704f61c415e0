/*
 * Checks the XML that writeFilter makes from small spreadsheets built as strings. Each test parses
 * a whole content document, steps down to `office:spreadsheet` and looks for one piece of the
 * result, so the markup around that piece may change freely.
 */
import { expect, it } from 'vitest'
import { parseXml } from '../../../xml/parse-xml.ts'
import { descendant } from '../../../xml/xml-element.ts'
import { contentXml } from '../../testing/make-odf.ts'
import { writeFilter } from './filter.ts'

/**
 * The operator goes into the markup as it is, so callers have to escape "<" and ">" themselves.
 */
const test = (operator: string, value: string) =>
  `<table:filter-condition table:field-number="0" table:operator="${operator}" table:value="${value}"/>`
const either = `<table:filter-or>${test('&lt;', '2')}${test('=', '7')}</table:filter-or>`
const both = `<table:filter-and>${test('&gt;', '2')}${test('&lt;', '7')}</table:filter-and>`
/**
 * Both operators name plain values, so this group becomes a list, while the "<" in `either` turns
 * its "=" into a comparison too.
 */
const listed = `<table:filter-or>${test('=', 'a')}${test('=', 'b')}</table:filter-or>`

it.each([
  [
    'one',
    either,
    '<customFilters and="0"><customFilter operator="lessThan" val="2"/><customFilter operator="equal" val="7"/>',
  ],
  [
    'all',
    both,
    '<customFilters and="1"><customFilter operator="greaterThan" val="2"/><customFilter operator="lessThan" val="7"/>',
  ],
  ['one of some values', listed, '<filters><filter val="a"/><filter val="b"/></filters>'],
  ['one, an empty cell,', test('empty', ''), '<filters><filter val=""/></filters>'],
  ['one, any content,', test('!empty', ''), '<customFilter operator="notEqual" val=" "/>'],
  [
    'one, a missing text,',
    test('does-not-contain', 'a'),
    '<customFilter operator="notEqual" val="*a*"/>',
  ],
  ['one that modern files lack', test('top values', '3'), '<filterColumn colId="0"><customFilters'],
])('writes conditions of which %s must hold', (_, conditions, written) => {
  // Without the "true" here, or with another sheet before the dot, writeFilter returns an empty
  // text.
  const range = `<table:database-range table:target-range-address="One.A1:One.A9" table:display-filter-buttons="true"><table:filter>${conditions}</table:filter></table:database-range>`
  const content = `<table:database-ranges>${range}</table:database-ranges>`
  const book = descendant(
    parseXml(contentXml('spreadsheet', content)),
    'office:body',
    'office:spreadsheet',
  )
  expect(writeFilter(book!, 'One')).toContain(written)
})

it('keeps the signs of sheet names apart from markup', () => {
  // Whole columns have no row number, so plainRanges keeps the sheet names; with "A1" they would
  // be dropped, and no "&" would be left to escape.
  const range = `<table:database-range table:target-range-address="'R&amp;D'.A:'R&amp;D'.B" table:display-filter-buttons="true"/>`
  const content = contentXml(
    'spreadsheet',
    `<table:database-ranges>${range}</table:database-ranges>`,
  )
  const book = descendant(parseXml(content), 'office:body', 'office:spreadsheet')
  expect(writeFilter(book!, 'R&D')).toContain('R&amp;D')
})
