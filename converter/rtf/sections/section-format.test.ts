/*
 * Runs column numbers from below the allowed range to far above it through one section, and counts
 * the column elements that come out.
 */
import { expect, it } from 'vitest'
import { childElement } from '../../xml/xml-element.ts'
import { SectionFormats } from './section-format.ts'

it('has no more columns in each section than a text can run in, whatever numbers a file gives them', () => {
  const formats = new SectionFormats()
  for (let number = -9; number <= 5000; number++) {
    formats.control('colno', number)
    formats.control('colw', 9)
  }
  expect(childElement(formats.makeProperties(), 'w:cols')?.children).toHaveLength(45)
})
