/*
 * Checks that `makeNames` passes over an empty `svg:desc` for the title.
 */
import { expect, it } from 'vitest'
import { parseXml } from '../../xml/parse-xml.ts'
import { childElement } from '../../xml/xml-element.ts'
import type { DrawingParts } from './drawing-parts.ts'
import { makeNames } from './shape-names.ts'

it('describes a shape by its title where its description is empty', () => {
  const shape = parseXml('<draw:frame><svg:title>A map</svg:title><svg:desc/></draw:frame>')
  // Without event listeners in the shape, no link is added, so empty parts suffice.
  const names = childElement(makeNames('p:nvSpPr', shape, {} as DrawingParts), 'p:cNvPr')
  expect(names?.attributes.descr).toBe('A map')
})
