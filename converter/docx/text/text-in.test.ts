/*
 * Checks that a tab or line end inside a run becomes one blank between words.
 */
import { expect, it } from 'vitest'
import { parseXml } from '../../xml/parse-xml.ts'
import { textIn } from './text-in.ts'

it.each(['w:tab', 'w:br', 'w:cr'])('parts words at %s', name => {
  const run = parseXml(`<w:r><w:t>one</w:t><${name}/><w:t>two</w:t></w:r>`)
  expect(textIn(run!)).toBe('one two')
})
