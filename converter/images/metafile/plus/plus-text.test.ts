/*
 * Checks where placeLines breaks a text; with a margin of 0 the lines have the box's whole width.
 */
import { expect, it } from 'vitest'
import { placeLines, usualFormat } from './plus-text.ts'

/** Sizes are inches, as in drawings of some programs. */
const font = { family: 'Arial', size: 0.1, isBold: false }
const linesOf = (text: string, width: number) => {
  const box = { top: 0, left: 0, right: width, bottom: 1 }
  return placeLines(text, box, font, { ...usualFormat, margin: 0 }).map(({ text }) => text)
}

it('ends lines where the writing allows it, and keeps those that fit and those that are empty', () => {
  // The width is five times the letters' size, 0.5 / 0.1. A space at a break stays with the line
  // before it.
  expect(linesOf('Measured values\n\nof May', 0.5)).toEqual(['Measured ', 'values', '', 'of May'])
  expect(linesOf('Measured values\n\nof May', 1)).toEqual(['Measured values', '', 'of May'])
  expect(linesOf('Measured-values', 0.5)).toEqual(['Measured-', 'values'])
})
