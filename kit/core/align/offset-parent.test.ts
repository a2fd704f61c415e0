/*
 * Checks which element an offset or containing block is resolved to, by writing markup into the
 * real document and comparing ids. Each case puts the candidate in `a` and the element to look up
 * in `x`.
 */
import { afterEach, expect, it } from 'vitest'
import { getContainingBlock, getOffsetParent } from './offset-parent.ts'

afterEach(() => document.body.replaceChildren())

const find = (markup: string, id: string) => {
  document.body.innerHTML = markup
  return document.getElementById(id)!
}
/**
 * An undefined result reads as 'window' as well, which is what the `position: relative` case below
 * relies on: getContainingBlock ignores position and finds no block there.
 */
const idOf = (x: Element | Window | undefined) => (x instanceof Element ? x.id : 'window')

it.each([
  ['a positioned ancestor', '<div id="a" style="position: relative"><i id="x"></i></div>', 'a'],
  ['none but the page', '<div id="a"><i id="x"></i></div>', 'window'],
  [
    'no table that is not positioned',
    '<table><tr><td id="a"><i id="x"></i></td></tr></table>',
    'window',
  ],
  [
    'for a fixed element, what keeps it from the viewport',
    '<div id="a" style="transform: scale(1)"><p><i id="x" style="position: fixed"></i></p></div>',
    'a',
  ],
])('an element is placed in %s', (_, markup, parent) => {
  expect(idOf(getOffsetParent(find(markup, 'x')))).toBe(parent)
})

it.each([
  ['perspective: 10px', 'a'],
  ['will-change: transform', 'a'],
  ['contain: paint', 'a'],
  ['container-type: inline-size', 'a'],
  ['position: relative', 'window'],
])('%s makes a containing block: %s', (style, block) => {
  const x = find(`<div id="a" style="${style}"><i id="x"></i></div>`, 'x')
  expect(idOf(getContainingBlock(x))).toBe(block)
})
