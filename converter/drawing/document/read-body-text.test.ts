/*
 * Checks that readBodyText turns `dist` alignment into `justify`, and a single run holding
 * `_x000B_` into two text nodes with a hard_break between them.
 */
import { expect, it } from 'vitest'
import { surroundingsWith, xml } from '../testing/drawing-fixtures.ts'
import { readBodyText } from './read-body-text.ts'

it('reads distributed lines, and breaks that are written as characters', () => {
  const body = xml(
    '<p:txBody><a:p><a:pPr algn="dist"/><a:r><a:t>one_x000B_two</a:t></a:r></a:p></p:txBody>',
  )
  expect(readBodyText(body, surroundingsWith({}))).toMatchObject([
    {
      attrs: { textAlign: 'justify' },
      content: [{ text: 'one' }, { type: 'hard_break' }, { text: 'two' }],
    },
  ])
})
