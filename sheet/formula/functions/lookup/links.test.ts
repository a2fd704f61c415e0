/*
 * Checks the text and the address that HYPERLINK gives, and the errors of both link functions.
 * Addresses need a run of the engine with an item of its own, while plain results come from the
 * usual calculator.
 */
import { expect, it } from 'vitest'
import { createCalculator, TestWorkbook } from '../testing/test-workbook.ts'

/**
 * The address is no part of the result. The engine leaves it in `href` of the item, which is
 * therefore read after the formula has run.
 */
function getLink(formula: string): [text: unknown, address: string | undefined] {
  const { engine } = new TestWorkbook({})
  const item = {
    href: undefined,
    circularRef: false,
    setNfIdHint() {},
    resetNfIdHint() {},
    markSubtotal() {},
    markCircularReference() {},
    setUnknownName() {},
    setSelfImplicit() {},
  }
  const { result } = engine.exec(formula, { sheetId: 'Sheet1', item })
  return [result, item.href]
}

// Where the address is refused, the label still shows, as plain text without a link.
it.each([
  ['HYPERLINK("files.example")', 'files.example', 'http://files.example'],
  ['HYPERLINK("https://files.example/a","Files")', 'Files', 'https://files.example/a'],
  ['HYPERLINK("mailto:a@b.example")', 'mailto:a@b.example', 'mailto:a@b.example'],
  ['HYPERLINK("Mailto:a@b.example","Write")', 'Write', 'Mailto:a@b.example'],
  ['HYPERLINK("#tid=2&range=A1","Totals")', 'Totals', '#tid=2&range=A1'],
  ['HYPERLINK("javascript://%0Aalert(1)","Prize")', 'Prize', undefined],
  ['HYPERLINK("java"&CHAR(10)&"script://%0Aalert(1)","Prize")', 'Prize', undefined],
])('%s', (formula, text, address) => {
  expect(getLink(formula)).toEqual([text, address])
})

// #LOADING! means that the range was accepted and asked for, as against #REF! for a text that is
// no single range.
it.each([
  ['HYPERLINK("HYPERLINK")', '#NAME?'],
  ['IMPORTRANGE("book","Sheet1!$A$1:$B2")', '#LOADING!'],
  ['IMPORTRANGE("book","A1+1")', '#REF!'],
  ['IMPORTRANGE("book","")', '#N/A'],
])('%s', (formula, value) => {
  expect(createCalculator()(formula)).toBe(value)
})
